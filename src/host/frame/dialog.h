#pragma once
// A plug-in's dialog as its frame sees it. The dialogs implement it.

#include <functional>
#include <memory>

namespace Velmar {
class CExecutable;
class CWindowState;
}  // namespace Velmar

namespace Project {

// The live preview in a filter's dialog, for the commands and keys that change its zoom.
class PFramePreview {
public:
    virtual bool CanZoomIn() const = 0;
    virtual bool CanZoomOut() const = 0;
    virtual void ZoomIn() = 0;  // by one step, if there is one
    virtual void ZoomOut() = 0;
    virtual void FitInView() = 0;
    virtual void ShowActualPixels() = 0;
    virtual void BecomeTargetIfEnabled() = 0;

protected:
    ~PFramePreview() = default;
};

class PFrameDialog {
public:
    virtual ~PFrameDialog() = default;

    virtual Velmar::CExecutable& GetExecutable() = 0;
    virtual void PlaceAndShow() = 0;  // on its monitor
    virtual void CopyWindowState(Velmar::CWindowState& state) const = 0;
    virtual bool IsAccepted() const = 0;  // closed with OK

    virtual bool IsActive() const = 0;
    virtual bool IsShown() const = 0;
    virtual PFramePreview* GetPreview() { return nullptr; }
    virtual bool HasZoomPanel() const { return false; }
};

// Gives a plug-in's dialog, ready to be shown where it was closed last.
using DialogMaker = std::function<std::unique_ptr<PFrameDialog>(Velmar::CExecutable& plugin,
                                                                const Velmar::CWindowState& lastState)>;

}  // namespace Project
