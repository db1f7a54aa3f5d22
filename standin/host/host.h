#pragma once
// The host behind the callbacks. These carry no context of their own, so each thread has one host at a time,
// and one plug-in runs on it.

#include "standin/host/animation_suite.h"
#include "standin/host/calls.h"
#include "standin/host/channel_ports.h"
#include "standin/host/descriptor_suite.h"
#include "standin/host/descriptors.h"
#include "standin/host/display.h"
#include "standin/host/document.h"
#include "standin/host/interface_suites.h"
#include "standin/host/memory.h"
#include "standin/host/properties.h"
#include "standin/host/sampling.h"
#include "standin/host/suites.h"
#include "standin/host/text_suites.h"

namespace StandIn {

struct RunOptions;
struct Outcome;

struct Host {
    Calls calls;
    Memory memory;
    Descriptors descriptors;
    ChannelPorts ports;
    Suites suites;
    Texts texts;
    InterfaceState userInterface;
    std::string plugInName;
    Document noDocument{Picture()};
    Document* document = &noDocument;  // that the plug-in works on
    int32_t cancelledQuestion = 0;     // the number of the abort question that is answered with yes
    Counts openBefore;                 // what earlier runs have left
    Animation animation;               // that the plug-in has set last
};

Host& TheHost();

// Takes the place of the thread's host while it lives: for runs on a second thread, or within another run.
class HostScope {
public:
    HostScope();
    ~HostScope();
    HostScope(const HostScope&) = delete;
    HostScope& operator=(const HostScope&) = delete;

private:
    Host m_host;
    Host* m_outer;
};

// Everything that the plug-in is given is in place: OLE on this thread, a window for its dialogs.
void StartRun(const RunOptions& options, Document& document);
// What was called and what was left open.
void EndRun(Outcome& outcome);

// What every parameter record offers.
PlatformData* ThePlatformData();
PluginRef ThePluginRef();
AboutRecord MakeAboutRecord();
// The run's script for the plug-in to read. What it has recorded in its place is taken at the end.
DescriptorParameters MakeDescriptorParameters(const RunOptions& options);
void TakeRecordedScript(const DescriptorParameters& parameters, Outcome& outcome);
uint8_t AskForAbort();
void ReportProgress(int32_t done, int32_t total);
void CallHost(int16_t selector, intptr_t* data);
void HandleEvent(void* event);
ResultCode ConvertColors(void* request);

template <typename Record>
void OfferServices(Record& record, DescriptorParameters& descriptorParameters)
{
    record.abortProc = AskForAbort;
    record.progressProc = ReportProgress;
    record.hostSignature = kHostSignature;
    record.hostProc = CallHost;
    record.platformData = ThePlatformData();
    record.bufferProcs = TheBufferProcs();
    record.resourceProcs = TheResourceProcs();
    record.eventProc = HandleEvent;
    record.displayProc = DisplayPixels;
    record.handleProcs = TheHandleProcs();
    record.colorServices = ConvertColors;
    record.samplingProcs = TheSamplingProcs();
    record.propertyProcs = ThePropertyProcs();
    record.descriptorParameters = &descriptorParameters;
    record.basicSuite = TheBasicSuite();
    record.pluginRef = ThePluginRef();
}

}  // namespace StandIn
