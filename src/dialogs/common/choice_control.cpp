// A choice of the user: in a popup, between radio buttons, or yes and no in a check box.

#include "controls/buttons/native_button.h"
#include "controls/choice/radio_popup.h"
#include "dialogs/common/edited_value.h"
#include "sheets/group/group_pane.h"

#include <utility>

namespace Project {

using namespace Velmar;

namespace {

class PChoiceControl : public PValueControl {
public:
    PChoiceControl(CObjID id, std::vector<CString> items, double firstValue)
        : PValueControl(id)
        , m_items(std::move(items))
        , m_firstValue(firstValue)
    {
    }

    void Initialize(const CView& dialog) override
    {
        auto* popup = dialog.FindView<CRadioPopup>(GetId());
        if (!popup)
            return;
        popup->RemoveAllItems();
        for (const auto& item : m_items) {
            if (item.IsEmpty())
                popup->AppendSeparator();
            else
                popup->AppendItem(item);
        }
    }

    void Show(const CView& dialog, double value) const override
    {
        const double choice = value - m_firstValue + 1;
        if (auto* popup = dialog.FindView<CRadioPopup>(GetId()))
            popup->SetChoice(choice >= 1 ? static_cast<uint32_t>(choice) : 0);
    }

    std::optional<double> Read(const CView&, const CValueMessage& message) override
    {
        const auto* report = dynamic_cast<const CValMsg<uint32_t>*>(&message);
        if (!report || !report->value)
            return {};
        return report->value - 1 + m_firstValue;
    }

private:
    std::vector<CString> m_items;
    double m_firstValue;
};

class PRadioControl : public PValueControl {
public:
    PRadioControl(CObjID group, std::vector<RadioValue> buttons)
        : PValueControl(group)
        , m_buttons(std::move(buttons))
    {
    }

    void Show(const CView& dialog, double value) const override
    {
        CObjID selected;
        for (const auto& button : m_buttons) {
            if (button.value == value)
                selected = button.button;
        }
        if (auto* group = dialog.FindView<CGroupPane>(GetId()))
            group->SetSelectedId(selected);
    }

    std::optional<double> Read(const CView&, const CValueMessage& message) override
    {
        const auto* report = dynamic_cast<const CValMsg<CObjID>*>(&message);
        for (const auto& button : m_buttons) {
            if (report && button.button == report->value)
                return button.value;
        }
        return {};
    }

private:
    std::vector<RadioValue> m_buttons;
};

class PCheckControl : public PValueControl {
public:
    using PValueControl::PValueControl;

    void Show(const CView& dialog, double value) const override
    {
        if (auto* button = dialog.FindView<CCheckButton>(GetId()))
            button->SetOn(value != 0);
    }

    std::optional<double> Read(const CView&, const CValueMessage& message) override
    {
        const auto* report = dynamic_cast<const CValMsg<EButtonValue>*>(&message);
        if (!report)
            return {};
        return report->value == kOn;
    }
};

}  // namespace

std::unique_ptr<PValueControl> MakeChoiceControl(CObjID popup, std::vector<CString> items, double firstValue)
{
    return std::make_unique<PChoiceControl>(popup, std::move(items), firstValue);
}

std::unique_ptr<PValueControl> MakeRadioControl(CObjID group, std::vector<RadioValue> buttons)
{
    return std::make_unique<PRadioControl>(group, std::move(buttons));
}

std::unique_ptr<PValueControl> MakeCheckControl(CObjID button)
{
    return std::make_unique<PCheckControl>(button);
}

}  // namespace Project
