/*
 * Checks that the module holds exactly one ZStr resource, which loads by index 0, while index 1
 * fails and empties the block that held it.
 */
#include "foundation/start/library_entry.h"
#include "foundation/start/resources.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(Resources, AreFoundByIndex)
{
    const CResourceRef module{GetModuleInstance()};
    ASSERT_EQ(CountResourcesOfType(module, "ZStr"), 1u);
    CMemoryBlock data;
    ASSERT_TRUE(LoadResourceByIndex(module, data, "ZStr", 0));
    EXPECT_EQ(data.GetUInt16At(0), 0xFFFE);
    EXPECT_FALSE(LoadResourceByIndex(module, data, "ZStr", 1));
    EXPECT_FALSE(data.HasData());
    EXPECT_EQ(CountResourcesOfType(module, "none"), 0u);
}
