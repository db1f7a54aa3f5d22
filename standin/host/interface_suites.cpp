#include "standin/host/interface_suites.h"

#include "standin/host/host.h"

#include <algorithm>

namespace StandIn {

namespace {

int32_t HidePalettes(int32_t hide)
{
    TheHost().userInterface.palettesAreHidden = hide != 0;
    return kNoError;
}

int32_t EnterPlugIn(PluginRef, int32_t, int32_t kind, int32_t index, void* callback)
{
    InterfaceState& state = TheHost().userInterface;
    ++state.enteredPlugIns;
    state.kind = static_cast<PluginStateSuite::Kind>(kind);
    state.index = index;
    state.describe = callback;
    return kNoError;
}

int32_t LeavePlugIn(PluginRef)
{
    InterfaceState& state = TheHost().userInterface;
    --state.enteredPlugIns;
    state.describe = nullptr;
    return kNoError;
}

int32_t GetCode(const char* text, FourCharCode* code)
{
    *code = CodeOfText(text).value;
    return kNoError;
}

int32_t GetPlugInName(PluginRef, ZString* name)
{
    *name = NewZString(Utf16Of(TheHost().plugInName));
    return kNoError;
}

void* GetMainWindow()
{
    return ThePlatformData()->window;
}

uint8_t IsSecondEdition()
{
    return false;
}

}  // namespace

Code CodeOfText(std::string_view text)
{
    // Four characters never make such a small number.
    constexpr FourCharCode kFirst = 1000;
    static std::vector<std::string> known;
    const auto entry = std::ranges::find(known, text);
    const auto index = static_cast<FourCharCode>(entry - known.begin());
    if (entry == known.end())
        known.emplace_back(text);
    return kFirst + index;
}

std::optional<Script> DescribeDialog()
{
    const InterfaceState& state = TheHost().userInterface;
    if (!state.describe)
        return {};
    const FourCharCode event = CodeOfText("getViewInfo").value;
    Descriptor descriptor = nullptr;
    const bool succeeded =
        state.kind == PluginStateSuite::kFilter
            ? reinterpret_cast<PluginStateSuite::FilterCallback>(state.describe)(0, &descriptor, event)
            : reinterpret_cast<PluginStateSuite::FormatCallback>(state.describe)(nullptr, state.index,
                                                                                 &descriptor, event);
    if (!succeeded || !descriptor)
        return {};
    Script description = descriptor->script;
    TheDescriptorSuite()->free(descriptor);
    return description;
}

const PaletteSuite* ThePaletteSuite()
{
    static const PaletteSuite suite = {.hidePalettes = HidePalettes};
    return &suite;
}

const PluginStateSuite* ThePluginStateSuite()
{
    static const PluginStateSuite suite = {.enter = EnterPlugIn, .leave = LeavePlugIn};
    return &suite;
}

const DescriptorControlSuite* TheDescriptorControlSuite()
{
    static const DescriptorControlSuite suite = {.blank = nullptr, .getCode = GetCode};
    return &suite;
}

template <int32_t version>
const UIHooksSuite<version>* TheUIHooksSuite()
{
    static const UIHooksSuite<version> suite = {
        .blank1 = {}, .getPluginName = GetPlugInName, .blank2 = {}, .getMainWindow = GetMainWindow};
    return &suite;
}
template const UIHooksSuite<1>* TheUIHooksSuite<1>();
template const UIHooksSuite<2>* TheUIHooksSuite<2>();
template const UIHooksSuite<3>* TheUIHooksSuite<3>();
template const UIHooksSuite<4>* TheUIHooksSuite<4>();

template <int32_t version>
const HelpSuite<version>* TheHelpSuite()
{
    static const HelpSuite<version> suite = {.blank = {}, .isSecondEdition = IsSecondEdition};
    return &suite;
}
template const HelpSuite<1>* TheHelpSuite<1>();
template const HelpSuite<2>* TheHelpSuite<2>();

}  // namespace StandIn
