/*
 * Sorts a caught exception by its type and shows it, beeps or stays quiet. ReportCurrentException
 * hands it to the reporter, where Report checks silence first, then whether an alert may open, and
 * only then asks for the texts.
 */
#include "foundation/error/reporter.h"

#include "foundation/error/exception.h"
#include "foundation/error/system_alert.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/process.h"

#include <exception>
#include <utility>

namespace Velmar {

void CReporter::Report(const CException& exception)
{
    const auto* process = CProcess::Current();
    if (exception.IsSilent() || (process && process->IsSilent()))
        return;
    if (!exception.IsReportable() || m_isAlertOpen) {
        Beep();
        return;
    }
    CString message, explanation;
    exception.GetMessage(message);
    exception.GetExplanation(explanation);
    // An explanation alone moves up to be the message.
    if (message.IsEmpty())
        std::swap(message, explanation);
    if (message.IsEmpty())
        message = CString("$$$/Velmar/Reporter/Default=The operation could not be completed.");
    m_isAlertOpen = true;
    // Nothing thrown inside gets past this call, so the flag is cleared in any case.
    ReportExceptions([&] {
        CSystemAlert::Run(kAlertKind_Ok, kAlertIcon_Error, kAlertModality_Task, message, explanation,
                          CString("$$$/Velmar/Reporter/Title=Error"), kAlert_Ok, nullptr);
    });
    m_isAlertOpen = false;
}

void CReporter::ReportUnknown()
{
    Report(CException());
}

void ReportCurrentException() noexcept
{
    try {
        auto* reporter = CReporter::Instance();
        try {
            // Throws the caught exception again to learn its type; outside a catch block this
            // would end the program.
            throw;
        } catch (const CException& exception) {
            reporter->Report(exception);
        } catch (const std::exception&) {
            reporter->Report(CError());
        } catch (...) {
            reporter->ReportUnknown();
        }
    } catch (...) {
        Beep();
    }
}

}  // namespace Velmar
