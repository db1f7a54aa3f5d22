/*
 * Fills a set of pictures, one for each state, and picks the one that suits a control. Each icon
 * points to two shared sets, the one it shows and the one for white ground; they are the same
 * object unless a dark normal picture was found. Loading makes new sets, so earlier copies keep
 * theirs, while SetPictures writes into the existing sets and so reaches the copies. Either way
 * CompletePictures fills the gaps.
 */
#include "imaging/picture/state_icon.h"

#include "foundation/run/process.h"

namespace Velmar {

namespace {

constexpr double kInactiveOpacity = 0.4;

bool IsInterfaceDark()
{
    const CProcess* process = CProcess::Current();
    return !process || process->GetUiBrightness() >= 2;
}

bool HasNormalImage(const CPicture& picture)
{
    return picture.GetPixmap(CPicture::kNormal) != nullptr;
}

// The order matters, since later states build on earlier ones. With a normal picture alone,
// pressed and rollover equal it, inactive is a faded copy, and both disabled states take that copy
// without being faded again.
void CompletePictures(CStateIcon::Pictures& pictures)
{
    const auto complete = [&](CStateIcon::State state, CStateIcon::State other) {
        // Only the image of normal resolution counts, so a picture with nothing but a double image
        // is replaced too.
        const bool isMissing = !HasNormalImage(pictures[state]);
        if (isMissing)
            pictures[state] = pictures[other];
        return isMissing;
    };
    complete(CStateIcon::kPressed, CStateIcon::kNormal);
    complete(CStateIcon::kRollover, CStateIcon::kNormal);
    // An inactive picture that was supplied isn't faded. Fading a derived one leaves the normal
    // picture as it is, because MakeFaded first separates the shared pixels.
    if (complete(CStateIcon::kInactive, CStateIcon::kNormal))
        pictures[CStateIcon::kInactive].MakeFaded(kInactiveOpacity);
    complete(CStateIcon::kDisabled, CStateIcon::kInactive);
    complete(CStateIcon::kDisabledInactive, CStateIcon::kDisabled);
}

}  // namespace

template <class Load>
void CStateIcon::SetFromResources(bool hasRollover, Load load)
{
    Pictures pictures;
    load(pictures[kNormal], "PICn");
    load(pictures[kPressed], "PICp");
    if (hasRollover)
        load(pictures[kRollover], "PICr");
    load(pictures[kInactive], "PICi");
    load(pictures[kDisabled], "PICd");
    load(pictures[kDisabledInactive], "PICx");
    SetOwnPictures(pictures);

    CPicture onDark;
    if (IsInterfaceDark())
        load(onDark, "PIND");
    if (!HasNormalImage(onDark))
        return;
    // The local set still has its gaps, as SetOwnPictures completed only its own copy. So the
    // states that are missing are now derived from the dark picture, and those supplied stay.
    pictures[kNormal] = onDark;
    CompletePictures(pictures);
    // A new set for this pointer alone; m_onWhite keeps the one made before.
    m_pictures = std::make_shared<Pictures>(pictures);
}

void CStateIcon::SetFromName(const char* name)
{
    SetFromResources(false, [&](CPicture& picture, const char* type) { picture.SetFromName(type, name); });
}

void CStateIcon::SetFromId(uint16_t id)
{
    SetFromResources(true, [&](CPicture& picture, const char* type) { picture.SetFromId(type, id); });
}

bool CStateIcon::SetFromFile(const CFile& file, CPicture::Resolution resolution)
{
    CPicture picture;
    const bool isRead = picture.LoadFromFile(file, resolution);
    // Fills the normal state only, and the others are derived from it. After a failed read the
    // picture is empty, and so is the icon.
    SetOwnPictures({picture});
    return isRead;
}

bool CStateIcon::SetFromPath(const CString& path, CPicture::Resolution resolution)
{
    CPicture picture;
    const bool isRead = picture.LoadFromPath(path, resolution);
    SetOwnPictures({picture});
    return isRead;
}

void CStateIcon::SetOwnPictures(const Pictures& pictures)
{
    // New sets rather than new contents, so that copies made earlier don't change.
    m_pictures = m_onWhite = std::make_shared<Pictures>();
    SetPictures(pictures);
}

void CStateIcon::SetPictures(const Pictures& pictures)
{
    *m_pictures = pictures;
    CompletePictures(*m_pictures);
    *m_onWhite = *m_pictures;
}

CStateIcon CStateIcon::OnWhite() const
{
    // Shares the white set instead of copying it, so a later SetPictures on the original shows
    // here as well.
    CStateIcon icon = *this;
    icon.m_pictures = m_onWhite;
    return icon;
}

const CPicture& CStateIcon::GetPicture(State state) const
{
    return (*m_pictures)[state];
}

// The first condition that applies wins: a pressed control in an inactive window gets the inactive
// picture, and a disabled one never looks pressed.
const CPicture& CStateIcon::GetPictureFor(bool enabled, bool active, bool pressed, bool highlighted) const
{
    if (!enabled)
        return GetPicture(active ? kDisabled : kDisabledInactive);
    if (!active)
        return GetPicture(kInactive);
    if (pressed)
        return GetPicture(kPressed);
    return GetPicture(highlighted ? kRollover : kNormal);
}

}  // namespace Velmar
