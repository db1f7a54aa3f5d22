#include "host/bridge/channel_pixels.h"

#include "foundation/error/exception.h"
#include "imaging/pixmap/pixmap.h"
#include "standin/host/host.h"

#include <gmock/gmock.h>

namespace Velmar {
namespace {

using testing::ElementsAre;

// A channel of the stand-in host with two pixels, at (10, 20) and (11, 20) of the document.
class ChannelPixels : public testing::Test {
protected:
    ~ChannelPixels() override { StandIn::TheHost().ports.Remove(m_port); }

    template <typename Sample>
    void MakeChannel(std::initializer_list<Sample> samples)
    {
        // The port takes top, left, bottom, right, while the pixmap below takes left, top, right,
        // bottom.
        m_port = StandIn::TheHost().ports.Create({20, 10, 21, 12}, sizeof(Sample) * 8);
        std::ranges::copy(samples, reinterpret_cast<Sample*>(m_port->data));
    }

    // The row from 9 to 13, read into the second of two planes.
    template <typename Sample>
    std::vector<Sample> ReadRow(float levelOutside)
    {
        CMemoryPixmap image({9, 20, 13, 21}, sizeof(Sample) * 8, 2);
        ReadChannelPixels(*StandIn::TheChannelPortsSuite<3>(), m_port, image, 1, levelOutside);
        const Sample* row = image.GetWholePixelBuffer().GetRow<Sample>(1, 0);
        return {row, row + 4};
    }

    ChannelPort m_port = nullptr;
};

TEST_F(ChannelPixels, HaveALevelOutsideOfTheChannel)
{
    MakeChannel<uint8_t>({7, 8});
    EXPECT_THAT(ReadRow<uint8_t>(1), ElementsAre(255, 7, 8, 255));
}

TEST_F(ChannelPixels, KeepTheirDepth)
{
    MakeChannel<uint16_t>({7, 32768});
    // Full level is 32768 at 16 bits, so 0.5 gives 16384.
    EXPECT_THAT(ReadRow<uint16_t>(0.5f), ElementsAre(16384, 7, 32768, 16384));
}

TEST_F(ChannelPixels, OfSelectionsFitIntoDeeperImages)
{
    MakeChannel<uint8_t>({51, 255});
    // 51 of 255 is 0.2, and 0.2 * 32768 = 6553.6 is rounded to 6554.
    EXPECT_THAT(ReadRow<uint16_t>(1), ElementsAre(32768, 6554, 32768, 32768));
    EXPECT_THAT(ReadRow<float>(0), ElementsAre(0, 0.2f, 1, 0));
}

TEST_F(ChannelPixels, EndTheWorkWhenTheHostHasNone)
{
    MakeChannel<uint8_t>({7, 8});
    ChannelPortsSuite<3> stopping = *StandIn::TheChannelPortsSuite<3>();
    // A host code that means stop must surface as CAbort, not as an ordinary error.
    stopping.read = [](ChannelPort, int32_t, Rect32*, const PixelMemory*) -> int32_t { return "STOP"_4cc; };
    CMemoryPixmap image({10, 20, 12, 21}, 8, 1);
    EXPECT_THROW(ReadChannelPixels(stopping, m_port, image, 0, 0), CAbort);
}

}  // namespace
}  // namespace Velmar
