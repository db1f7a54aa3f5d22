/*
 * Measures how long a filter's preview takes to follow a changed value. For each filter,
 * BenchPreview puts a PaintWatch before the host's display callback and runs the filter with a
 * DialogUser that works the dialog. It changes values to and fro, waits for the painting after
 * each, zooms with Ctrl+1, measures again and leaves with Escape. The medians are printed once the
 * run is over.
 */
#include "standin/program/preview_bench.h"

#include "foundation/base/platform.h"

#include "standin/host/dialog_user.h"
#include "standin/host/filter.h"
#include "standin/program/report.h"
#include "standin/program/setup.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <iomanip>
#include <iostream>
#include <optional>

namespace StandIn {

namespace {

using Clock = std::chrono::steady_clock;

// An even number, so that as many changes go back as forth.
constexpr int kChanges = 10;
constexpr DWORD kPatience = 10'000;  // milliseconds until a change counts as one without a preview

// Stands in for the host's callback and notes when it has painted.
class PaintWatch {
public:
    // The callback is a plain function pointer, so the lambda can't capture anything and finds its
    // watch through s_watch. That allows one watch at a time. The record has to hold the host's
    // callback still: attached twice to the same record, the lambda would call itself.
    void Attach(FilterRecord& record)
    {
        s_watch = this;
        m_display = record.displayProc;
        record.displayProc = [](const PixelMap* pixels, const Rect32* area, int32_t row, int32_t column,
                                void* context) {
            const ResultCode result = s_watch->m_display(pixels, area, row, column, context);
            // Noted after the host's callback has returned, so the time includes its painting.
            s_watch->m_last = Clock::now();
            return result;
        };
    }

    bool HasPainted() const { return m_last.load() != Clock::time_point(); }

    // The milliseconds from the change to the end of the painting that follows; nothing when none does.
    template <typename Change>
    std::optional<double> Measure(HWND dialog, DWORD patience, const Change& change) const
    {
        const auto start = Clock::now();
        change();
        // The start was taken before the change, so a painting that is done before change()
        // returns counts too. This loop sleeps without handling messages; the painting has to come
        // from another thread, which is why m_last is atomic.
        for (const DWORD end = GetTickCount() + patience; m_last.load() < start; Sleep(1)) {
            if (GetTickCount() > end)
                return {};
        }
        // The first painting needn't be the last one. m_last is read again after this wait, so
        // that the time runs to the latest painting.
        WaitUntilPainted(dialog);
        return std::chrono::duration<double, std::milli>(m_last.load() - start).count();
    }

private:
    static inline PaintWatch* s_watch = nullptr;
    decltype(FilterRecord::displayProc) m_display = nullptr;
    std::atomic<Clock::time_point> m_last = Clock::time_point();
};

// The key goes into the system's input as from a keyboard: the window with the focus gets it,
// whichever that is.
void PressKey(BYTE key)
{
    keybd_event(key, 0, 0, 0);
    keybd_event(key, 0, KEYEVENTF_KEYUP, 0);
}

HWND FindControl(HWND dialog, const wchar_t* className)
{
    HWND control = nullptr;
    // Each search goes on behind the control found last, so hidden ones are passed over. At the
    // end of the children the answer is null.
    do
        control = FindWindowExW(dialog, control, className, nullptr);
    while (control && !IsWindowVisible(control));
    return control;
}

// To and fro: numbers and popups take the arrow keys, of radio buttons the chosen one's neighbour is clicked.
void ChangeValue(HWND dialog, bool isBack)
{
    HWND field = FindControl(dialog, L"Edit");
    if (!field)
        field = FindControl(dialog, L"ComboBox");
    if (field)
        return void(SendMessageW(field, WM_KEYDOWN, isBack ? VK_UP : VK_DOWN, 0));
    HWND before = nullptr;
    HWND button = FindControl(dialog, L"Button");
    // Finds the chosen button and remembers the one before it. After a step forth, that is the one
    // where the step began, so the step back restores the choice.
    while (button && SendMessageW(button, BM_GETCHECK, 0, 0) != BST_CHECKED) {
        before = button;
        button = FindWindowExW(dialog, button, L"Button", nullptr);
    }
    SendMessageW(isBack ? before : FindWindowExW(dialog, button, L"Button", nullptr), BM_CLICK, 0, 0);
}

struct PreviewTimes {
    std::vector<double> fitted;
    std::vector<double> actual;
};

std::vector<double> MeasureChanges(const PaintWatch& watch, HWND dialog)
{
    std::vector<double> times;
    for (int i = 0; i < kChanges; ++i) {
        // Even rounds go forth and odd ones back, so the value doesn't drift to the end of its
        // range. One change without a painting discards the times so far, and the column shows
        // "-".
        const auto time = watch.Measure(dialog, kPatience, [=] { ChangeValue(dialog, i % 2); });
        if (!time)
            return {};
        times.push_back(*time);
    }
    return times;
}

PreviewTimes MeasureDialog(const PaintWatch& watch, HWND dialog)
{
    constexpr DWORD kZoomPatience = 1000;  // some previews don't zoom
    PreviewTimes times;
    times.fitted = MeasureChanges(watch, dialog);
    const auto showActualPixels = [] {
        keybd_event(VK_CONTROL, 0, 0, 0);
        PressKey('1');
        keybd_event(VK_CONTROL, 0, KEYEVENTF_KEYUP, 0);
    };
    // The second series needs a first one that worked and a painting after the zoom. Otherwise its
    // times stay empty.
    if (!times.fitted.empty() && watch.Measure(dialog, kZoomPatience, showActualPixels))
        times.actual = MeasureChanges(watch, dialog);
    return times;
}

void PrintMedian(const std::vector<double>& times)
{
    // The width holds for the next output alone, the dash or the median. std::fixed and
    // std::setprecision don't use it up.
    std::cout << std::setw(12);
    if (times.empty())
        std::cout << "-";
    else
        std::cout << std::fixed << std::setprecision(0) << Median(times);
}

// Dialogs without a preview are left out.
bool BenchPreview(Document document, const PlugIn& plugIn, RunOptions options)
{
    PaintWatch watch;
    PreviewTimes times;
    options.changeFilterRecord = [&](FilterRecord& record) { watch.Attach(record); };
    DialogUser user([&](HWND dialog) {
        if (watch.HasPainted())
            times = MeasureDialog(watch, dialog);
        PressKey(VK_ESCAPE);
    });
    const FilterOutcome outcome = Filter(plugIn).Run(document, options);
    if (!watch.HasPainted()) {
        // Without a painting, a filter still counts as run if it opened a dialog or its result is
        // 0. Only one that failed before any dialog is printed and answers false.
        const bool hasRun = user.DialogCount() > 0 || !outcome.result;
        if (!hasRun)
            PrintResult(plugIn.name, outcome.result);
        return hasRun;
    }
    std::cout << std::left << std::setw(20) << plugIn.name << std::right;
    PrintMedian(times.fitted);
    PrintMedian(times.actual);
    std::cout << std::endl;
    return true;
}

}  // namespace

// The values mustn't be empty. Of an even number it takes the upper of the two in the middle: 4,
// 1, 3, 2 gives 3.
double Median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}

bool BenchPreviews(const Document& document, const std::vector<const PlugIn*>& plugIns, RunOptions options)
{
    std::cout << document.picture.width << " x " << document.picture.height
              << " pixels; milliseconds from a changed value to the painted preview\n"
              << "plug-in                   fitted    at 100 %" << std::endl;
    bool succeeded = true;
    for (const PlugIn* plugIn : plugIns) {
        // Unlike &&, this calls BenchPreview even after a failure, so one bad filter doesn't keep
        // the others from being measured.
        if (KindOf(*plugIn) == "Filter")
            succeeded &= BenchPreview(document, *plugIn, options);
    }
    return succeeded;
}

}  // namespace StandIn
