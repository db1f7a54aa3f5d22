#pragma once

namespace Project {

// A plug-in's dialog as its frame sees it.
class PFrameDialog {
public:
    virtual ~PFrameDialog() = default;

    // Runs until the user closes the dialog. True when the user has accepted it.
    virtual bool RunModal() = 0;
};

} // namespace Project
