// A number of the plug-in in a number field, a slider, a dial, or an edit slider.

#include "controls/slider/slider_control.h"
#include "controls/text/edit_number.h"
#include "dialogs/common/edited_value.h"

namespace Project {

using namespace Velmar;

namespace {

class PNumberControl : public PValueControl {
public:
    PNumberControl(CObjID id, SliderFollow follow)
        : PValueControl(id)
        , m_follow(follow)
    {
    }

    void Show(const CView& dialog, double value) const override
    {
        if (auto* slider = dialog.FindView<CSliderControl>(GetId()))
            slider->SetValue(value);
        else if (auto* field = dialog.FindView<CEditNumber>(GetId()))
            field->SetValue(value);
    }

    std::optional<double> Read(const CView&, const CValueMessage& message) override
    {
        const auto* report = dynamic_cast<const CValMsg<CNumber>*>(&message);
        if (!report)
            return {};
        if (message.GetKind() == kValue_TrackBegin)
            m_isDragged = true;
        else if (message.GetKind() == kValue_TrackEnd)
            m_isDragged = false;
        if (m_isDragged && m_follow == SliderFollow::AfterDrag)
            return {};
        return report->value.value;
    }

private:
    SliderFollow m_follow;
    bool m_isDragged = false;
};

}  // namespace

std::unique_ptr<PValueControl> MakeNumberControl(CObjID field, SliderFollow follow)
{
    return std::make_unique<PNumberControl>(field, follow);
}

}  // namespace Project
