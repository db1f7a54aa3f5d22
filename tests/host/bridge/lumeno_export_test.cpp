#include "host/bridge/lumeno_export.h"

#include "drawing/port/image_port.h"
#include "foundation/error/service.h"
#include "host/image_modes.h"
#include "host/selectors.h"
#include "standin/host/host.h"

#include <gtest/gtest.h>

namespace Velmar {
namespace {

class Export : public CLumenoExport {
private:
    // The tests need only what Call does around the selector.
    void CallSelector(int16_t) override {}
};

// An export in the middle of its run with the stand-in host, which has a document of its own.
class ExportBridge : public testing::Test {
protected:
    ExportBridge()
    {
        StandIn::TheHost().document = &m_document;
        StandIn::OfferServices(m_record, m_scripting);
        // Hands the record over; the questions in the tests are answered from it.
        m_export->Call(kExport_Continue, &m_record, &m_data);
    }
    ~ExportBridge() override
    {
        // The export goes before the services that it may still use, and the host must let go of
        // the document before that is destroyed with the fixture.
        m_export.reset();
        CService::ShutDown();
        StandIn::TheHost().document = &StandIn::TheHost().noDocument;
    }

    StandIn::Document m_document{StandIn::Picture()};
    DescriptorParameters m_scripting = {};
    ExportRecord m_record = {};
    intptr_t m_data = 0;
    std::unique_ptr<Export> m_export = std::make_unique<Export>();
};

TEST_F(ExportBridge, KnowsWhatAModeConsistsOf)
{
    // Bytes per pixel are channels times bytes per channel, as in mode 13 with 4 * 2 = 8. Mode 2
    // is a colour mode although it has a single byte. From mode 16 on, a mode is neither grey nor
    // colour here, so one answer can't be derived from the other.
    const struct {
        int16_t mode;
        int32_t bytesPerPixel;
        int32_t bytesPerChannel;
        bool isSupported;
        bool isGray;
        bool isColor;
        ColorSpaceSuite::Space colorSpace;
    } cases[] = {
        {0, 0, 0, true, true, false, ColorSpaceSuite::kGray},
        {1, 1, 1, true, true, false, ColorSpaceSuite::kGray},
        {2, 1, 1, true, false, true, ColorSpaceSuite::kRGB},
        {3, 3, 1, true, false, true, ColorSpaceSuite::kRGB},
        {4, 4, 1, false, false, true, ColorSpaceSuite::kCMYK},
        {5, 3, 1, false, false, true, ColorSpaceSuite::kHSL},
        {6, 3, 1, false, false, true, ColorSpaceSuite::kHSB},
        {7, 1, 1, true, true, false, ColorSpaceSuite::kGray},
        {8, 1, 1, true, true, false, ColorSpaceSuite::kGray},
        {9, 3, 1, false, false, true, ColorSpaceSuite::kLab},
        {10, 2, 2, false, true, false, ColorSpaceSuite::kGray},
        {11, 6, 2, false, false, true, ColorSpaceSuite::kRGB},
        {12, 6, 2, false, false, true, ColorSpaceSuite::kLab},
        {13, 8, 2, false, false, true, ColorSpaceSuite::kCMYK},
        {14, 2, 2, false, true, false, ColorSpaceSuite::kGray},
        {15, 2, 2, false, true, false, ColorSpaceSuite::kGray},
        {16, 12, 4, false, false, false, ColorSpaceSuite::kRGB},
        {17, 4, 4, false, false, false, ColorSpaceSuite::kGray},
        {18, 1, 1, false, false, false, ColorSpaceSuite::kRGB},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode);
        // The export keeps using the record it was given, so the new mode counts without another
        // call.
        m_record.imageMode = c.mode;
        EXPECT_EQ(m_export->GetBytesPerPixel(), c.bytesPerPixel);
        EXPECT_EQ(m_export->GetBytesPerChannel(), c.bytesPerChannel);
        EXPECT_EQ(m_export->IsSupportedMode(), c.isSupported);
        EXPECT_EQ(m_export->IsGrayMode(), c.isGray);
        EXPECT_EQ(m_export->IsColorMode(), c.isColor);
        EXPECT_EQ(GetImageModeInfo(c.mode).colorSpace, c.colorSpace);
    }
    // About comes without a record, and the mode can still be asked for afterwards.
    m_export->About(nullptr, &m_data);
    EXPECT_FALSE(m_export->IsGrayMode());
}

TEST_F(ExportBridge, SharesTheHostsMemoryWithTheFramework)
{
    m_record.maxData = 1001;
    EXPECT_EQ(m_export->GetFreeSpace(), 1001);
    EXPECT_EQ(m_export->Call(kExport_Prepare, &m_record, &m_data), kNoError);
    EXPECT_EQ(m_record.maxData, 1001);
    // The framework takes half, rounded down: 1001 / 2 = 500, which leaves 501 as free space. The
    // host's own field stays at 1001.
    EXPECT_EQ(m_export->GetBufferSpaceField(), 500);
    EXPECT_EQ(m_export->GetFreeSpace(), 501);
}

TEST_F(ExportBridge, HasPixelsShownInTheDocumentsMode)
{
    m_record.imageMode = kMode_RGBColor;
    // The pixmap's position of (30, 40) plays no part in the drawing; its top left pixel lands on
    // the point passed in.
    CMemoryPixmap pixels({30, 40, 32, 42}, 8, 4);  // the last plane hides the second pixel
    const uint8_t firstRow[4][2] = {{200, 200}, {100, 100}, {50, 50}, {255, 0}};
    // Planes lie one after the other, so each value goes to the start of its own plane. Only the
    // first row is filled.
    for (int32_t plane = 0; plane < 4; ++plane)
        std::copy_n(firstRow[plane], 2, pixels.GetBaseAddress() + plane * pixels.GetPlaneBytes());
    CImage port(ImageColours::Display, 8, 8);
    const auto colourAt = [&](int32_t x, int32_t y) { return GetPixel(port.GetDC(), x, y); };

    m_export->DisplayPixelsInMode(pixels, true, port, {3, 5});
    EXPECT_EQ(colourAt(3, 5), RGB(200, 100, 50));
    // The mask is 0 here, so the pixel must not be drawn.
    EXPECT_NE(colourAt(4, 5), RGB(200, 100, 50));
    // Without the mask the same pixel appears.
    m_export->DisplayPixelsInMode(pixels, false, port, {3, 5});
    EXPECT_EQ(colourAt(4, 5), RGB(200, 100, 50));

    CMemoryPixmap grey({0, 0, 1, 1}, 8, 1);  // fewer planes than colours
    // RGB needs three planes. With just one, nothing is drawn and the earlier colour stays.
    m_export->DisplayPixelsInMode(grey, false, port, {3, 5});
    EXPECT_EQ(colourAt(3, 5), RGB(200, 100, 50));
}

TEST_F(ExportBridge, NamesTheDocument)
{
    // The host hands properties out in handles, and the same count at the end proves that each was
    // given back.
    const auto handles = StandIn::TheHost().memory.HandleCount();
    EXPECT_TRUE(m_export->GetDocumentTitle().IsEmpty());
    // These are bytes in a code page, where 0xE9 is the accented e.
    m_document.properties.Set("titl", std::string("C:\\My.files\\Caf\xE9.old.bmp"));
    EXPECT_EQ(m_export->GetDocumentTitle(), CString(L"C:\\My.files\\Caf\u00E9.old.bmp"));
    // The folder goes, and only the last extension with it.
    EXPECT_EQ(m_export->GetDocumentBaseName(), CString(L"Caf\u00E9.old"));

    // The Unicode title wins over the other once it is there. Its six units include the final
    // zero, which must not end up in the title.
    m_document.properties.Set("unnm", std::u16string_view(u"\u732B.doc\0", 6));
    EXPECT_EQ(m_export->GetDocumentTitle(), CString(L"\u732B.doc"));
    EXPECT_EQ(m_export->GetDocumentBaseName(), CString(L"\u732B"));
    EXPECT_EQ(StandIn::TheHost().memory.HandleCount(), handles);
}

}  // namespace
}  // namespace Velmar
