#pragma once
// Whole dialogs, for suites whose name ends in "Display": the host runs a plug-in, its dialog comes up, and
// somebody uses it with mouse and keys.
//
//     const auto outcome = RunWithDialog(filter, document, [](HWND dialog) {
//         EnterText(FindControl(dialog, L"Edit"), L"120");
//         Click(FindControl(dialog, L"Button", L"OK"));
//     });

#include "standin/host/dialog_user.h"
#include "standin/host/filter.h"
#include "tests/support/screen.h"

// The child of that class, and of that text if one is given; else the first, the second (1) ... of those that
// show. Null, and a failed test, when there is none.
HWND FindControl(HWND dialog, const wchar_t* className, const wchar_t* text = nullptr, int index = 0);

// Clicks into the field, and types this in place of what is there.
void EnterText(HWND field, const std::wstring& text);

// Whether a dialog comes up where somebody has left it.
enum class LastDialogs { Forgotten, Remembered };

// The test fails when no dialog comes up, or when it's left open.
StandIn::FilterOutcome RunWithDialog(StandIn::Filter& filter, StandIn::Document& document,
                                     std::function<void(HWND dialog)> act, StandIn::RunOptions options = {},
                                     LastDialogs lastDialogs = LastDialogs::Forgotten);

// Whether the dialog comes to show this picture somewhere, pixel by pixel, within two seconds.
bool WaitUntilShown(HWND dialog, const StandIn::Picture& picture);
