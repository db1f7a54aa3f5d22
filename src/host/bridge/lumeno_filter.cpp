#include "host/bridge/lumeno_filter.h"

#include "foundation/memory/memory.h"
#include "host/bridge/buffer_suite_allocator.h"
#include "host/bridge/view_info.h"
#include "host/bridge/window_names.h"
#include "host/selectors.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

void CLumenoFilter::PrepareSelector(int16_t selector)
{
    if (selector == kFilter_Parameters)
        m_wasAskedForParameters = true;
    else if (selector == kFilter_Prepare)
        PrepareMemory();
    else if (selector == kFilter_Start)
        SetUpMemoryCache();
}

CRectI CLumenoFilter::GetFilterRect() const
{
    if (!GetRecord())
        return {};
    if (UsesBigDocument())
        return ToIntRect(GetBigDocument()->filterRect);
    return ToIntRect(GetRecord()->filterRect);
}

CPointI CLumenoFilter::GetImageSize() const
{
    if (!GetRecord())
        return {};
    if (UsesBigDocument())
        return {GetBigDocument()->imageSize.h, GetBigDocument()->imageSize.v};
    return {GetRecord()->imageSize.h, GetRecord()->imageSize.v};
}

double CLumenoFilter::GetHorizontalResolution() const
{
    return GetRecord() ? FixedToDouble(GetRecord()->hRes) : 0;
}

double CLumenoFilter::GetVerticalResolution() const
{
    return GetRecord() ? FixedToDouble(GetRecord()->vRes) : 0;
}

bool CLumenoFilter::PlayInfoShowsDialog() const
{
    return m_wasAskedForParameters && CLumenoPlugin::PlayInfoShowsDialog();
}

void CLumenoFilter::SetUseBigDocument(bool use)
{
    if (auto* document = GetBigDocument())
        document->inUse = use;
}

int32_t CLumenoFilter::GetBufferSpaceField() const
{
    return GetRecord() ? GetRecord()->bufferSpace : 0;
}

int32_t CLumenoFilter::GetFreeSpace() const
{
    return GetRecord() ? GetRecord()->maxSpace - GetRecord()->bufferSpace : 0;
}

const wchar_t* CLumenoFilter::GetWindowClassName(uint32_t windowKind) const
{
    static const WindowClassNames names(L"QXFilter");
    return names[windowKind];
}

FourCharCode CLumenoFilter::GetWindowKindCode(uint32_t viewKind) const
{
    return KindCodeOf({"FiWi"_4cc, "FiVw"_4cc, "FiCo"_4cc, "FiRp"_4cc, "FiCb"_4cc}, viewKind);
}

// The framework's memory comes out of the host's buffers, too, so the record ends with what is left for the
// filter, and no part of that set aside.
void CLumenoFilter::PrepareMemory()
{
    const uint32_t total = GetRecord()->maxSpace;
    auto [framework, filter] = DivideMemory(total);
    const uint32_t least = std::min<uint32_t>(total / 2, 512 * 1024);
    framework = std::clamp(framework, least, total - least);
    filter = std::clamp(filter, least, total - framework);
    GetRecord()->maxSpace = static_cast<int32_t>(framework + filter);
    GetRecord()->bufferSpace = static_cast<int32_t>(framework);
    SetUpMemoryCache();
    GetRecord()->maxSpace = static_cast<int32_t>(filter);
    GetRecord()->bufferSpace = 0;
}

void CLumenoFilter::SetUpMemoryCache()
{
    if (std::exchange(m_isMemoryCacheReady, true))
        return;
    constexpr uint64_t least = 32u << 20;
    constexpr uint64_t most = 3072ull << 20;
    const uint64_t ofMachine = std::clamp(GetPhysicalMemory() / 2, least, most);
    const uint64_t ofHost = std::clamp<uint64_t>(int64_t{GetRecord()->bufferSpace}, least, most);
    CBufferSuiteAllocator::Install(GetBasicSuite());
    SetUpVirtualHeap(std::min(ofMachine, ofHost));
}

static uint8_t DescribeDialog(int32_t, Descriptor* description, FourCharCode event)
{
    auto* filter = CLumenoFilter::Current();
    return filter &&
           AnswerViewInfo(*filter, CWindow::FromNativeWindow(filter->GetNativeOwner()), description, event);
}

CLumenoPlugin::ViewInfoCallback CLumenoFilter::GetViewInfoCallback() const
{
    const PluginStateSuite::FilterCallback callback = DescribeDialog;
    return {PluginStateSuite::kFilter, 0, reinterpret_cast<void*>(callback)};
}

}  // namespace Velmar
