#pragma once

#include "host/memory/work_buffer.h"
#include "host/records.h"

#include <vector>

namespace Project {

// Single rows of the image, with what is selected of them, as the host has delivered them. A filter gets them
// again when only its values have changed: to ask for hundreds of rows takes longer than to compute them.
class HostRows {
public:
    void Forget() { m_rows.clear(); }

    // The record asks for the row of that number. The first time they come one after another. Each is
    // computed in the output that the host has delivered last.
    ResultCode Deliver(FilterRecord& record, size_t number);

private:
    struct Row {
        WorkBuffer<char> pixels;
        WorkBuffer<char> selection;
    };

    static ResultCode Fetch(FilterRecord& record, Row& row);

    std::vector<Row> m_rows;
};

}  // namespace Project
