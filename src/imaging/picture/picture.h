#pragma once
// A small image of the interface in two resolutions: the double one is drawn where a unit is more than a
// device pixel. Copies share the pixels until one of them changes its own. Interface thread only.

#include "imaging/pixmap/pixmap.h"

#include <memory>

namespace Velmar {

class CPicture {
public:
    enum Resolution { kNormal = 0, kDouble = 1 };

    CPicture() = default;  // empty
    explicit CPicture(const char* name);

    // From the icon packs or the module's resources. False when there is no image of normal resolution.
    bool SetFromName(const char* type, const char* name);
    bool SetFromId(const char* type, uint16_t id);
    void Detach();  // empties this picture, not its copies

    // In units, which are the pixels of the normal image.
    int32_t GetWidth() const;
    int32_t GetHeight() const;
    CPointI GetHotSpot() const { return m_hotSpot; }
    // The double image gives way to the normal one, not the other way round. Null when there is none.
    const CBasicPixmap* GetPixmap(Resolution resolution) const;

    void MakeFaded(double factor);

private:
    std::shared_ptr<CBasicPixmap> m_images[2];
    CPointI m_hotSpot = {};
};

}  // namespace Velmar
