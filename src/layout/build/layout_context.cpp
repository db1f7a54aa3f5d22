/*
 * Looks up named values of a layout text in the scope that is connected at the moment, and turns
 * them into numbers, texts, identifiers and images. Every getter goes through FindProperty, which
 * gives null for an unknown name and also when there is no scope. Then the caller's fallback is
 * the result, or an empty image.
 */
#include "layout/build/layout_context.h"

#include "foundation/ident/identifiers.h"
#include "imaging/picture/picture.h"
#include "imaging/picture/state_icon.h"
#include "layout/ulm/scope.h"

namespace Velmar {

namespace {

constexpr char kPictureType[] = "PNGf";

}  // namespace

const UlmValue* CLayoutProperties::FindProperty(const char* name) const
{
    return m_scope ? m_scope->FindVariable(name) : nullptr;
}

// True also for a property whose number is kUndefined: being there is what counts, not having a
// value.
bool CLayoutProperties::HasProperty(const char* name) const
{
    return FindProperty(name);
}

int32_t CLayoutProperties::GetInteger(const char* name, int32_t fallback) const
{
    const auto* property = FindProperty(name);
    return property ? property->integer : fallback;
}

bool CLayoutProperties::GetFlag(const char* name, bool fallback) const
{
    return GetInteger(name, fallback) != 0;
}

// The text goes before the number, so '0.25' gives 0.25. A property with neither gives 0 and not
// the fallback, which is only for a missing one.
double CLayoutProperties::GetDouble(const char* name, double fallback) const
{
    const auto* property = FindProperty(name);
    if (!property)
        return fallback;
    if (!property->text.empty())
        return CString::FromUtf8(property->text).ToDoubleRaw();
    return property->integer == kUndefined ? 0 : property->integer;
}

// An empty text of a property that is there comes back as an empty string; the fallback isn't used
// for it.
CString CLayoutProperties::GetString(const char* name, const CString& fallback) const
{
    const auto* property = FindProperty(name);
    return property ? CString::FromUtf8(property->text) : fallback;
}

// The function passed in turns a text into an identifier, while a number becomes one directly. A
// property with neither gives an empty CObjID, so a layout can override the fallback with nothing.
template <class Identify>
CObjID CLayoutProperties::GetIdentifier(const char* name, CObjID fallback, Identify identify) const
{
    const auto* property = FindProperty(name);
    if (!property)
        return fallback;
    if (!property->text.empty())
        return identify(property->text.c_str());
    return property->integer == kUndefined ? CObjID() : CObjID(static_cast<uint32_t>(property->integer));
}

CObjID CLayoutProperties::GetItemId(const char* name, CObjID fallback) const
{
    return GetIdentifier(name, fallback, RegisterItemId);
}

CObjID CLayoutProperties::GetCommandId(const char* name, CObjID fallback) const
{
    return GetIdentifier(name, fallback, RegisterCommandId);
}

CObjID CLayoutProperties::GetMenuId(const char* name, CObjID fallback) const
{
    return GetIdentifier(name, fallback, RegisterMenuId);
}

// A text is taken as a resource name before the number is looked at. The number is cut to 16 bits,
// so 65537 would ask for 1. With neither, the image stays as it was constructed.
template <class Image, class FromName, class FromId>
Image CLayoutProperties::GetImage(const char* name, FromName fromName, FromId fromId) const
{
    Image image;
    const auto* property = FindProperty(name);
    if (property && !property->text.empty())
        fromName(image, property->text.c_str());
    else if (property && property->integer != kUndefined)
        fromId(image, static_cast<uint16_t>(property->integer));
    return image;
}

CStateIcon CLayoutProperties::GetIcon(const char* name) const
{
    return GetImage<CStateIcon>(
        name, [](CStateIcon& icon, const char* resource) { icon.SetFromName(resource); },
        [](CStateIcon& icon, uint16_t number) { icon.SetFromId(number); });
}

CPicture CLayoutProperties::GetPicture(const char* name) const
{
    return GetImage<CPicture>(
        name, [](CPicture& picture, const char* resource) { picture.SetFromName(kPictureType, resource); },
        [](CPicture& picture, uint16_t number) { picture.SetFromId(kPictureType, number); });
}

// Without a scope the value is dropped silently.
void CLayoutProperties::SetInteger(const char* name, int32_t value)
{
    if (m_scope)
        m_scope->SetIntegerValue(name, value);
}

}  // namespace Velmar
