#pragma once
// The names under which a bridge's native windows go, in place of the framework's own.

#include "foundation/ident/window_names.h"

#include <array>
#include <string>

namespace Velmar {

// The framework's class names with another family name: "QXFilter_ModalClass" for "Velmar_ModalClass".
class WindowClassNames {
public:
    explicit WindowClassNames(const std::wstring& family)
    {
        for (uint32_t kind = 0; kind < m_names.size(); ++kind) {
            const std::wstring name = GetDefaultWindowClassName(kind);
            m_names[kind] = family + name.substr(name.find(L'_'));
        }
    }

    const wchar_t* operator[](uint32_t windowKind) const
    {
        return m_names[windowKind < m_names.size() ? windowKind : 0].c_str();
    }

private:
    std::array<std::wstring, kWindowKind_Child + 1> m_names;
};

// The marks of windows, static panes, controls, popups and combo boxes.
using WindowKindCodes = std::array<FourCharCode, 5>;

constexpr FourCharCode KindCodeOf(const WindowKindCodes& codes, uint32_t viewKind)
{
    return codes[viewKind < codes.size() ? viewKind : 0];
}

}  // namespace Velmar
