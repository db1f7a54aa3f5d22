#include "windows/popup/popup.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

// The control that opens popups.
class COwnerPane : public CPane {
public:
    explicit COwnerPane(CView& parent)
        : CPane(parent, ViewPlacement{.frame = {0, 0, 50, 20}})
    {
    }

    bool HandleCommand(CCommandMessage& message) override
    {
        if (message.GetWhat() != kMessage_PopupClosed)
            return CPane::HandleCommand(message);
        ++closed;
        return true;
    }

    int closed = 0;
};

class CStubbornPopup : public CPopup {
public:
    using CPopup::CPopup;
    bool keepsOpen = true;

private:
    bool KeepsOpenOnClick(const CPointD&) override { return keepsOpen; }
};

// Its view closes it at once.
class CBriefPopup : public CPopup {
public:
    using CPopup::CPopup;

private:
    struct CClosingPane : CPane {
        using CPane::CPane;
        void Shown() override { GetWindow()->Leave(); }
    };
    void DidCreateNativeWindow() override { MakePane<CClosingPane>(*this, ViewPlacement{}); }
};

// All of them close when another program comes to the front.
class PopupDisplay : public testing::Test {
protected:
    PopupDisplay()
    {
        window.Create();
        window.Show();
        for (auto* popup : {&first, &second, &third})
            popup->Place({400, 300}, 0, 0);
    }

    MSG Press(CWindow& pressed, int x, int y, UINT message = WM_LBUTTONDOWN)
    {
        return {pressed.GetHWND(), message, 0, 0, 0, {x, y}};
    }

    CProcess process;
    CTestWindow window{PlaceWindow(kWin_Document, kWin_NoFeatures, {100, 100, 300, 200})};
    COwnerPane& owner = MakePane<COwnerPane>(window);
    CStubbornPopup first{owner, kWin_NoFeatures};
    CStubbornPopup second{owner, kWin_NoFeatures};
    CStubbornPopup third{owner, kWin_NoFeatures};
};

}  // namespace

TEST_F(PopupDisplay, NewerOnesCloseFirst)
{
    ASSERT_EQ(CPopup::GetLast(), &third);
    EXPECT_TRUE(CPopup::CloseFrom(third));
    EXPECT_EQ(CPopup::GetLast(), &second);
    EXPECT_EQ(third.GetHWND(), nullptr);
    EXPECT_EQ(owner.closed, 1);
    EXPECT_TRUE(CPopup::CloseNewerThan(&first));
    EXPECT_FALSE(CPopup::CloseNewerThan(&first));
    EXPECT_EQ(CPopup::GetLast(), &first);
    EXPECT_TRUE(CPopup::CloseAll());
    EXPECT_FALSE(CPopup::CloseAll());
    EXPECT_EQ(owner.closed, 3);
}

TEST_F(PopupDisplay, MayCloseWhileItOpens)
{
    CBriefPopup brief{owner, kWin_NoFeatures};
    brief.Place({400, 300}, 0, 0);
    EXPECT_FALSE(brief.IsEntered());
    EXPECT_EQ(CPopup::GetLast(), &third);
    EXPECT_TRUE(CPopup::CloseAll());
}

TEST_F(PopupDisplay, ClicksElsewhereCloseThem)
{
    EXPECT_TRUE(CPopup::OfferMessage(Press(third, 410, 310)));
    EXPECT_TRUE(CPopup::OfferMessage(Press(window, 250, 180, WM_LBUTTONUP)));
    EXPECT_EQ(CPopup::GetLast(), &third);
    EXPECT_TRUE(CPopup::OfferMessage(Press(second, 410, 310)));
    EXPECT_EQ(CPopup::GetLast(), &second);

    second.keepsOpen = false;
    EXPECT_FALSE(CPopup::OfferMessage(Press(window, 250, 180))) << "it swallows the click";
    EXPECT_EQ(CPopup::GetLast(), &first);
    EXPECT_TRUE(CPopup::OfferMessage(Press(window, 250, 180, WM_NCRBUTTONDOWN)));
    EXPECT_FALSE(CPopup::AnyOpen());
}

TEST_F(PopupDisplay, MayHideForAWhile)
{
    EXPECT_TRUE(CPopup::HideAll());
    EXPECT_FALSE(CPopup::HideAll());
    EXPECT_FALSE(first.IsVisible() || second.IsVisible() || third.IsVisible());
    EXPECT_EQ(CPopup::CountOpen(), 3u);
    EXPECT_TRUE(CPopup::ShowAll());
    EXPECT_FALSE(CPopup::ShowAll());
    EXPECT_TRUE(first.IsVisible() && second.IsVisible() && third.IsVisible());

    second.Hide();
    EXPECT_TRUE(CPopup::CloseHidden());
    EXPECT_FALSE(CPopup::CloseHidden());
    EXPECT_FALSE(second.IsEntered());
    EXPECT_EQ(CPopup::CountOpen(), 2u);
}

TEST_F(PopupDisplay, StandsAtItsAnchor)
{
    CPopup::CloseAll();
    first.Place({400, 300}, 1, 0);
    EXPECT_EQ(first.GetContentScreenRect(), (CRectD{300, 300, 400, 400}));
    EXPECT_TRUE(first.IsVisible());
}
