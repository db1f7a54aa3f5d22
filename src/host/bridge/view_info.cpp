/*
 * Builds a tree of descriptors that tells what a dialog shows. AnswerViewInfo checks the event and
 * the suites, DescribeWindow starts the root with the plug-in's name and the window's bounds, and
 * DescribeView adds the values of a view and calls itself for its subviews. A refusal by the host
 * throws from Check, passes up through all levels and ends as false in AnswerViewInfo.
 */
#include "host/bridge/view_info.h"

#include "controls/buttons/custom_button.h"
#include "controls/text/edit_number.h"
#include "foundation/ident/identifiers.h"
#include "host/bridge/host_texts.h"
#include "host/bridge/lumeno_error.h"
#include "host/bridge/lumeno_plugin.h"
#include "windows/window/window.h"

#include <array>

namespace Velmar {

namespace {

constexpr FourCharCode kPlainObject = "null"_4cc;

// Suites answer with 0 for success. Throwing on anything else lets the code that fills descriptors
// go without error paths.
void Check(int32_t result)
{
    if (result)
        throw CLumenoError(static_cast<ResultCode>(result));
}

struct Suites {
    explicit Suites(CLumenoPlugin& plugin)
        : control(plugin.GetDescriptorControlSuite())
        , descriptors(plugin.GetDescriptorSuite())
        , lists(plugin.GetDescriptorListSuite())
    {
    }

    // Has to be tested before the suites are used: the code below calls through these pointers
    // without looking at them again.
    explicit operator bool() const { return control && descriptors && lists; }

    const DescriptorControlSuite* control;
    const DescriptorSuite* descriptors;
    const DescriptorListSuite* lists;
};

// A descriptor that is being filled. What the host refuses throws.
class Description {
public:
    // Only a reference to the suites is kept, so they must outlive the description. Here they
    // stand in AnswerViewInfo's frame, which outlasts all descriptions.
    explicit Description(const Suites& suites)
        : m_suites(suites)
        , m_held(suites.descriptors)
    {
        Check(m_suites.descriptors->make(&m_held.object));
    }

    // Leaves null in m_held, so that the descriptor is from here on the caller's alone.
    Descriptor Release() { return std::exchange(m_held.object, nullptr); }

    // The host knows some keys by a text, and has a code for it.
    template <class Value>
    void Put(const char* key, const Value& value)
    {
        // The code is asked for at each call. The second Put is then chosen by the type of the
        // value.
        FourCharCode code = 0;
        Check(m_suites.control->getCode(key, &code));
        Put(code, value);
    }

    // Beware of plain literals as values: a pointer turns into bool more readily than into a
    // CString, so text has to be wrapped in CString to reach putString.
    void Put(FourCharCode key, bool value)
    {
        Check(m_suites.descriptors->putBoolean(m_held.object, key, value));
    }
    void Put(FourCharCode key, int32_t value)
    {
        Check(m_suites.descriptors->putInteger(m_held.object, key, value));
    }
    void Put(FourCharCode key, double value)
    {
        Check(m_suites.descriptors->putFloat(m_held.object, key, value));
    }
    void Put(FourCharCode key, const CString& value)
    {
        // The temporary string lives until the whole statement ends, so the pointer is good for
        // the length of the call.
        Check(m_suites.descriptors->putString(m_held.object, key, std::string(value.GetBytes()).c_str()));
    }
    void Put(FourCharCode key, ZString value)
    {
        Check(m_suites.descriptors->putText(m_held.object, key, value));
    }
    void Put(FourCharCode key, const Description& value)
    {
        Check(m_suites.descriptors->putObject(m_held.object, key, kPlainObject, value.m_held.object));
    }
    void Put(FourCharCode key, const CRectD& value)
    {
        // A rectangle goes out as an object of its own with four integers, so fractions of the
        // bounds do not reach the host.
        const CRectI rect = ToIntRect(value);
        Description corners(m_suites);
        corners.Put("Top "_4cc, int32_t{rect.top});
        corners.Put("Left"_4cc, int32_t{rect.left});
        corners.Put("Rght"_4cc, int32_t{rect.right});
        corners.Put("Btom"_4cc, int32_t{rect.bottom});
        Put(key, corners);
    }
    void Put(FourCharCode key, DescriptorList value)
    {
        Check(m_suites.descriptors->putList(m_held.object, key, value));
    }
    void AppendTo(DescriptorList list) const
    {
        Check(m_suites.lists->putObject(list, kPlainObject, m_held.object));
    }

private:
    const Suites& m_suites;
    HeldDescriptor m_held;
};

// The value is the index of its word, so the order of the array must follow that of the
// enumeration. Anything past the end gets the substitute text: a button value of 2 gives
// "neutral", 3 gives "unexpected button value".
template <size_t count>
CString NameOf(uint32_t value, const std::array<const char*, count>& names, const char* unexpected)
{
    return value < count ? names[value] : unexpected;
}

void DescribeButton(Description& description, const CButtonControl& button)
{
    description.Put("Type"_4cc, CString("button"));
    description.Put("Knd "_4cc,
                    NameOf(button.GetKind(),
                           std::array{"pushButton", "checkButton", "radioButton", "ctaGroupButton"},
                           "unexpected button kind"));
    description.Put("Vl  "_4cc,
                    NameOf(button.GetValue(), std::array{"off", "on", "neutral"}, "unexpected button value"));
    // Draw state and style are read from CCustomButton. Any other button is described by type,
    // kind and value alone.
    const auto* custom = dynamic_cast<const CCustomButton*>(&button);
    if (!custom)
        return;
    description.Put("Stte"_4cc,
                    NameOf(custom->GetDrawState(),
                           std::array{"normal", "press", "rollover", "inactive", "disabled", "disactive"},
                           "unexpected button state"));
    description.Put("Styl"_4cc,
                    NameOf(static_cast<uint32_t>(custom->GetStyle()),
                           std::array{"default", "bevel", "push", "check", "radio", "round", "smallCheck",
                                      "smallRadio", "smallRound", "disclosure", "tool", "none"},
                           "unexpected button style"));
}

void DescribeNumberField(Description& description, CEditNumber& field)
{
    description.Put("Type"_4cc, CString("editNumber"));
    description.Put("string", field.GetText());
    // Each number is put twice, rounded and as it is: 2.5 gives 3 under the integer key and 2.5
    // under the other, -2.5 gives -3 and -2.5.
    const auto putNumber = [&](const char* integerKey, const char* floatKey, double value) {
        description.Put(integerKey, static_cast<int32_t>(RoundHalfAwayFromZero(value)));
        description.Put(floatKey, value);
    };
    putNumber("integerValue", "floatValue", field.GetValue());
    putNumber("integerMinimum", "floatMinimum", field.GetMinimum());
    putNumber("integerMaximum", "floatMaximum", field.GetMaximum());
    description.Put("mixed", field.IsBlank());
    description.Put("canScrub", field.CanScrub());
    description.Put("valueInRange", field.ShowsNumber());
}

void DescribeTextField(const Suites& suites, Description& description, const CEditString& field)
{
    const HWND native = field.GetControlWindow();
    description.Put("Type"_4cc, CString("editString"));
    description.Put("isEditable", !field.IsReadOnly());
    description.Put("string", field.GetText());
    description.Put("hasSelection", field.HasSelection());
    // Without a selection the key "fsel" is absent, so whoever reads the description should look
    // at "hasSelection" first.
    if (field.HasSelection()) {
        const TextRange range = field.GetSelection();
        Description selection(suites);
        selection.Put("start", range.start);
        selection.Put("end", range.end);
        description.Put("fsel"_4cc, selection);
    }
    // An edit control counts at least one line, even when it is empty.
    description.Put("lineCount", static_cast<int32_t>(SendMessageW(native, EM_GETLINECOUNT, 0, 0)));
    description.Put("hasFrame", field.IsFramed());
    description.Put("canUndo", SendMessageW(native, EM_CANUNDO, 0, 0) != 0);
    description.Put("canPaste", field.CanPaste());
}

void DescribeView(const Suites& suites, Description& description, CView& view)
{
    const CRectD& bounds = view.GetBounds();
    // The bounds are in the view's own coordinates. Two opposite corners are converted to those of
    // the port, and the rectangle is made anew from them.
    const CPointD corner = view.ViewToPortPoint({bounds.left, bounds.top});
    const CPointD farCorner = view.ViewToPortPoint({bounds.right, bounds.bottom});
    description.Put("Nm  "_4cc, GetIdName(view.GetId()));
    description.Put("globalBounds", RectFromCorners(corner, farCorner));
    description.Put("Vsbl"_4cc, view.IsVisible());
    description.Put("enab"_4cc, view.IsEnabled());
    description.Put("minimized", view.GetMode() == CView::Mode::Minimized);
    description.Put("maximized", view.GetMode() == CView::Mode::Maximized);
    description.Put("isCapable", view.IsTargetable());
    description.Put("isTarget", view.IsTarget());
    // Asks for more than "isTarget" does: a target view that is not active gives false here.
    description.Put("Fcs "_4cc, view.IsTarget() && view.IsActive());

    // The first cast that succeeds decides, so a view that is both CEditNumber and CEditString
    // gets the keys of the number field only. Views of other classes keep just the common keys.
    if (const auto* button = dynamic_cast<const CButtonControl*>(&view))
        DescribeButton(description, *button);
    else if (auto* number = dynamic_cast<CEditNumber*>(&view))
        DescribeNumberField(description, *number);
    else if (const auto* text = dynamic_cast<const CEditString*>(&view))
        DescribeTextField(suites, description, *text);

    // The list is made and put even when there are no subviews, so "subViews" is present for every
    // view, if need be empty.
    HeldDescriptorList subviews(suites.lists);
    Check(suites.lists->make(&subviews.object));
    for (size_t index = 0; index < view.CountSubviews(); ++index) {
        Description subview(suites);
        // The subview is filled, with everything below it, before it is appended to the list.
        DescribeView(suites, subview, *view.GetSubview(index));
        subview.AppendTo(subviews.object);
    }
    description.Put("subViews", subviews.object);
}

Descriptor DescribeWindow(CLumenoPlugin& plugin, const Suites& suites, CWindow& window)
{
    const auto* hooks = plugin.GetUIHooksSuite4();
    const auto* strings = plugin.GetZStringSuite();
    // The name comes from these two suites. Lacking them is no exception but a null description,
    // which AnswerViewInfo turns into false.
    if (!hooks || !hooks->getPluginName || !strings)
        return nullptr;
    HeldText name(*strings);
    Check(hooks->getPluginName(plugin.GetPluginRef(), &name.string));

    Description description(suites);
    description.Put("filter", name.string);
    description.Put("bounds", window.GetWindowState().GetRect());
    DescribeView(suites, description, window);
    return description.Release();
}

}  // namespace

bool AnswerViewInfo(CLumenoPlugin& plugin, CWindow* window, Descriptor* description,
                    FourCharCode event) noexcept
{
    try {
        const Suites suites(plugin);
        FourCharCode viewInfo = 0;
        // The order matters: the suites are tested before control is used, and viewInfo is
        // compared only once getCode has filled it. For a foreign event *description is left
        // untouched.
        if (!description || !suites || suites.control->getCode("getViewInfo", &viewInfo) || event != viewInfo)
            return false;
        *description = nullptr;
        // *description is null by now and stays so without a window. It does too when
        // DescribeWindow throws, because the assignment comes only after its return.
        if (window)
            *description = DescribeWindow(plugin, suites, *window);
        return *description != nullptr;
    } catch (...) {
        return false;
    }
}

}  // namespace Velmar
