/*
 * Builds and runs a message box whose window is laid out from its content. The constructor picks
 * up to four answers by kind and localises the texts; once the native window exists, the panes are
 * made, measured and placed, and the window is sized around them. A button's identifier is its
 * answer, so a press comes back as a command, and handling that stores the answer, saves what the
 * user entered and stops the run. m_answers and m_labels share their indices, and an unused slot
 * has an empty answer. Labels and the cancel answer are read while the buttons are made, so they
 * have to be set before that.
 */
#include "controls/alert/message_alert.h"

#include "controls/buttons/native_button.h"
#include "controls/text/edit_string.h"
#include "controls/text/static_text.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr double kMargin = 13;
constexpr double kButtonGap = 16;
constexpr double kSmallestButton = 80;
constexpr double kAboveButtons = 8;
constexpr double kAboveExplanation = 6;

// Beside an icon the texts start at 13 + 75 = 88, which is 30 to the right of the icon's edge at
// 58.
constexpr double kIconRoom = 75;
constexpr CRectD kIconRect = {26, 26, 58, 58};
// The least height of the text block. Beside an icon it ends at 13 + 84 = 97 or lower, so what
// follows stays clear of the icon, which ends at 58.
constexpr double kLowestTexts = 26;
constexpr double kLowestTextsBesideIcon = 84;

constexpr double kPromptRoom = 32;
constexpr double kAbovePrompt = 10;

WindowPlacement PlaceAlert(const AlertContent& content)
{
    WindowPlacement placement = {.features = kWin_CanMove | kWin_CanTarget | kWin_ResolutionIndependent};
    if (!content.hasPrompt)
        placement.features |= kWin_CanBullseye;
    return placement;
}

const wchar_t* GetIconName(AlertIcon icon)
{
    switch (icon) {
    case kAlertIcon_Question:
        return IDI_QUESTION;
    case kAlertIcon_Warning:
        return IDI_EXCLAMATION;
    case kAlertIcon_Error:
        return IDI_HAND;
    // kAlertIcon_None would end up here too, so Draw asks for a name only when there is an icon.
    default:
        return IDI_ASTERISK;
    }
}

}  // namespace

// The first and the second are the usual and the cautious answer. They are shown in the order 1, 3, 4, 2.
const CMessageAlert::Buttons& CMessageAlert::GetButtons(AlertKind kind)
{
    static const Button ok = {"$$$/Velmar/SystemAlert/OK=OK", kAlert_Ok};
    static const Button cancel = {"$$$/Velmar/SystemAlert/Cancel=Cancel", kAlert_Cancel};
    static const Button yes = {"$$$/Velmar/SystemAlert/Yes=Yes", kAlert_Yes};
    static const Button no = {"$$$/Velmar/SystemAlert/No=No", kAlert_No};
    static const Button retry = {"$$$/Velmar/SystemAlert/Retry=Retry", kAlert_Retry};
    static const Button abort = {"$$$/Velmar/SystemAlert/Abort=Abort", kAlert_Abort};
    static const Button ignore = {"$$$/Velmar/SystemAlert/Ignore=Ignore", kAlert_Ignore};
    static const Button save = {"$$$/Velmar/SystemAlert/Save=Save", kAlert_Save};
    static const Button dontSave = {"$$$/Velmar/SystemAlert/DontSave=Don^}t Save", kAlert_DontSave};
    static const Button apply = {"$$$/Velmar/SystemAlert/Apply=Apply", kAlert_Apply};
    static const Button dontApply = {"$$$/Velmar/SystemAlert/DontApply=Don^}t Apply", kAlert_DontApply};
    static const Button yesToAll = {"$$$/Velmar/SystemAlert/YesToAll=Yes to All", kAlert_YesToAll};
    // The kind is the index into this table, so the rows have to keep the order of the AlertKind
    // values. Slots that a row leaves out keep an empty answer.
    static const Buttons sets[] = {
        {ok},
        {ok, cancel},
        {yes, no},
        {yes, cancel, no},
        {retry, cancel},
        {retry, abort, ignore},
        {save, cancel, dontSave},
        {apply, dontApply},
        {apply, cancel, dontApply},
        {yes, cancel, yesToAll, no},
    };
    // The cast makes a negative kind a huge index, so that it falls back to the first row, OK
    // alone, as a kind beyond the table does.
    const auto index = static_cast<uint32_t>(kind);
    return sets[index < std::size(sets) ? index : 0];
}

// The base class is built before m_content, so PlaceAlert has to read the argument. Only the copy
// in m_content is localised; the caller's content stays as it was.
CMessageAlert::CMessageAlert(CExecutable* supervisor, const AlertContent& content)
    : CAlert(supervisor, PlaceAlert(content))
    , m_content(content)
{
    for (auto* text : {&m_content.message, &m_content.explanation, &m_content.title, &m_content.prompt,
                       &m_content.checkBoxLabel})
        text->Localize();
    const Buttons& buttons = GetButtons(content.kind);
    for (size_t i = 0; i < buttons.size(); ++i) {
        m_answers[i] = buttons[i].answer;
        m_labels[i] = CString(buttons[i].label).Localize();
    }
}

void CMessageAlert::SetButtonLabel(CObjID answer, const CString& label)
{
    // An empty identifier would match an unused slot, which is why the answer itself is tested
    // too. An answer that this kind of alert doesn't have is ignored.
    const auto found = std::ranges::find(m_answers, answer);
    if (answer && found != m_answers.end())
        m_labels[found - m_answers.begin()] = CString(label).Localize();
}

// What Escape stands for: the second button where none has that answer.
CObjID CMessageAlert::GetCancelAnswer() const
{
    if (!m_cancelAnswer || std::ranges::find(m_answers, m_cancelAnswer) != m_answers.end())
        return m_cancelAnswer;
    // With Yes and No, and kAlert_Cancel still set, No becomes the cancel button. If No is also
    // the default answer, the result is empty and no button cancels, so that Enter and Escape
    // don't share one.
    return m_answers[1] != m_content.defaultAnswer ? m_answers[1] : CObjID();
}

// ---- what stands in the window ---------------------------------------------------------------------------

double CMessageAlert::GetUsualWidth() const
{
    // A least width, which DidCreateNativeWindow exceeds when the row of buttons needs more. Save,
    // Cancel and Don't Save with an icon and a check box give 306 + 75 + 20 + 25 + 35 = 461. Slots
    // count by their answer, even when an empty label hides the button.
    double width = 306;
    if (m_content.icon != kAlertIcon_None || m_content.hasCheckBox)
        width += 75;
    if (m_answers[2])
        width += 20;
    if (m_answers[3])
        width += 60;
    if (m_content.hasCheckBox)
        width += (m_answers[1] ? 25 : 5) + (m_answers[2] ? 35 : 0) + (m_answers[3] ? 5 : 0);
    return width;
}

std::vector<CPane*> CMessageAlert::MakeButtons()
{
    std::vector<CPane*> buttons;
    // From left to right, with the cautious answer at the right end: Save, Don't Save, Cancel. A
    // slot without an answer or a label makes no pane.
    for (const size_t index : {0, 2, 3, 1}) {
        if (!HasButton(index))
            continue;
        const CObjID answer = m_answers[index];
        buttons.push_back(
            &MakePane<CPushButton>(*this, ViewPlacement{.id = answer}, GetFont(), m_labels[index],
                                   PushButtonRole{.isDefault = answer == m_content.defaultAnswer,
                                                  .isCancel = answer == GetCancelAnswer()}));
    }
    return buttons;
}

// At the top, as high as it has to be.
CPane& CMessageAlert::MakeText(const CString& text, const CFont& font, double left, double width)
{
    // The pane gets its final width first, because the height of wrapped text depends on it. The
    // height of 1 only serves until the preferred one is known.
    auto& pane =
        MakePane<CStaticText>(*this, ViewPlacement{.frame = {left, kMargin, left + width, kMargin + 1}}, text,
                              font, StaticTextStyle{.options = kStatic_Wrap});
    pane.SetSize(width, pane.GetPreferredSize().y);
    return pane;
}

void CMessageAlert::DidCreateNativeWindow()
{
    CAlert::DidCreateNativeWindow();
    const auto buttons = MakeButtons();
    // Starts one gap below zero, since each button adds a gap and n buttons have n - 1 between
    // them: two of 80 give -16 + 96 + 96 = 176.
    double rowWidth = -kButtonGap;
    double rowHeight = 0;
    for (const auto* button : buttons) {
        const CPointD size = button->GetPreferredSize();
        rowWidth += std::max(size.x, kSmallestButton) + kButtonGap;
        rowHeight = std::max(rowHeight, size.y);
    }
    CPane* checkBox = nullptr;
    double checkBoxWidth = 0;
    if (m_content.hasCheckBox && m_content.checkBoxLabel.IsNotEmpty()) {
        checkBox = &MakePane<CCheckButton>(*this, ViewPlacement{.id = kAlert_DNSA}, GetFont(),
                                           m_content.checkBoxLabel, m_content.isChecked ? kOn : kOff);
        checkBoxWidth = checkBox->GetPreferredSize().x;
        rowWidth += checkBoxWidth + kButtonGap;
    }

    const bool hasIcon = m_content.icon != kAlertIcon_None;
    // The right edge of the texts and the buttons. In the plain case it is 306 - 13 = 293, which
    // leaves 280 for the text; an icon adds 75 to both the width and the left edge, so the text
    // keeps its 280.
    const double right = std::max(GetUsualWidth() - kMargin, kMargin + rowWidth);
    const double left = kMargin + (hasIcon ? kIconRoom : 0);
    CPane& message = MakeText(m_content.message, GetFont(), left, right - left);
    double textHeight = message.GetFrame().bottom - kMargin;
    CPane* explanation = nullptr;
    if (m_content.explanation.IsNotEmpty()) {
        explanation =
            &MakeText(m_content.explanation, CDrawTools::Get().GetFont(kFont_UISmall), left, right - left);
        textHeight += kAboveExplanation + RectHeight(explanation->GetFrame());
    }
    double bottom = kMargin + std::max(textHeight, hasIcon ? kLowestTextsBesideIcon : kLowestTexts);
    // The explanation was made at the top only to be measured. It now stands on the bottom of the
    // text block, so a short message beside an icon leaves the spare height between the two.
    if (explanation)
        explanation->SetFrame({left, bottom - RectHeight(explanation->GetFrame()), right, bottom});
    if (m_content.hasPrompt) {
        auto& field = MakePane<CEditString>(
            *this, ViewPlacement{.options = kView_TabStop, .id = kAlert_Prompt}, GetFont());
        field.SetText(m_content.prompt);
        const double top = bottom + kAbovePrompt;
        field.SetFrame({left, top, right, top + field.GetPreferredSize().y});
        // A fixed room, whatever the field's height: 10 above it and 22 for the field itself.
        bottom += kPromptRoom;
    }

    const double rowTop = bottom + kAboveButtons;
    const double rowBottom = rowTop + rowHeight;
    // The check box starts at the window's margin even when the texts are moved in for an icon,
    // and stands on the lower edge of the button row.
    if (checkBox)
        checkBox->SetFrame({kMargin, rowBottom - CCheckButton::kBoxSize, kMargin + checkBoxWidth, rowBottom});
    // The row is filled from the right, so the buttons are visited backwards. With the edge at
    // 293, two of 80 take 213 to 293 and then 117 to 197.
    double buttonRight = right;
    for (auto button = buttons.rbegin(); button != buttons.rend(); ++button) {
        const double width = std::max((*button)->GetPreferredSize().x, kSmallestButton);
        (*button)->SetFrame({buttonRight - width, rowTop, buttonRight, rowBottom});
        buttonRight -= width + kButtonGap;
    }

    if (m_content.title.IsNotEmpty())
        SetTitle(m_content.title);
    SetWindowState(CWindowState(0, CPointD{right + kMargin, rowBottom + kMargin}, CPointD{-50, -33}));
    ApplyWindowState();
}

CView* CMessageAlert::GetDefaultTabStop()
{
    auto* first = FindViewById(m_content.hasPrompt ? kAlert_Prompt : m_content.defaultAnswer);
    // Nothing is found when the default answer isn't in this set or its button is hidden; the base
    // class then chooses.
    return first ? first : CAlert::GetDefaultTabStop();
}

void CMessageAlert::Draw(const CViewRegion& request)
{
    CAlert::Draw(request);
    // Icons loaded with a null instance are shared by the system and must not be destroyed here.
    if (m_content.icon != kAlertIcon_None)
        request.port.DrawIcon(LoadIconW(nullptr, GetIconName(m_content.icon)), kIconRect);
}

// ---- the answer ------------------------------------------------------------------------------------------

bool CMessageAlert::HandleCommand(CCommandMessage& message)
{
    const CObjID answer = message.GetWhat();
    // The empty identifier is tested by itself because it would match an unused slot. Commands
    // that aren't answers go on to the base class.
    if (!answer || std::ranges::find(m_answers, answer) == m_answers.end())
        return CAlert::HandleCommand(message);
    // This happens for the cancel answer too, so m_content.prompt holds the typed text even then,
    // and callers have to look at the answer first.
    m_answer = answer;
    // The views are gone when the run is over.
    if (const auto* field = FindView<CEditString>(kAlert_Prompt))
        m_content.prompt = field->GetText();
    if (const auto* checkBox = FindView<CCheckButton>(kAlert_DNSA))
        m_content.isChecked = checkBox->IsOn();
    Stop(true);
    return true;
}

bool CMessageAlert::HandleMenuMessage(CMenuMessage& message)
{
    if (!m_content.hasPrompt || message.GetWhat() != kMenu_Edit)
        return CAlert::HandleMenuMessage(message);
    message.SetItemState(true);
    return true;
}

}  // namespace Velmar
