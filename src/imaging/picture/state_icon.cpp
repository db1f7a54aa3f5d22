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

}  // namespace

template <class Load>
CStateIcon::Pictures CStateIcon::MakePictures(bool hasRollover, Load load)
{
    Pictures pictures;
    if (!IsInterfaceDark() || !load(pictures[kNormal], "PIND"))
        load(pictures[kNormal], "PICn");

    if (!load(pictures[kPressed], "PICp"))
        pictures[kPressed] = pictures[kNormal];
    if (!hasRollover || !load(pictures[kRollover], "PICr"))
        pictures[kRollover] = pictures[kNormal];
    if (!load(pictures[kInactive], "PICi")) {
        pictures[kInactive] = pictures[kNormal];
        pictures[kInactive].MakeFaded(kInactiveOpacity);
    }
    if (!load(pictures[kDisabled], "PICd"))
        pictures[kDisabled] = pictures[kInactive];
    if (!load(pictures[kDisabledInactive], "PICx"))
        pictures[kDisabledInactive] = pictures[kDisabled];
    return pictures;
}

void CStateIcon::SetFromName(const char* name)
{
    const auto load = [&](CPicture& picture, const char* type) { return picture.SetFromName(type, name); };
    m_pictures = std::make_shared<Pictures>(MakePictures(false, load));
}

void CStateIcon::SetFromId(uint16_t id)
{
    const auto load = [&](CPicture& picture, const char* type) { return picture.SetFromId(type, id); };
    m_pictures = std::make_shared<Pictures>(MakePictures(true, load));
}

const CPicture& CStateIcon::GetPicture(State state) const
{
    static const CPicture empty;
    return m_pictures ? (*m_pictures)[state] : empty;
}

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
