#include "host/bridge/lumeno_format.h"

#include "host/bridge/view_info.h"
#include "host/bridge/window_names.h"
#include "host/selectors.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

namespace {

// The host's own ways to say that the format won't take the file.
constexpr ResultCode kSpecificRefusals[] = {-30504, -30505};

}  // namespace

ResultCode CLumenoFormat::About(AboutRecord* record, intptr_t* data)
{
    const ResultCode result = AnswerHost([&] {
        // Without a format record, the host offers its properties as a suite.
        const AcquiredSuite<PropertySuite> properties(record ? record->basicSuite : nullptr);
        QueryHostDpiMode(properties.Get());
        ReadHostUiProperties(properties.Get());
    });
    return result ? result : CDocumentBridge::About(record, data);
}

ResultCode CLumenoFormat::AskWhetherAccepted(FormatRecord* record, intptr_t* data)
{
    SetCall(kFormat_AskWhetherAccepted, record, data);
    try {
        return IsAccepted() ? kNoError : kFormatCannotRead;
    } catch (const CLumenoError& error) {
        const bool isSpecific = std::ranges::count(kSpecificRefusals, error.code);
        return isSpecific ? error.code : kFormatCannotRead;
    } catch (...) {
        return kFormatCannotRead;
    }
}

void CLumenoFormat::PrepareSelector(int16_t selector)
{
    if (PhaseOf(selector) == FormatPhase::Prepare)
        PrepareMemory();
    else if (PhaseOf(selector) == FormatPhase::Start)
        SetUpMemoryCache();
}

void CLumenoFormat::Begin(int16_t selector, FormatRecord* record, intptr_t* data)
{
    SetCall(selector, record, data);
    Created(selector == kFormat_KeepAlive);
    ForgetCall();
}

ResultCode CLumenoFormat::End(bool isReleased)
{
    return AnswerHost([&] { Ending(isReleased); });
}

void CLumenoFormat::ForgetCall()
{
    SetCall(GetSelector(), nullptr, nullptr);
    ForgetHost();
}

const wchar_t* CLumenoFormat::GetWindowClassName(uint32_t windowKind) const
{
    static const WindowClassNames names(L"QXFormat");
    return names[windowKind];
}

FourCharCode CLumenoFormat::GetWindowKindCode(uint32_t viewKind) const
{
    return KindCodeOf({"FoWi"_4cc, "FoVw"_4cc, "FoCo"_4cc, "FoRp"_4cc, "FoCb"_4cc}, viewKind);
}

uint8_t CLumenoFormat::DescribeDialog(void*, int32_t index, Descriptor* description, FourCharCode event)
{
    auto* format = Current();
    return format && format->m_index == index &&
           AnswerViewInfo(*format, dynamic_cast<CWindow*>(format->GetSubTarget()), description, event);
}

CLumenoPlugin::ViewInfoCallback CLumenoFormat::GetViewInfoCallback() const
{
    const PluginStateSuite::FormatCallback callback = DescribeDialog;
    return {PluginStateSuite::kFormat, m_index, reinterpret_cast<void*>(callback)};
}

}  // namespace Velmar
