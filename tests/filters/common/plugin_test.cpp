#include "filters/common/plugin.h"

#include "foundation/text/string.h"

#include <gtest/gtest.h>

using namespace Project;

TEST(FilterPlugin, TwirlHasItsNames)
{
    const std::unique_ptr<PFilter> filter = CreateFilterPlugin(kPlugin_Twirl);
    ASSERT_TRUE(filter);
    CString process, path, file;
    filter->GetProcessName(process);
    filter->GetPreferenceNames(path, file);
    EXPECT_STREQ(process.GetCString(), "$$$/TwirlFilter/Process/Name=Twirl");
    EXPECT_STREQ(path.GetCString(), "$$$/private/TwirlFilter/Prefs/RegPath/"
                                    "Lumeno=Software^LTarvik^LTwirl Filter^L2024^LLumeno");
    EXPECT_STREQ(file.GetCString(), "$$$/TwirlFilter/Prefs/FileName=Twirl Filter Prefs.qxp");
    EXPECT_TRUE(filter->UsesWholePreview());
}
