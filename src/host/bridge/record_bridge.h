#pragma once

#include "host/bridge/lumeno_error.h"
#include "host/bridge/lumeno_plugin.h"

namespace Velmar {

// What the three bridges have in common: they keep the record, the data word and the selector of the current
// call, and answer for the record's fields. The host's records name alike what they share.
template <typename Record>
class CRecordBridge : public CLumenoPlugin {
public:
    using RecordType = Record;

    // Selector 0, with its own record, and all others. No exception comes out. While a call is answered, the
    // host may want another from a dialog's message loop; this object can't take it then.
    ResultCode About(AboutRecord* record, intptr_t* data)
    {
        SetCall(0, nullptr, data);
        return AnswerHost([&] { RunAbout(record); });
    }
    ResultCode Call(int16_t selector, Record* record, intptr_t* data)
    {
        SetCall(selector, record, data);
        m_isAnswering = true;
        const ResultCode result = AnswerHost([&] {
            PrepareSelector(selector);
            CallSelector(selector);
        });
        m_isAnswering = false;
        return result;
    }
    bool IsAnswering() const { return m_isAnswering; }

    Record* GetRecord() const { return m_record; }
    int16_t GetSelector() const { return m_selector; }  // -1 before the first call

    BufferProcs* GetBufferProcs() const override { return m_record ? m_record->bufferProcs : nullptr; }
    ResourceProcs* GetResourceProcs() const override { return m_record ? m_record->resourceProcs : nullptr; }
    HandleProcs* GetHandleProcs() const override { return m_record ? m_record->handleProcs : nullptr; }
    SamplingProcs* GetSamplingProcs() const override { return m_record ? m_record->samplingProcs : nullptr; }
    PropertyProcs* GetPropertyProcs() const override { return m_record ? m_record->propertyProcs : nullptr; }
    ChannelPortProcs* GetChannelPortProcs() const override
    {
        return m_record ? m_record->channelPortProcs : nullptr;
    }
    AbortProc GetAbortProc() const override { return m_record ? m_record->abortProc : nullptr; }
    ProgressProc GetProgressProc() const override { return m_record ? m_record->progressProc : nullptr; }
    FourCharCode GetHostSignatureField() const override { return m_record ? m_record->hostSignature : 0; }
    HostProc GetHostProc() const override { return m_record ? m_record->hostProc : nullptr; }
    EventProc GetEventProc() const override { return m_record ? m_record->eventProc : nullptr; }
    DisplayProc GetDisplayProc() const override { return m_record ? m_record->displayProc : nullptr; }
    AdvanceStateProc GetAdvanceStateProc() const override
    {
        return m_record ? m_record->advanceState : nullptr;
    }
    ColorServicesProc GetColorServicesProc() const override
    {
        return m_record ? m_record->colorServices : nullptr;
    }
    char* GetEmbeddedRecordBlock() const override { return m_record ? m_record->embeddedBlock : nullptr; }
    DescriptorParameters* GetDescriptorParameters() const override
    {
        return m_record ? m_record->descriptorParameters : nullptr;
    }
    DocumentInfo* GetDocumentInfo() const override { return m_record ? m_record->documentInfo : nullptr; }
    PlatformData* GetPlatformData() const override { return m_record ? m_record->platformData : nullptr; }
    BasicSuite* GetBasicSuite() const override { return m_record ? m_record->basicSuite : nullptr; }
    PluginRef GetPluginRef() const override { return m_record ? m_record->pluginRef : nullptr; }

protected:
    // What the framework does before the plug-in has its turn.
    virtual void PrepareSelector(int16_t selector) = 0;
    // Hands the selector to the plug-in. A failure that the host is to hear of throws.
    virtual void CallSelector(int16_t selector) = 0;

    intptr_t* GetDataWord() const { return m_data; }
    void SetCall(int16_t selector, Record* record, intptr_t* data)
    {
        m_selector = selector;
        m_record = record;
        m_data = data;
    }

private:
    Record* m_record = nullptr;
    intptr_t* m_data = nullptr;
    int16_t m_selector = -1;
    bool m_isAnswering = false;
};

// The records of exports and formats hold their 32-bit sizes themselves, behind a switch, and what the host
// can lend in one number. The framework's share of that is kept here.
template <typename Record>
class CDocumentBridge : public CRecordBridge<Record> {
public:
    using CRecordBridge<Record>::GetRecord;

    bool HasBigDocument() const override { return GetRecord() && GetRecord()->hostSupports32BitCoordinates; }
    bool UsesBigDocument() const override
    {
        return HasBigDocument() && GetRecord()->pluginUses32BitCoordinates;
    }
    void SetUseBigDocument(bool use) override
    {
        if (HasBigDocument())
            GetRecord()->pluginUses32BitCoordinates = use;
    }
    int32_t GetBufferSpaceField() const override { return m_frameworkShare; }
    int32_t GetFreeSpace() const override
    {
        return GetRecord() ? GetRecord()->maxData - m_frameworkShare : 0;
    }

protected:
    // At prepare.
    virtual void PrepareMemory()
    {
        m_frameworkShare = 0;
        const auto shares = this->DivideMemory(GetRecord()->maxData);
        GetRecord()->maxData = static_cast<int32_t>(shares.framework + shares.plugin);
        m_frameworkShare = static_cast<int32_t>(shares.framework);
        this->SetUpMemoryCache();
    }

private:
    int32_t m_frameworkShare = 0;
};

}  // namespace Velmar
