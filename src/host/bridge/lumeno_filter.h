#pragma once
// The bridge between the host's filter calls and the module: it keeps the record of the current call for all
// who ask, and turns every failure inside a call into a result code.

#include "host/records.h"

namespace Velmar {

class CLumenoFilter {
public:
    CLumenoFilter();
    CLumenoFilter(const CLumenoFilter&) = delete;
    CLumenoFilter& operator=(const CLumenoFilter&) = delete;
    virtual ~CLumenoFilter();

    static CLumenoFilter* Current() { return s_current; } // null outside a run
    void MakeCurrent() { s_current = this; }

    FilterRecord* GetRecord() const { return m_record; }
    int16_t GetSelector() const { return m_selector; }

    ResultCode About(AboutRecord* record, intptr_t* data);
    ResultCode Parameters(FilterRecord* record, intptr_t* data);
    ResultCode Prepare(FilterRecord* record, intptr_t* data);
    ResultCode Start(FilterRecord* record, intptr_t* data);
    ResultCode Continue(FilterRecord* record, intptr_t* data);
    ResultCode Finish(FilterRecord* record, intptr_t* data);

protected:
    intptr_t* GetDataWord() const { return m_data; }

    virtual bool DoParameters() { return true; }
    virtual bool DoPrepare() { return true; }
    virtual bool DoStart() { return false; }
    virtual bool DoContinue() { return true; }
    virtual void DoFinish() {}

private:
    template <typename Body>
    ResultCode Handle(int16_t selector, FilterRecord* record, intptr_t* data, Body body);

    static CLumenoFilter* s_current;

    FilterRecord* m_record = nullptr;
    intptr_t* m_data = nullptr;
    int16_t m_selector = -1;
};

} // namespace Velmar
