#pragma once

namespace Velmar {

// A pointer that the framework shows over its windows.
class CCursor {
public:
    virtual ~CCursor() = default;
    virtual void Set() = 0;
    virtual void Reset() {}
};

// The busy pointer.
class CWaitCursor : public CCursor {
public:
    void Set() override;
};

CWaitCursor& GetWaitCursor();

}  // namespace Velmar
