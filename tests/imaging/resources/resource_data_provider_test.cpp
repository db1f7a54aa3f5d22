/*
 * Checks how icon packs and module resources are looked up, and what a failed lookup gives.
 * TestPack reads the pack's files from the test data folder and lets a test spoil the index on its
 * way in, while the pictures stay as they are. The pack tests then ask for pictures, hot spots and
 * sizes by number or name, also from several threads at once. The resource tests compare lookups
 * by name, number and order within the test module itself.
 */
#include "imaging/resources/resource_data_provider.h"

#include "foundation/stream/container.h"
#include "imaging/png/png_decoder.h"
#include "imaging/resources/resource_loader.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <thread>

using namespace Velmar;

namespace {

// The pack that tools/icon_pack.py makes of tests/data/icons.
class TestPack : public CResourceDataProvider {
public:
    // Changes the index after it is read. Set it before the first lookup, because it acts only
    // while the file is being loaded.
    std::function<void(CBlock& index)> damage = [](CBlock&) {};

protected:
    bool LoadPackFile(CBlock& data, const char* type, const char* name) const override
    {
        std::ifstream file(std::string(TEST_DATA_FOLDER "/icon_pack/") + name, std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(file), {});
        data.AssignBytes(bytes.data(), 0, bytes.size());
        // Compares the text, not the pointers, and leaves files of other types untouched.
        if (std::string(type) == "IDXF")
            damage(data);
        // A file that does not open leaves the block empty and is reported as a failure.
        return file.is_open();
    }
};

// Dereferences the decoded image without a check, so callers first assert that the picture was
// loaded.
int GetPictureWidth(CBlock& png)
{
    CBlockContainer container(png);
    return CPNGDecoder().DecodeFromStart(container)->GetWidth();
}

}  // namespace

TEST(IconPacks, HavePicturesByNumberAndName)
{
    TestPack pack;
    CMemoryBlock data;
    ASSERT_TRUE(pack.LoadById(data, "PICn", 26019));
    EXPECT_EQ(GetPictureWidth(data), 12);
    // The high twin of the same icon is twice as wide, 24 instead of 12.
    ASSERT_TRUE(pack.LoadById(data, "HICn", 26019));
    EXPECT_EQ(GetPictureWidth(data), 24);
    EXPECT_TRUE(pack.LoadById(data, "PICp", 26019));
    ASSERT_TRUE(pack.LoadByName(data, "HNGf", "Dial.png"));
    EXPECT_EQ(GetPictureWidth(data), 32);

    // The case of the name's ending matters.
    EXPECT_FALSE(pack.LoadByName(data, "PNGf", "Dial.PNG"));
    EXPECT_FALSE(pack.LoadByName(data, "PICp", "Dial"));  // not in this state
    EXPECT_FALSE(pack.LoadByName(data, "ULMF", "Dial"));  // not a picture
    EXPECT_FALSE(pack.LoadById(data, "PICn", 1));

    EXPECT_EQ(pack.GetHotSpotById("PICn", 26019), (CPointI{3, 7}));
    // A hot spot at (0, 0) is an answer and differs from nullopt, which means that nothing was
    // found. Here the name goes without its ending, while LoadByName above takes it with one.
    EXPECT_EQ(pack.GetHotSpotByName("PNGf", "Dial"), (CPointI{0, 0}));
    EXPECT_EQ(pack.GetHotSpotByName("PNGf", "Dial.png"), std::nullopt);
    EXPECT_EQ(pack.GetImageSizeByName("HNGf", "Dial"), (CPointI{32, 32}));
    EXPECT_EQ(pack.GetImageSizeByName("PICp", "Dial"), std::nullopt);
}

TEST(IconPacks, AnswerNothingWhenTheyAreDamaged)
{
    // The damages count from this offset: cutting the index to 545 bytes removes the first entry
    // and all that follows.
    constexpr size_t kFirstEntry = 546;
    const std::function<void(CBlock&)> damages[] = {
        [](CBlock& index) { index.Free(); },
        [](CBlock& index) { index.SetSize(kFirstEntry - 1); },
        [](CBlock& index) { index.Shrink(1); },
        [](CBlock& index) { index.GetData()[30] = ' '; },
        // The first icon's first image begins, or ends, beyond the file.
        [](CBlock& index) { index.GetData()[kFirstEntry + 112 + 3] = 0x7F; },
        [](CBlock& index) { index.GetData()[kFirstEntry + 240 + 2] = 0x01; },
        [](CBlock& index) { index.GetData()[kFirstEntry + 240 + 3] = 0xFF; },
    };
    // Whether the index is empty, cut short or has a changed byte, the lookup has to return false.
    for (const auto& damage : damages) {
        TestPack pack;
        pack.damage = damage;
        CMemoryBlock data;
        EXPECT_FALSE(pack.LoadById(data, "PICn", 26019));
    }
}

TEST(IconPacks, ServeThreadsThatAskForTheirFirstIconAtOnce)
{
    // Only the first lookup of a pack is of interest here, so each round makes a new one, and many
    // rounds give the threads more chances to collide.
    for (int round = 0; round < 100; ++round) {
        TestPack pack;
        std::atomic<int> ready = 0;
        std::atomic<int> found = 0;
        {
            // The end of this block destroys the jthreads, which joins them, so found is final
            // when it is read below.
            std::vector<std::jthread> threads;
            for (int i = 0; i < 3; ++i) {
                threads.emplace_back([&] {
                    CMemoryBlock data;
                    // Each thread reports itself and then waits for the other two, so that the
                    // three lookups start as close together as possible.
                    for (++ready; ready < 3;)
                        std::this_thread::yield();
                    found += pack.LoadById(data, "PICn", 26019);
                });
            }
        }
        ASSERT_EQ(found, 3);
    }
}

TEST(IconPacks, KnowTheTwinsOfPictureTypes)
{
    EXPECT_STREQ(CResourceDataProvider::ToHighType("PICp"), "HICp");
    EXPECT_STREQ(CResourceDataProvider::ToNormalType("HIND"), "PIND");
    // A type that is already normal is returned as it is, but one that is no picture type gives a
    // null pointer.
    EXPECT_STREQ(CResourceDataProvider::ToNormalType("PIND"), "PIND");
    EXPECT_EQ(CResourceDataProvider::ToNormalType("PNGF"), nullptr);
}

TEST(Resources, AreFoundByNameNumberAndOrder)
{
    const CResourceRef module = GetResourceModule();
    CMemoryBlock byName;
    ASSERT_TRUE(LoadResourceByName(module, byName, "JSON", "JSON_PIPL"));
    EXPECT_GT(byName.GetSize(), 0u);
    CMemoryBlock other;
    const uint32_t count = CountResourcesOfType(module, "JSON");
    bool isListed = false;
    // No particular place in the order is expected, only that one of the entries has the same
    // bytes as the one loaded by name.
    for (uint32_t i = 0; i < count; ++i)
        isListed |= LoadResourceByIndex(module, other, "JSON", i) && other.Equals(byName);
    EXPECT_TRUE(isListed);

    // The count is the first index past the end. Both blocks hold data from earlier loads, so
    // their size of 0 shows that a failed load empties them.
    EXPECT_FALSE(LoadResourceByIndex(module, other, "JSON", count));
    EXPECT_EQ(other.GetSize(), 0u);
    EXPECT_FALSE(LoadResourceById(module, byName, "JSON", 4711));
    EXPECT_EQ(byName.GetSize(), 0u);
    EXPECT_EQ(CountResourcesOfType(module, "none"), 0u);

    const std::vector<std::string> types = GetResourceTypes(module);
    // A type is listed once, however many resources it has.
    EXPECT_EQ(std::ranges::count(types, "JSON"), 1);
    for (const std::string& type : types)
        EXPECT_GT(CountResourcesOfType(module, type.c_str()), 0u) << type;
}
