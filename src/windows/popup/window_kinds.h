#pragma once
// Windows that differ from others in their type and in a few keys and commands. The placement's type is
// ignored.

#include "windows/window/window.h"

namespace Velmar {

// A document with the windows that show it, which are its children in the run-time tree. It ends with the
// first of them that the user closes.
class CDocument : public CExecutable {
public:
    explicit CDocument(CExecutable* parent, bool entersWithParent = false, bool ownedByParent = false)
        : CExecutable(parent, {}, true, false, entersWithParent, ownedByParent)
    {
    }
};

// A window for a document. Inside an MDI frame it is one of the frame's.
class CDocumentWindow : public CWindow {
public:
    CDocumentWindow(CExecutable* supervisor, WindowPlacement placement);

    bool HandleCommand(CCommandMessage& message) override;
    bool HandleMenuMessage(CMenuMessage& message) override;
};

// A floating palette.
class CFloater : public CWindow {
public:
    CFloater(CExecutable* supervisor, WindowPlacement placement);
};

class CToolbar : public CWindow {
public:
    CToolbar(CExecutable* supervisor, WindowPlacement placement);

    // Enter first ends the editing of a field in the tool bar.
    bool HandleKey(CKeyboardMessage& message) override;
};

class CAlert : public CWindow {
public:
    CAlert(CExecutable* supervisor, WindowPlacement placement);
};

}  // namespace Velmar
