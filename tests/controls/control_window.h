#pragma once
// A window to put controls into, which writes down what they report.

#include "controls/value_message.h"
#include "foundation/error/exception.h"
#include "foundation/run/process.h"
#include "tests/foundation/text/print_string.h"
#include "windows/window/window.h"

#include <gtest/gtest.h>

#include <ostream>
#include <string>
#include <vector>

namespace Velmar {

// What a control has reported. Commands have the kind 0.
struct Report {
    uint32_t id = 0;
    uint32_t kind = 0;
    double value = 0;
    double previous = 0;
    double start = 0;

    friend bool operator==(const Report&, const Report&) = default;
    friend std::ostream& operator<<(std::ostream& stream, const Report& report)
    {
        return stream << "{" << report.id << ", kind " << report.kind << ": " << report.value << ", "
                      << report.previous << ", " << report.start << "}";
    }
};
using Reports = std::vector<Report>;

class CControlWindow : public CWindow {
public:
    explicit CControlWindow(CExecutable* supervisor = nullptr)
        : CWindow(supervisor, {.type = kWin_Dialog,
                               .features = kWin_CanTabStop | kWin_CanClose,
                               .state = CWindowState(kWinState_Normal, CRectD{100, 100, 500, 400}),
                               .id = 1000})
    {
        Create();
    }

    const Reports& GetReports() const { return m_reports; }
    // What has come since the last call.
    Reports Take() { return std::exchange(m_reports, {}); }

    bool HandleCommand(CCommandMessage& message) override
    {
        if (!m_takesCommands)
            return false;
        m_reports.push_back({message.GetWhat(), 0});
        return true;
    }

    bool HandleValueMessage(CValueMessage& message) override
    {
        if (std::exchange(m_failsNext, false))
            throw CError("It fails.");
        Report report = {message.GetWhat(), message.GetKind()};
        if (const auto* number = dynamic_cast<const CValMsg<CNumber>*>(&message))
            report = {report.id, report.kind, number->value.value, number->previous.value,
                      number->start.value};
        else if (const auto* button = dynamic_cast<const CValMsg<EButtonValue>*>(&message))
            report = {report.id, report.kind, double(button->value), double(button->previous),
                      double(button->start)};
        else if (const auto* choice = dynamic_cast<const CValMsg<uint32_t>*>(&message))
            report = {report.id, report.kind, double(choice->value), double(choice->previous),
                      double(choice->start)};
        else if (const auto* part = dynamic_cast<const CValMsg<CObjID>*>(&message))
            report = {report.id, report.kind, double(part->value), double(part->previous),
                      double(part->start)};
        m_reports.push_back(report);
        return true;
    }

    void IgnoreCommands() { m_takesCommands = false; }
    // The next value message makes it throw.
    void FailNext() { m_failsNext = true; }

private:
    Reports m_reports;
    bool m_takesCommands = true;
    bool m_failsNext = false;
};

// The window is shown and counts as the active one, whatever else is on the screen.
class Controls : public testing::Test {
protected:
    Controls()
    {
        window.Show();
        window.Activate();
    }

    static ViewPlacement At(const CRectD& frame, CObjID id, uint32_t options = 0)
    {
        return {.frame = frame, .options = options, .id = id};
    }

    CProcess process;
    CControlWindow window;
    const CFont font;
};

}  // namespace Velmar
