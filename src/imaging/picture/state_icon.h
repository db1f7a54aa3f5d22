#pragma once
// An icon with a picture for each state of the control that shows it. What a state lacks is derived from the
// others; on a dark interface the resources may have another normal picture.
//
// Copies share the pictures. So an icon can go to its control before there is anything to show:
//     CStateIcon thumbnail;
//     item->SetIcon(thumbnail, 32);
//     ...
//     thumbnail.SetPictures({CPicture(MakeThumbnail(document))});
//     list.Refresh();

#include "imaging/picture/picture.h"

#include <array>

namespace Velmar {

class CStateIcon {
public:
    enum State { kNormal, kPressed, kRollover, kInactive, kDisabled, kDisabledInactive, kStateCount };

    using Pictures = std::array<CPicture, kStateCount>;

    CStateIcon() = default;  // empty
    explicit CStateIcon(const char* name) { SetFromName(name); }
    CStateIcon(const CStateIcon&) = default;
    CStateIcon& operator=(const CStateIcon&) = default;

    // Without pictures of that name or number the icon is empty and draws nothing. Its former pictures stay
    // with the copies.
    void SetFromName(const char* name);
    void SetFromId(uint16_t id);
    // From a PNG file. False, and an empty icon, when it can't be read.
    bool SetFromFile(const CFile& file, CPicture::Resolution resolution = CPicture::kNormal);
    bool SetFromPath(const CString& path, CPicture::Resolution resolution = CPicture::kNormal);
    // For all copies, too.
    void SetPictures(const Pictures& pictures);

    // For a ground that is white whatever the interface is.
    CStateIcon OnWhite() const;

    const CPicture& GetPicture(State state) const;
    // Active is whether the control's window is, highlighted whether the pointer is over the control.
    const CPicture& GetPictureFor(bool enabled, bool active, bool pressed, bool highlighted) const;
    int32_t GetWidth() const { return GetPicture(kNormal).GetWidth(); }
    int32_t GetHeight() const { return GetPicture(kNormal).GetHeight(); }

private:
    // Load(picture, type) fills a picture from the resources of a type.
    template <class Load>
    void SetFromResources(bool hasRollover, Load load);
    void SetOwnPictures(const Pictures& pictures);

    std::shared_ptr<Pictures> m_pictures = std::make_shared<Pictures>();
    std::shared_ptr<Pictures> m_onWhite = m_pictures;  // others where the resources have some for the dark
};

}  // namespace Velmar
