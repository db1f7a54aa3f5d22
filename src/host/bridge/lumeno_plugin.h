#pragma once
// The application object of a run: the framework's view of the host. It reads the parameter record of the
// current call, whatever its kind, calls the host's routines and suites, and answers the framework's
// questions about the application. Its three kinds (lumeno_filter.h, lumeno_format.h, lumeno_export.h) take
// the host's selectors.
//
// Fields and routines that a host doesn't offer read as null; the Has operations tell. An operation that can
// fail throws a CLumenoError with the host's code.

#include "foundation/run/process.h"
#include "host/bridge/palettes.h"
#include "host/suites.h"

#include <optional>
#include <string>
#include <vector>

namespace Velmar {

class CBasicPixmap;
class CSystemPort;

class CLumenoPlugin : public CProcess {
public:
    // The one whose call is running, or null.
    static CLumenoPlugin* Current();

    // ---- the record ----

    virtual BufferProcs* GetBufferProcs() const { return nullptr; }
    virtual ResourceProcs* GetResourceProcs() const { return nullptr; }
    virtual HandleProcs* GetHandleProcs() const { return nullptr; }
    virtual SamplingProcs* GetSamplingProcs() const { return nullptr; }
    virtual PropertyProcs* GetPropertyProcs() const { return nullptr; }
    virtual ChannelPortProcs* GetChannelPortProcs() const { return nullptr; }
    virtual AbortProc GetAbortProc() const { return nullptr; }
    virtual ProgressProc GetProgressProc() const { return nullptr; }
    virtual FourCharCode GetHostSignatureField() const { return "????"_4cc; }
    virtual HostProc GetHostProc() const { return nullptr; }
    virtual EventProc GetEventProc() const { return nullptr; }
    virtual DisplayProc GetDisplayProc() const { return nullptr; }
    virtual AdvanceStateProc GetAdvanceStateProc() const { return nullptr; }
    virtual ColorServicesProc GetColorServicesProc() const { return nullptr; }
    virtual char* GetEmbeddedRecordBlock() const { return nullptr; }
    virtual DescriptorParameters* GetDescriptorParameters() const { return nullptr; }
    virtual DocumentInfo* GetDocumentInfo() const { return nullptr; }
    virtual PlatformData* GetPlatformData() const;
    virtual BasicSuite* GetBasicSuite() const;
    virtual PluginRef GetPluginRef() const;

    virtual int32_t GetBufferSpaceField() const { return 0; }  // what is kept for the framework
    virtual int32_t GetFreeSpace() const { return 0; }

    // Whether the record has sizes and rectangles in 32 bits, and whether the host is to use them.
    virtual bool HasBigDocument() const { return false; }
    virtual bool UsesBigDocument() const { return false; }
    virtual void SetUseBigDocument(bool /*use*/) {}

    bool HasAdvanceState() const { return GetAdvanceStateProc() != nullptr; }
    bool HasDisplayProc() const { return GetDisplayProc() != nullptr; }
    bool HasColorServicesProc() const { return GetColorServicesProc() != nullptr; }
    bool HasBufferProcs() const;
    bool HasHandleProcs() const;
    bool HasResourceProcs() const;
    bool HasPropertyProcs() const;
    bool HasChannelPorts();

    // ---- scripting ----

    virtual bool PlayInfoIsSilent() const;
    bool IsSilent() const override { return PlayInfoIsSilent(); }
    virtual bool PlayInfoShowsDialog() const;
    bool HasReadDescriptorProcs() const;
    bool HasWriteDescriptorProcs() const;

    // ---- the host's routines ----

    Handle NewHandle(int32_t size) const;
    void DisposeHandle(Handle handle) const;
    void DisposeRegularHandle(Handle handle) const;
    int32_t GetHandleSize(Handle handle) const;
    void SetHandleSize(Handle handle, int32_t size) const;
    char* LockHandle(Handle handle, bool moveHigh) const;
    void UnlockHandle(Handle handle) const;
    void RecoverHandleSpace(int32_t size) const;

    BufferId AllocateBuffer(int32_t size) const;
    char* LockBuffer(BufferId buffer, bool moveHigh) const;
    void UnlockBuffer(BufferId buffer) const;
    void FreeBuffer(BufferId buffer) const;
    int32_t GetBufferSpace() const;

    int16_t CountResources(FourCharCode type) const;
    Handle GetResource(FourCharCode type, int16_t index) const;
    void DeleteResource(FourCharCode type, int16_t index) const;
    void AddResource(FourCharCode type, Handle data) const;

    // A property that the host doesn't know has no value. The caller disposes of a handle.
    std::optional<intptr_t> GetProperty(FourCharCode signature, FourCharCode key, int32_t index = 0) const;
    Handle GetComplexProperty(FourCharCode signature, FourCharCode key, int32_t index = 0) const;
    void SetProperty(FourCharCode signature, FourCharCode key, int32_t index, intptr_t value) const;
    void SetComplexProperty(FourCharCode signature, FourCharCode key, int32_t index, Handle value) const;

    // ---- the host's suites, acquired when first asked for and kept until the end; null without one ----

    const ZStringDictionarySuite* GetZStringDictionarySuite() { return GetSuite(m_zStringDictionary); }
    const ZStringSuite* GetZStringSuite() { return GetSuite(m_zString); }
    const BufferSuite* GetBufferSuite() { return GetSuite(m_buffer); }
    const ChannelPortsSuite<3>* GetChannelPortsSuite() { return GetSuite(m_channelPorts); }
    const QuorvaneSuite* GetQuorvaneSuite() { return GetSuite(m_quorvane); }
    const PluginStateSuite* GetPluginStateSuite() { return GetSuite(m_pluginState); }
    const FeatureSuite* GetFeatureSuite() { return GetSuite(m_feature); }
    const UsageSuite* GetUsageSuite() { return GetSuite(m_usage); }
    const HelpSuite<1>* GetHelpSuite() { return GetSuite(m_help1); }
    const HelpSuite<2>* GetHelpSuite2() { return GetSuite(m_help2); }
    const MouseTrackingSuite<3>* GetMouseTrackingSuite3() { return GetSuite(m_mouseTracking3); }
    const MouseTrackingSuite<4>* GetMouseTrackingSuite4() { return GetSuite(m_mouseTracking4); }
    const UtilitiesSuite* GetUtilitiesSuite() { return GetSuite(m_utilities); }
    const PaletteSuite* GetPaletteSuite() { return GetSuite(m_palette); }
    const UIHooksSuite<1>* GetUIHooksSuite1() { return GetSuite(m_uiHooks1); }
    const UIHooksSuite<2>* GetUIHooksSuite2() { return GetSuite(m_uiHooks2); }
    const UIHooksSuite<3>* GetUIHooksSuite3() { return GetSuite(m_uiHooks3); }
    const UIHooksSuite<4>* GetUIHooksSuite4() { return GetSuite(m_uiHooks4); }
    const DescriptorControlSuite* GetDescriptorControlSuite() { return GetSuite(m_descriptorControl); }
    const DescriptorReferenceSuite* GetDescriptorReferenceSuite() { return GetSuite(m_descriptorReference); }
    const DescriptorSuite* GetDescriptorSuite() { return GetSuite(m_descriptor); }
    const DescriptorListSuite* GetDescriptorListSuite() { return GetSuite(m_descriptorList); }

    // ---- the host ----

    FourCharCode GetHostSignature();
    int32_t GetHostVersion();  // the major version in the bits above 8
    int32_t GetTileSize() const;
    void* GetHostWindow() noexcept;
    bool GetHostScratchVolumes(std::vector<CString>& folders) const;
    void SetHostWatch(bool on) const;

    // Of the open document; empty when the host doesn't tell.
    CString GetDocumentTitle() const;
    CString GetDocumentBaseName() const;  // without folder and extension

    // The host paints the pixels in the colours of the screen. They are as large as those of the screen, and
    // the corner of the map's bounds lies at the point of the port. Nothing is painted that the host refuses.
    void DisplayPixels(const PixelMap& pixels, CSystemPort& port, const CPointD& corner) const;
    // An image whose planes are the colours of the mode. The next plane can say how opaque each pixel is.
    void DisplayPixels(const CBasicPixmap& image, int32_t imageMode, bool isMasked, CSystemPort& port,
                       const CPointD& corner) const;

    // What a new plug-in object asks the host about the interface, through the table of its first call.
    void QueryHostDpiMode(const PropertyProcs* procs);
    void ReadHostUiProperties(const PropertyProcs* procs);

    // ---- what the framework asks ----

    void GetProcessName(CString& name) const override;
    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;
    FourCharCode GetWindowKindCode(uint32_t viewKind) const override;
    bool LocalizeString(CString& text) override;
    HWND GetNativeOwner() override;
    bool IsHostPlugin() const override { return true; }
    bool GetHostUmuuFlag() override;
    bool ZoomsWithScrollWheel() override;
    int32_t GetUiBrightness() const override { return m_uiBrightness; }
    int32_t GetHlcrSetting() const override { return m_hlcrSetting; }
    bool GetLgtbSetting() const override { return m_lgtbSetting; }
    float GetUiScaleFactor() const override { return m_uiScale; }

protected:
    // The about call: its record stands in for the one of the other selectors.
    void RunAbout(AboutRecord* record);
    virtual void DoAbout() {}

    // Divides what the host can lend between the framework and the plug-in. False refuses to run.
    virtual bool SplitMemoryBudget(uint32_t total, uint32_t& framework, uint32_t& plugin) const;
    struct MemoryShares {
        uint32_t framework = 0;
        uint32_t plugin = 0;
    };
    MemoryShares DivideMemory(uint32_t total) const;  // throws when the plug-in refuses

    // Tells the framework's virtual heap how much it may take and where its files go.
    virtual void SetUpMemoryCache();
    void SetUpVirtualHeap(uint64_t limit);

    // Whether the host's own scale for high-resolution screens counts here, also on screens that aren't high.
    virtual bool UsesHostUiScale() const { return false; }
    virtual bool AlwaysAskHostUiScale() const { return false; }

    // Whether the host's palettes and bars go away while the plug-in's dialog is up.
    virtual bool HidesHostPalettes() const { return false; }

    // Whom the host may ask to describe the dialog while it is open. Without a callback it asks nobody.
    struct ViewInfoCallback {
        PluginStateSuite::Kind kind;
        int32_t index;
        void* callback;
    };
    virtual ViewInfoCallback GetViewInfoCallback() const { return {}; }

    void EnterHook() override;
    void LeaveHook() override;

    // An object that serves several runs asks the host anew for each.
    void ForgetHost();

private:
    template <typename Suite>
    const Suite* GetSuite(AcquiredSuite<Suite>& suite)
    {
        return suite.Acquire(GetBasicSuite());
    }

    // Into the corner of the device. Answers whether the host has done it.
    bool DisplayTile(const PixelMap& pixels, const Rect32& tile, HDC dc) const;

    // Of a property that comes in a handle.
    std::optional<std::string> GetPropertyContent(FourCharCode key, int32_t index = 0) const;

    bool IsSecondEdition();
    FourCharCode FindHostSignature();
    int32_t FindHostVersion();

    AboutRecord* m_aboutRecord = nullptr;
    bool m_isAboutRunning = false;
    HostPalettes m_palettes;

    FourCharCode m_hostSignature = 0;  // 0 until asked, like the version
    int32_t m_hostVersion = 0;
    std::optional<bool> m_umuuFlag;
    bool m_isDpiModeFixed = false;
    int32_t m_uiBrightness = 2;
    int32_t m_hlcrSetting = 0;
    bool m_lgtbSetting = false;
    float m_uiScale = 1;

    // The host gets them back from the last to the first.
    AcquiredSuite<PluginStateSuite> m_pluginState;
    AcquiredSuite<DescriptorListSuite> m_descriptorList;
    AcquiredSuite<DescriptorSuite> m_descriptor;
    AcquiredSuite<DescriptorReferenceSuite> m_descriptorReference;
    AcquiredSuite<DescriptorControlSuite> m_descriptorControl;
    AcquiredSuite<UsageSuite> m_usage;
    AcquiredSuite<BufferSuite> m_buffer;
    AcquiredSuite<HelpSuite<2>> m_help2;
    AcquiredSuite<FeatureSuite> m_feature;
    AcquiredSuite<HelpSuite<1>> m_help1;
    AcquiredSuite<MouseTrackingSuite<4>> m_mouseTracking4;
    AcquiredSuite<MouseTrackingSuite<3>> m_mouseTracking3;
    AcquiredSuite<UIHooksSuite<4>> m_uiHooks4;
    AcquiredSuite<UIHooksSuite<3>> m_uiHooks3;
    AcquiredSuite<UIHooksSuite<2>> m_uiHooks2;
    AcquiredSuite<UIHooksSuite<1>> m_uiHooks1;
    AcquiredSuite<ZStringDictionarySuite> m_zStringDictionary;
    AcquiredSuite<ZStringSuite> m_zString;
    AcquiredSuite<PaletteSuite> m_palette;
    AcquiredSuite<UtilitiesSuite> m_utilities;
    AcquiredSuite<QuorvaneSuite> m_quorvane;
    AcquiredSuite<ChannelPortsSuite<3>> m_channelPorts;
};

}  // namespace Velmar
