#include "formats/openexr/plugin.h"

#include "dialogs/runner.h"

namespace Project {

namespace {

const Velmar::CObjID kAlphaGroup = Velmar::RegisterItemId("OpenEXRFormat/AlphaChannelGroup");
const Velmar::CObjID kAsTransparency = Velmar::RegisterItemId("OpenEXRFormat/AlphaAsTransparency");
const Velmar::CObjID kAsChannel = Velmar::RegisterItemId("OpenEXRFormat/AlphaAsAlphaChannel");

const Velmar::CObjID kCompressionGroup = Velmar::RegisterItemId("OpenEXRFormat/CompressionGroup");
const Velmar::CObjID kNoCompression = Velmar::RegisterItemId("OpenEXRFormat/CompressionNone");
const Velmar::CObjID kZlib = Velmar::RegisterItemId("OpenEXRFormat/CompressionZlib");
const Velmar::CObjID kPIZ = Velmar::RegisterItemId("OpenEXRFormat/CompressionPIZ");
const Velmar::CObjID kRLE = Velmar::RegisterItemId("OpenEXRFormat/CompressionRLE");
const Velmar::CObjID kPXR24 = Velmar::RegisterItemId("OpenEXRFormat/CompressionPXR24");

}  // namespace

class PDialogOpenEXRReadOptions : public PDialog {
public:
    PDialogOpenEXRReadOptions(Velmar::CExecutable& plugin, OpenEXROptions& options)
        : PDialog(plugin, "$$$/TarvikPlugin/OpenEXR/ReadOptionsDialogName/Name=OpenEXR Read Options")
    {
        EditRadio(kAlphaGroup, EditRecord(options.alphaIsTransparency, true),
                  {{kAsTransparency, true}, {kAsChannel, false}});
    }
};

class PDialogOpenEXRWriteOptions : public PDialog {
public:
    PDialogOpenEXRWriteOptions(Velmar::CExecutable& plugin, OpenEXROptions& options)
        : PDialog(plugin, "$$$/TarvikPlugin/OpenEXR/WriteOptionsDialogName/Name=OpenEXR Write Options")
        , m_hasAlphaChoice(options.alphaSource >= kOpenEXR_Transparency)
    {
        OpenEXROptions standard = options;
        standard.compression = Imf::PIZ_COMPRESSION;
        if (m_hasAlphaChoice)
            standard.alphaSource = kOpenEXR_Transparency;
        EditRecord(options, standard);
        if (m_hasAlphaChoice)
            EditRadio(kAlphaGroup, options.alphaSource,
                      {{kAsTransparency, kOpenEXR_Transparency}, {kAsChannel, kOpenEXR_Channel}});
        else
            EditRadio(kAlphaGroup, options.alphaSource,
                      {{kAsTransparency, kOpenEXR_OnlyTransparency}, {kAsChannel, kOpenEXR_OnlyChannel}});
        EditRadio(kCompressionGroup, options.compression,
                  {{kNoCompression, Imf::NO_COMPRESSION},
                   {kZlib, Imf::ZIPS_COMPRESSION},
                   {kPIZ, Imf::PIZ_COMPRESSION},
                   {kRLE, Imf::RLE_COMPRESSION},
                   {kPXR24, Imf::PXR24_COMPRESSION}});
    }

protected:
    void Initialize() override
    {
        PDialog::Initialize();
        EnableControl(kAlphaGroup, m_hasAlphaChoice);
    }

private:
    bool m_hasAlphaChoice;
};

ResultCode RunOpenEXRFormatDialog(OpenEXRGlobals& globals, OpenEXRTask task)
{
    auto& options = OptionsOf<OpenEXROptions>(*globals.record);
    static_cast<PFormatOpenEXR*>(Velmar::CLumenoFormat::Current())->ResetPreferences(task);
    return RunFormatDialog(task == OpenEXRTask::Read
                               ? DialogFrom<PDialogOpenEXRReadOptions>("OpenEXRReadOptions.ulm", options)
                               : DialogFrom<PDialogOpenEXRWriteOptions>("OpenEXRWriteOptions.ulm", options));
}

}  // namespace Project
