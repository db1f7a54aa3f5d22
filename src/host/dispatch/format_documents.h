#pragma once
// Which document does the host mean? It may have several under way in one format, also on several threads.
// Each has a plug-in object of its own, from start to finish.

#include "host/frame/format.h"

namespace Project {

// What the host hands over with a selector.
struct FormatCall {
    PluginIndex index;
    int16_t selector;
    FormatRecord* record;
    intptr_t* data;
};

struct FormatDocument;

// The document of a call, as long as the call is answered. It takes no other one meanwhile.
class CalledDocument {
public:
    // Null when there is none to go on with. Throws when it can't begin, is being called, or was given up.
    CalledDocument(const FormatCall& call, bool begins);
    ~CalledDocument() { End(); }
    CalledDocument(const CalledDocument&) = delete;
    CalledDocument& operator=(const CalledDocument&) = delete;

    explicit operator bool() const { return m_document; }
    PFormat* operator->() const;

    // With the data word and the options as they are now: the plug-in may have made them, or another document
    // changed the word.
    void WaitForNextCall(const FormatCall& call);
    // Answers the plug-in's failure to end.
    ResultCode End();

private:
    explicit CalledDocument(FormatDocument* document)
        : m_document(document)
    {
    }

    FormatDocument* m_document;
};

// An object that the host keeps alive goes from one document to the next until it is released.
void KeepFormatAlive(const FormatCall& call);
ResultCode ReleaseFormat(PluginIndex index);

// The host may have given up a run that still has its file open. Ends the one that is most likely of the same
// document as the running call, and answers whether there was any. If the host goes on with it after all, it
// fails.
bool EndGivenUpRun();

}  // namespace Project
