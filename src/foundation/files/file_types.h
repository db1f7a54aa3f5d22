#pragma once
// One kind of file, as file choosers offer it: what the user reads, and the codes and file-name extensions
// that belong to it. Copies share one record, so a change to one shows in all of them.

#include "foundation/base/four_char.h"
#include "foundation/text/string.h"

#include <memory>
#include <vector>

namespace Velmar {

constexpr FourCharCode kAnyFileType = "****"_4cc;

class CFileTypeList {
public:
    CFileTypeList();
    // A code of 0 stands for none.
    CFileTypeList(FourCharCode type, FourCharCode creator, FourCharCode extension);
    CFileTypeList(const CString& description, FourCharCode type, FourCharCode creator,
                  FourCharCode extension);

    void Unshare();  // from now on, changes show here alone

    const CString& GetDescription() const { return m_record->description; }
    const std::vector<FourCharCode>& GetTypes() const { return m_record->types; }
    const std::vector<FourCharCode>& GetCreators() const { return m_record->creators; }
    const std::vector<FourCharCode>& GetExtensions() const { return m_record->extensions; }
    // The first of each, or what stands for none.
    FourCharCode GetFirstType() const;       // '????'
    FourCharCode GetFirstCreator() const;    // '***', of three characters
    FourCharCode GetFirstExtension() const;  // 0

    void SetDescription(const CString& description) { m_record->description = description; }
    void AddType(FourCharCode type) { m_record->types.push_back(type); }
    void AddCreator(FourCharCode creator) { m_record->creators.push_back(creator); }
    void AddExtension(FourCharCode extension) { m_record->extensions.push_back(extension); }
    void ClearTypes() { m_record->types.clear(); }
    void ClearCreators() { m_record->creators.clear(); }
    void ClearExtensions() { m_record->extensions.clear(); }

    bool MatchesType(FourCharCode type) const;
    bool MatchesCreator(FourCharCode creator) const;      // no creators match all
    bool MatchesExtension(FourCharCode extension) const;  // in any case, padded with spaces or with zeros
    // The extension is enough; else the type and the creator decide.
    bool Matches(FourCharCode type, FourCharCode creator, FourCharCode extension) const;

private:
    struct Record {
        CString description;
        std::vector<FourCharCode> types, creators, extensions;
    };

    std::shared_ptr<Record> m_record;
};

// An extension as text, up to its first blank.
CString CodeToText(FourCharCode code);
// The first four characters, padded with spaces.
FourCharCode TextToCode(CString text, bool upperCase);

}  // namespace Velmar
