/*
 * Tries drags in two ways. The first tests talk to a drag's data object directly, as a receiver
 * would, or send mouse messages to the window. The display test moves the real pointer from a
 * second thread while the window's own loop runs, over a target in this program and one in a
 * program started for it. Two of the data tests hold a reference to the data object, so that they
 * can go on asking it after the drag has gone.
 */
#include "windows/drag/drag.h"

#include "foundation/ident/framework_ids.h"
#include "support/program.h"
#include "support/screen.h"
#include "windows/drag/drag_object.h"
#include "windows/drag/text_drag.h"

#include <atomic>
#include <gtest/gtest.h>
#include <shlguid.h>
#include <thread>

using namespace Velmar;

namespace {

// Tells of the press with which a drag starts.
class CDragSource : public CPane {
public:
    using CPane::CPane;

    std::function<void(const CMouseEvent&)> press;

private:
    void PrimaryMouseDown(const CMouseEvent& event) override { press(event); }
};

class Drags : public testing::Test {
protected:
    Drags() { window.Create(); }
    ~Drags() override
    {
        window.Close();
        CService::DestroyAll();
    }

    CProcess process;
    CTestWindow window{PlaceWindow(kWin_Document, kWindowFeatures, {50, 50, 250, 150})};
};

// The button goes down in the source and up at this place.
void DragTo(POINT place)
{
    MovePointer({100, 100});
    MovePointer({100, 100}, MOUSEEVENTF_LEFTDOWN);
    // The product is divided last, so that the eighth step lands exactly on the place: to {400,
    // 100} the pointer goes over 137, 175 and 212 up to 400. The pauses spread the way over about
    // a quarter of a second.
    for (int step = 1; step <= 8; ++step, Sleep(30))
        MovePointer({100 + (place.x - 100) * step / 8, 100 + (place.y - 100) * step / 8});
    MovePointer(place, MOUSEEVENTF_LEFTUP);
}

}  // namespace

TEST_F(Drags, KeepTheDataThatArePutIn)
{
    auto drag = std::make_shared<CTextDrag>(window, CMouseEvent(), L"a wave");
    const Microsoft::WRL::ComPtr<IDataObject> object = &drag->GetDataObject();
    FORMATETC format = kTextFormat;
    format.cfFormat = static_cast<CLIPFORMAT>(RegisterClipboardFormatW(L"Waves"));
    STGMEDIUM stored = {};
    stored.tymed = TYMED_HGLOBAL;
    stored.hGlobal = ToGlobal("waves", 6);
    const HGLOBAL data = stored.hGlobal;
    // With FALSE the caller keeps the memory, so after the refusal the same medium can be offered
    // again. With TRUE it goes over to the object, and the test doesn't free it.
    EXPECT_EQ(object->SetData(&format, &stored, FALSE), E_NOTIMPL) << "they would have to be copied";
    EXPECT_EQ(object->SetData(&format, &stored, TRUE), S_OK);

    // Whoever gets them may release them, or put them back.
    for (const bool putsBack : {false, true, false}) {
        STGMEDIUM medium;
        ASSERT_EQ(object->GetData(&format, &medium), S_OK);
        EXPECT_EQ(medium.hGlobal, data);
        EXPECT_STREQ(static_cast<const char*>(GlobalLock(data)), "waves");
        GlobalUnlock(data);
        // The round after a release shows that a receiver's release doesn't free the data; the
        // round after putting back, that the object still has them then.
        if (putsBack)
            EXPECT_EQ(object->SetData(&format, &medium, TRUE), S_OK);
        else
            ReleaseStgMedium(&medium);
    }

    STGMEDIUM medium;
    FORMATETC other = format;
    other.dwAspect = DVASPECT_ICON;
    EXPECT_EQ(object->GetData(&other, &medium), DV_E_FORMATETC);
    other = format;
    other.tymed = TYMED_ISTREAM;
    EXPECT_EQ(object->GetData(&other, &medium), DV_E_TYMED);

    Microsoft::WRL::ComPtr<IEnumFORMATETC> formats;
    ASSERT_EQ(object->EnumFormatEtc(DATADIR_GET, &formats), S_OK);
    FORMATETC list[3];
    ULONG count = 0;
    // Three are asked for and two exist, the drag's own text and then what was put in, hence
    // S_FALSE.
    EXPECT_EQ(formats->Next(3, list, &count), S_FALSE);
    ASSERT_EQ(count, 2u);
    EXPECT_EQ(list[0].cfFormat, CF_UNICODETEXT);
    EXPECT_EQ(list[1].cfFormat, format.cfFormat);

    // Another program may hold them for longer than the drag lasts.
    drag = nullptr;
    // The text came from the drag and went with it; what was put in stays with the object and is
    // still given out.
    FORMATETC text = kTextFormat;
    EXPECT_EQ(object->GetData(&text, &medium), DV_E_FORMATETC);
    ASSERT_EQ(object->GetData(&format, &medium), S_OK);
    ReleaseStgMedium(&medium);
}

TEST_F(Drags, HearWhoHasTakenThem)
{
    const auto drag = std::make_shared<CTextDrag>(window, CMouseEvent(), L"a wave");
    // The same drag gets both, so the count runs on: the bin raises it to 1, and the other target
    // leaves it there.
    const struct {
        const CLSID& target;
        int recycled;
    } cases[] = {{CLSID_RecycleBin, 1}, {CLSID_MyComputer, 1}};
    FORMATETC format = kTextFormat;
    format.cfFormat = GetDragClipboardFormat(DragFormat::TargetClass);
    for (const auto& c : cases) {
        STGMEDIUM medium = {};
        medium.tymed = TYMED_HGLOBAL;
        medium.hGlobal = ToGlobal(&c.target, sizeof(CLSID));
        EXPECT_EQ(drag->GetDataObject().SetData(&format, &medium, TRUE), S_OK);
        EXPECT_EQ(drag->recycled, c.recycled);
    }
}

TEST_F(Drags, AnswerWhatElseAReceiverAsks)
{
    // Lists its format only when somebody asks, and writes into the asker's memory.
    struct CWriter : CDrag {
        using CDrag::CDrag;
        HRESULT QueryGetData(const FORMATETC& format) override
        {
            return format.cfFormat == CF_UNICODETEXT ? S_OK : CDrag::QueryGetData(format);
        }
        HRESULT GetDataHere(const FORMATETC&, STGMEDIUM& medium) override
        {
            wcscpy(static_cast<wchar_t*>(GlobalLock(medium.hGlobal)), L"wave");
            GlobalUnlock(medium.hGlobal);
            return S_OK;
        }
        HRESULT EnumFormatEtc(IEnumFORMATETC** formats) override
        {
            *formats = new CEnumFormatEtc({kTextFormat});
            (*formats)->AddRef();
            return S_OK;
        }
        HRESULT GetCanonicalFormatEtc(const FORMATETC& format, FORMATETC& same) override
        {
            same = format;
            same.lindex = -1;
            return S_OK;
        }
    };
    auto drag = std::make_shared<CWriter>(window, CMouseEvent());
    const Microsoft::WRL::ComPtr<IDataObject> object = &drag->GetDataObject();
    FORMATETC text = kTextFormat;
    FORMATETC files = kTextFormat;
    files.cfFormat = CF_HDROP;
    EXPECT_EQ(object->QueryGetData(&text), S_OK);
    EXPECT_EQ(object->QueryGetData(&files), DV_E_FORMATETC);

    STGMEDIUM medium = {};
    medium.tymed = TYMED_HGLOBAL;
    // Four dots and the closing null are 10 bytes, just what "wave" needs: GetDataHere writes into
    // this memory and doesn't make it larger.
    medium.hGlobal = ToGlobal(L"....", 10);
    EXPECT_EQ(object->GetDataHere(&text, &medium), S_OK);
    EXPECT_STREQ(static_cast<const wchar_t*>(GlobalLock(medium.hGlobal)), L"wave");
    GlobalUnlock(medium.hGlobal);
    ReleaseStgMedium(&medium);

    Microsoft::WRL::ComPtr<IEnumFORMATETC> formats;
    FORMATETC listed;
    ASSERT_EQ(object->EnumFormatEtc(DATADIR_GET, &formats), S_OK);
    EXPECT_EQ(formats->Next(1, &listed, nullptr), S_OK);
    EXPECT_EQ(listed.cfFormat, CF_UNICODETEXT);
    text.lindex = 3;
    EXPECT_EQ(object->GetCanonicalFormatEtc(&text, &listed), S_OK);
    EXPECT_EQ(listed.lindex, -1);

    drag = nullptr;  // the object may outlive it
    // The overrides have gone with the drag, and the object gives its own answers to the same
    // questions.
    EXPECT_EQ(object->QueryGetData(&text), DV_E_FORMATETC);
    EXPECT_EQ(object->GetDataHere(&text, &medium), E_NOTIMPL);
    EXPECT_EQ(object->GetCanonicalFormatEtc(&text, &listed), DATA_S_SAMEFORMATETC);
}

TEST_F(Drags, ShowWhatTheyLikeAtThePointer)
{
    struct CMark : CDrag {
        using CDrag::CDrag;
        std::string log;

    private:
        void DrawFeedback(CSystemPort&, const CPointD& distance, bool show) override
        {
            log += (show ? "+" : "-") + std::to_string(static_cast<int>(distance.x)) + " ";
        }
    };
    window.Show();
    const auto drag =
        std::make_shared<CMark>(window, CMouseEvent{{{50, 50}}, kMouseButton_Primary, kMessage_MouseDown});
    CTracker::Start(drag);
    window.Send(WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(60, 50));
    window.Send(WM_LBUTTONUP, 0, MAKELPARAM(60, 50));
    // The start shows the mark at 0, the move from 50 to 60 hides it there and shows it at 10, and
    // the release hides it at 10.
    EXPECT_EQ(drag->log, "+0 -0 +10 -10 ");
}

using DragsDisplay = Drags;

TEST_F(DragsDisplay, GoToOtherWindowsAndOtherPrograms)
{
    // The first place lies in the target's {300, 50, 500, 150}, the second in the receiver's {300,
    // 300, 500, 500}, the third in neither, nor in the source's window.
    constexpr POINT kOwnWindow = {400, 100};
    constexpr POINT kOtherProgram = {400, 400};
    constexpr POINT kNowhere = {1000, 800};
    const struct {
        const char* what;
        POINT place;
        void (CDrag::*allow)(bool);
        DropAction action;
        // Expected of the target here and of the other program: whoever takes the text has it as
        // title.
        const wchar_t* titles[2];
    } cases[] = {
        {"copied to another window", kOwnWindow, &CDrag::SetAllowCopy, kDrop_Copy, {L"a wave", L"Receiver"}},
        {"moved to another program", kOtherProgram, &CDrag::SetAllowMove, kDrop_Move, {L"Own", L"a wave"}},
        {"where nobody takes it", kNowhere, &CDrag::SetAllowLink, kDrop_None, {L"Own", L"Receiver"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        window.Create();
        window.SetTitle("Source");
        auto& source = MakePane<CDragSource>(window, ViewPlacement{.frame = {0, 0, 200, 100}});
        CTestWindow target(PlaceWindow(kWin_Document, kWindowFeatures, {300, 50, 500, 150}));
        target.Create();
        MakePane<CTextTarget>(target, ViewPlacement{.frame = {0, 0, 200, 100}});
        target.SetTitle("Own");
        target.Enter();
        const OtherProgram receiver("drop-target");
        const HWND other = receiver.WaitForWindow(L"Receiver");

        std::shared_ptr<CTextDrag> drag;
        // Written by finish and read by the person's thread, hence atomic.
        std::atomic<bool> isOver = false;
        source.press = [&](const CMouseEvent& event) {
            drag = std::make_shared<CTextDrag>(source, event, L"a wave");
            drag->SetThreshold({3, 3});
            (*drag.*c.allow)(true);
            drag->finish = [&] { isOver = true; };
            CTracker::Start(drag);
        };
        // The handle is taken here, before the thread starts; all else is captured by reference,
        // so the join must come before these variables end.
        std::thread person([&, handle = window.GetHWND()] {
            WaitForWindow(L"Source");
            DragTo(c.place);
            // Closing waits for the end of the drag. If that doesn't come within five seconds, the
            // expectation fails without leaving the function, and WM_CLOSE is still posted.
            EXPECT_TRUE(WaitFor([&] { return isOver.load(); }));
            PostMessageW(handle, WM_CLOSE, 0, 0);
        });
        window.Run();
        person.join();
        // Still null if the press never reached the source, and the checks below would follow it.
        ASSERT_TRUE(drag);
        EXPECT_EQ(drag->GetDropAction(), c.action);
        EXPECT_EQ(drag->WasDropped(), c.action != kDrop_None);
        EXPECT_EQ(drag->outsideDrops, c.action == kDrop_None);
        EXPECT_EQ(GetTitle(target.GetHWND()), c.titles[0]);
        EXPECT_EQ(GetTitle(other), c.titles[1]);
    }
}
