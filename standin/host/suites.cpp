#include "standin/host/suites.h"

#include "host/suites.h"
#include "standin/host/animation_suite.h"
#include "standin/host/color_space_suite.h"
#include "standin/host/descriptor_suite.h"
#include "standin/host/host.h"
#include "standin/host/progress_suite.h"

#include <cstdlib>
#include <cstring>

namespace StandIn {

namespace {

struct Offer {
    const char* name;
    int32_t version;
    const void* suite;
};

template <typename Suite>
Offer OfferOf(const Suite* suite)
{
    return {Suite::kName, Suite::kVersion, suite};
}

const void* FindSuite(const char* name, int32_t version)
{
    static const PropertySuite propertySuite = {*ThePropertyProcs()};
    static const Offer offers[] = {
        OfferOf(TheBufferSuite()),
        OfferOf(&propertySuite),
        OfferOf(TheChannelPortsSuite<2>()),
        OfferOf(TheChannelPortsSuite<3>()),
        OfferOf(TheProgressSuite()),
        OfferOf(TheAnimationSuite()),
        OfferOf(TheColorSpaceSuite()),
        OfferOf(TheDescriptorSuite()),
        OfferOf(TheDescriptorListSuite()),
        OfferOf(TheDescriptorReferenceSuite()),
        OfferOf(TheDescriptorControlSuite()),
        OfferOf(TheZStringSuite()),
        OfferOf(TheZStringSuite2()),
        OfferOf(TheZStringDictionarySuite()),
        OfferOf(TheUtilitiesSuite()),
        OfferOf(TheQuorvaneSuite()),
        OfferOf(ThePaletteSuite()),
        OfferOf(ThePluginStateSuite()),
        OfferOf(TheUIHooksSuite<1>()),
        OfferOf(TheUIHooksSuite<2>()),
        OfferOf(TheUIHooksSuite<3>()),
        OfferOf(TheUIHooksSuite<4>()),
        OfferOf(TheHelpSuite<1>()),
        OfferOf(TheHelpSuite<2>()),
    };
    for (const Offer& offer : offers) {
        if (offer.version == version && std::strcmp(offer.name, name) == 0)
            return offer.suite;
    }
    return nullptr;
}

std::string Describe(const char* name, int32_t version)
{
    return std::string(name) + " " + std::to_string(version);
}

int32_t AcquireSuite(const char* name, int32_t version, const void** suite)
{
    Host& host = TheHost();
    *suite = host.calls.Enter("acquireSuite") ? nullptr : host.suites.Acquire(name, version);
    return *suite ? kNoError : kParameterError;
}

int32_t ReleaseSuite(const char* name, int32_t version)
{
    if (TheHost().suites.Release(name, version))
        return kNoError;
    TheHost().calls.Blame(Describe(name, version) + " was released without being acquired");
    return kParameterError;
}

uint8_t IsEqual(const char* first, const char* second)
{
    return std::strcmp(first, second) == 0;
}

int32_t AllocateBlock(size_t size, void** block)
{
    *block = TheHost().calls.Enter("BasicSuite.allocate") ? nullptr : std::malloc(size);
    return *block ? kNoError : kOutOfMemory;
}

int32_t FreeBlock(void* block)
{
    std::free(block);
    return kNoError;
}

int32_t ReallocateBlock(void* block, size_t size, void** newBlock)
{
    *newBlock = TheHost().calls.Enter("BasicSuite.reallocate") ? nullptr : std::realloc(block, size);
    return *newBlock ? kNoError : kOutOfMemory;
}

int32_t DoNothing()
{
    return kParameterError;
}

}  // namespace

void Suites::Start(std::set<std::string> missing)
{
    m_missing = std::move(missing);
    m_acquired.clear();
}

const void* Suites::Acquire(const char* name, int32_t version)
{
    const void* suite = m_missing.contains(name) ? nullptr : FindSuite(name, version);
    if (suite)
        ++m_acquired[Describe(name, version)];
    return suite;
}

bool Suites::Release(const char* name, int32_t version)
{
    const auto entry = m_acquired.find(Describe(name, version));
    if (entry == m_acquired.end())
        return false;
    if (--entry->second == 0)
        m_acquired.erase(entry);
    return true;
}

BasicSuite* TheBasicSuite()
{
    static BasicSuite suite = {
        .acquire = AcquireSuite,
        .release = ReleaseSuite,
        .isEqual = IsEqual,
        .allocate = AllocateBlock,
        .free = FreeBlock,
        .reallocate = ReallocateBlock,
        .undefined = DoNothing,
    };
    return &suite;
}

Handle NewFileHandle(const FileName& file)
{
    const std::u16string path = file.path.u16string();
    return TheHost().memory.NewHandle(path.data(), path.size() * sizeof(char16_t));
}

FileName FileOf(Handle handle)
{
    Memory& memory = TheHost().memory;
    if (!memory.IsHandle(handle)) {
        TheHost().calls.Blame("a file handle isn't the host's");
        return {};
    }
    return {std::u16string(reinterpret_cast<const char16_t*>(*handle),
                           memory.BlockOf(handle).Size() / sizeof(char16_t))};
}

}  // namespace StandIn
