#pragma once
// An icon with a picture for each state of the control that shows it. What the resources lack is derived from
// the other states; on a dark interface the normal picture may be another one. Copies share the pictures.

#include "imaging/picture/picture.h"

#include <array>

namespace Velmar {

class CStateIcon {
public:
    enum State { kNormal, kPressed, kRollover, kInactive, kDisabled, kDisabledInactive, kStateCount };

    CStateIcon() = default;  // empty
    explicit CStateIcon(const char* name) { SetFromName(name); }

    // Without pictures of that name or number the icon is empty and draws nothing.
    void SetFromName(const char* name);
    void SetFromId(uint16_t id);

    const CPicture& GetPicture(State state) const;
    // Active is whether the control's window is, highlighted whether the pointer is over the control.
    const CPicture& GetPictureFor(bool enabled, bool active, bool pressed, bool highlighted) const;
    int32_t GetWidth() const { return GetPicture(kNormal).GetWidth(); }
    int32_t GetHeight() const { return GetPicture(kNormal).GetHeight(); }

private:
    using Pictures = std::array<CPicture, kStateCount>;

    // Load fills a picture from the resources of a type and answers whether it has a normal image.
    template <class Load>
    static Pictures MakePictures(bool hasRollover, Load load);

    std::shared_ptr<const Pictures> m_pictures;
};

}  // namespace Velmar
