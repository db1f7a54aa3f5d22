/*
 * Checks that services are made on first request and destroyed newest first. The destructors
 * append their letters to one shared string, so the tests of the order first destroy what is left
 * from before and clear the string.
 */
#include "foundation/error/service.h"

#include <gtest/gtest.h>
#include <string>

using namespace Velmar;

namespace {

std::string destroyed;

struct First {
    ~First() { destroyed += 'F'; }
};

struct Second {
    ~Second() { destroyed += 'S'; }
};

// Asks for another service while it goes.
struct Last {
    ~Last()
    {
        destroyed += 'L';
        CServiceT<First>::Instance();
    }
};

struct Unavailable {};

}  // namespace

// Must stand before the first use of this service, or the general version would be instantiated.
template <>
std::unique_ptr<Unavailable> CServiceT<Unavailable>::CreateInstance()
{
    return nullptr;
}

TEST(Services, AreMadeOnDemandAndDestroyedNewestFirst)
{
    CService::DestroyAll();
    destroyed.clear();
    EXPECT_EQ(CServiceT<First>::Instance(false), nullptr);
    EXPECT_NE(CServiceT<First>::Instance(), nullptr);
    EXPECT_NE(CServiceT<Second>::Instance(), nullptr);
    EXPECT_EQ(CServiceT<First>::Instance(), CServiceT<First>::Instance(false));
    CServiceT<First>::Recreate();
    EXPECT_EQ(destroyed, "F");
    CService::DestroyAll();
    EXPECT_EQ(destroyed, "FFS");  // the replaced one is the newest
    EXPECT_EQ(CServiceT<First>::Instance(false), nullptr);
}

TEST(Services, AskedForDuringTheEndGoToo)
{
    CService::DestroyAll();
    CServiceT<First>::Instance();
    CServiceT<Last>::Instance();
    destroyed.clear();
    CService::DestroyAll();
    // Last is newer and goes first. The single F shows that its request got the First still alive,
    // not a second one.
    EXPECT_EQ(destroyed, "LF");
    EXPECT_EQ(CServiceT<First>::Instance(false), nullptr);
}

TEST(Services, MayBeUnavailable)
{
    EXPECT_EQ(CServiceT<Unavailable>::Instance(), nullptr);
}
