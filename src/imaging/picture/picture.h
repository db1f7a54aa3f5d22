#pragma once
// A small image of the interface in two resolutions: the double one is drawn where a unit is more than a
// device pixel. Copies share the pixels until one of them changes its own. Interface thread only.

#include "imaging/pixmap/pixmap.h"

#include <memory>

namespace Velmar {

class CBlock;
class CFile;
class CString;

class CPicture {
public:
    enum Resolution { kNormal = 0, kDouble = 1 };

    // The resource type of pictures without states. Icons have one for each state.
    static constexpr char kPlainType[] = "PNGf";

    CPicture() = default;  // empty
    explicit CPicture(const char* name) { SetFromName(kPlainType, name); }
    explicit CPicture(uint16_t id) { SetFromId(kPlainType, id); }
    CPicture(const char* type, const char* name) { SetFromName(type, name); }
    // Computed images: grey or red, green and blue, each with or without alpha behind. Either may be missing.
    explicit CPicture(std::unique_ptr<CMemoryPixmap> normal, std::unique_ptr<CMemoryPixmap> high = nullptr);

    // From the icon packs or the module's resources. False when there is no image of normal resolution.
    // Throws what is wrong with an image that is there.
    bool SetFromName(const char* type, const char* name);
    bool SetFromId(const char* type, uint16_t id);
    // A PNG file becomes the image of one resolution. False, and nothing changes, when it can't be read.
    bool LoadFromFile(const CFile& file, Resolution resolution = kNormal);
    bool LoadFromPath(const CString& path, Resolution resolution = kNormal);
    void Detach() { *this = CPicture(); }  // empties this picture, not its copies

    // In units, which are the pixels of the normal image.
    int32_t GetWidth() const { return GetSize().x; }
    int32_t GetHeight() const { return GetSize().y; }
    CPointI GetSize() const;
    CPointI GetHotSpot() const { return m_hotSpot; }
    // The double image gives way to the normal one, not the other way round. Null when there is none.
    const CBasicPixmap* GetPixmap(Resolution resolution) const;

    void MakeFaded(double factor);    // multiplies alpha; images without one stay as they are
    void ScaleColour(double factor);  // multiplies the rest; what gets too light is white

private:
    // Calls change(CMemoryPixmap&) with every image, which is then no longer shared.
    template <class Change>
    void ChangeImages(Change change);
    // Load answers whether there is a resource of the type and copies it into the block.
    template <class Load>
    bool SetImages(const char* type, Load load);

    std::shared_ptr<CMemoryPixmap> m_images[2];
    CPointI m_hotSpot = {};
};

}  // namespace Velmar
