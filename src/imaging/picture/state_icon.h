#pragma once
// An icon with a picture for each state of the control that shows it. What the resources lack is derived from
// the other states. Copies share the pictures.

#include "imaging/picture/picture.h"

#include <array>

namespace Velmar {

class CStateIcon {
public:
    enum State { kNormal, kPressed, kRollover, kInactive, kDisabled, kDisabledInactive, kStateCount };

    CStateIcon() = default;  // empty
    explicit CStateIcon(const char* name);

    bool SetFromName(const char* name);
    bool SetFromId(uint16_t id);

    const CPicture& GetPicture(State state) const;
    const CPicture& GetPictureFor(bool enabled, bool active, bool pressed, bool highlighted) const;
    int32_t GetWidth() const { return GetPicture(kNormal).GetWidth(); }
    int32_t GetHeight() const { return GetPicture(kNormal).GetHeight(); }

private:
    std::shared_ptr<const std::array<CPicture, kStateCount>> m_pictures;
};

}  // namespace Velmar
