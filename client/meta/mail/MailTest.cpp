/*
 * Tests mail from the server's letters to what the player sees, with the mail, reward and queue
 * parts bound in one scene. The fixture sends letters on the server side, opens them by their
 * caption in the list and reads the results from shown texts, the unread count and the analytics
 * lines. Letters sent before Start belong to the first inbox update and may open by themselves;
 * those sent afterwards have to be opened from the list. The fixed waits give messages and windows
 * time to arrive.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/LocationConverter.h"
#include "client/data/mail/PersistentInboxModel.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/academy/AcademyMissionsRepository.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/mail/Installer.h"
#include "client/meta/mail/MailViews.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "core/scene/InjectionBindExtensions.h"
#include "server/game/Letters.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::mail {
namespace {

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Fills the profile service that the scene asks for; no test here looks at profiles.
struct NoProfiles final : IProfileShowDataService {
    void ShowProfile(int) override {}
    void ShowProfile(const Ref<PublicAccount>&) override {}
    void ShowOurProfile() override {}
};

class MailTest : public MetaTest {
 protected:
    MailTest() {
        // The connector and the matching state are bound as the fixture's own objects, so a test
        // can change them while the scene is running.
        Scene.Bind<view::IGoToBattleConnector>().FromInstance(m_connector);
        Scene.Bind<view::MatchingStateModel>().FromInstance(m_matching);
        Scene.Bind<view::MatchingActionsBlocker>();
        Scene.Bind<LocationConverter>();
        Scene.BindInterfacesAndSelfTo<academy::AcademyMissionsRepository>();
        Scene.Bind<IProfileShowDataService, NoProfiles>();
        // An empty academy screen gives the letter's button and the dispatcher somewhere to go.
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::Academy>>().NonLazy();
        BindInstantiateTemplateAsSingle<frame::UIMainDefaultTopBar>(Scene, ViewTemplate("Main/TopBar"),
                                                                    UI::Root());
        rewards::UseRewards(Scene);
        rewards::UseUniversalWindows(Scene);
        queue::UseReactiveRewards(Scene);
        rewards::UseRewardWindows(Scene);
        UseMail(Scene);
    }

    void OpenList() {
        Get<ScreenDispatcher>().GoTo({LocationType::InboxList});
        Wait(0.5);
    }
    /// Opens the letter with that caption, in the list.
    void Read(std::string_view caption) {
        // Raises the press event directly on rows with this caption. If no row matches, nothing is
        // pressed and the test fails at its next expectation, so captions should be distinct.
        for (LetterItemView* row : UI::Root().Object().GetComponentsInChildren<LetterItemView>()) {
            if (row->Caption->GetText() == caption)
                row->Object().GetComponent<UIButton>()->OnSinglePressEvent.Raise();
        }
        Wait(1);
    }
    static Ref<Letter> MakeLetter(const char* caption) {
        const auto letter = New<Letter>();
        letter->Caption = caption;
        letter->Description = "...";
        // This is in the year 2096, far enough ahead that the letter does not expire during a
        // test.
        letter->ExpirationTime = DateTime::FromUnixMilliseconds(4'000'000'000'000);
        return letter;
    }
    void Send(const Ref<Letter>& letter) {
        AtServer([&] { server::SendLetter(Player.Server, Player.AccountId, letter); });
        Wait(0.5);
    }
    auto Reports(std::string_view state) {
        return std::ranges::count_if(Events->Lines, [&](const std::string& line) {
            // The trailing space keeps events whose names merely begin with "Inbox" out of the
            // count.
            return line.starts_with("Inbox ") && line.contains(state);
        });
    }
    int Unread() { return Get<PersistentInboxModel>().UnreadLetters.Value(); }

    const std::shared_ptr<queue::TestQueue::BattleConnector> m_connector =
        std::make_shared<queue::TestQueue::BattleConnector>();
    const std::shared_ptr<view::MatchingStateModel> m_matching = std::make_shared<view::MatchingStateModel>();
};

TEST_F(MailTest, ANewPlayerFindsLettersWithARewardAndWithButtons) {
    Start();
    Wait(0.5);
    // A new account starts with four letters, and a "Delivered" report is expected for each.
    EXPECT_EQ(Unread(), 4);
    EXPECT_EQ(Reports("Delivered"), 4);
    EXPECT_FALSE(Find("Take"));  // none opens by itself
    OpenList();
    LookAt("mail");
    // Read before the reward is taken, so the check below measures the gain of 100 and not a fixed
    // balance.
    const int crowns = Get<PersistentCurrencyRepository>().SoftCurrency().Value();

    Read("Supplies for your first battles");
    LookAt("letter-reward");
    Tap("Take");
    Wait(0.5);
    EXPECT_EQ(Get<PersistentCurrencyRepository>().SoftCurrency().Value(), crowns + 100);
    EXPECT_FALSE(Find("Take")->GetComponent<UIButton>()->Interactive());
    Wait(3);
    PressBack();
    Wait(0.5);
    // One of the four letters has been read and its reward taken.
    EXPECT_EQ(Unread(), 3);

    Read("Learn from the masters");
    LookAt("letter-buttons");
    // Drops the earlier reports, so the match below can come only from the click.
    Events->Lines.clear();
    Tap("ButtonIcon");
    Wait(0.5);
    EXPECT_THAT(Events->Lines, Contains(HasSubstr("InboxButtonId=Academy InboxButtonType=Location")));
}

TEST_F(MailTest, TheListHasTheDateOfTheServersAndTheLetterThatOfThePlayersClock) {
    // In this notation the sign is reversed: -13 means 13 hours ahead of UTC, so noon on the 17th
    // is 1 o'clock on the 18th.
    setenv("TZ", "EAST-13", 1);  // it is 1 o'clock at night there, on the next day
    // Restores the time zone when the test ends, also if it ends early, so that other tests in the
    // process are not affected.
    const Subscription end([] {
        unsetenv("TZ");
        tzset();
    });
    tzset();
    Start();
    OpenList();
    EXPECT_THAT(ShownTexts(), Contains("Today"));
    PressBack();
    Wait(0.5);
    // Twelve hours after noon the server's date has changed, so "Today" gives way to the written
    // date.
    MoveOn(12h);
    OpenList();
    EXPECT_THAT(ShownTexts(), AllOf(Contains("17.06.2026"), Not(Contains("Today"))));
    Read("Learn from the masters");
    // The same letter, shown by the player's clock, is dated a day later than in the list.
    EXPECT_THAT(ShownTexts(), Contains("18.06.2026"));
}

TEST_F(MailTest, WhatIsNotSilentOpensByItselfAfterTheLogon) {
    // Both are sent before Start, so they are already there at the first inbox update.
    AtServer([this] { server::SendLetter(Player.Server, Player.AccountId, MakeLetter("News")); });
    AtServer([this] { server::SendLetter(Player.Server, Player.AccountId, MakeLetter("More news")); });
    Start();
    Wait(1);
    // The older letter comes first, and closing it brings up the next one.
    for (const char* caption : {"News", "More news"}) {
        EXPECT_THAT(ShownTexts(), Contains(caption));
        PressBack();
        Wait(0.5);
    }
    EXPECT_THAT(ShownTexts(), Not(Contains("News")));
    // The two letters that opened are read; the four that a new account starts with did not open
    // and still count.
    EXPECT_EQ(Unread(), 4);
    EXPECT_EQ(Reports("Opened"), 2);

    // The first update has passed, so this letter is counted but does not open.
    Send(MakeLetter("Later news"));
    EXPECT_EQ(Unread(), 5);
    EXPECT_THAT(ShownTexts(), Not(Contains("Later news")));
}

TEST_F(MailTest, TheListFollowsWhatHappensToTheLetters) {
    Start();
    OpenList();
    const auto isFree = [](const char* button) {
        return Find(button)->GetComponent<UIButton>()->Interactive();
    };
    Tap("ReadAll");
    Wait(0.5);
    EXPECT_FALSE(isFree("ReadAll"));
    EXPECT_EQ(Unread(), 1);  // its reward waits
    Send(MakeLetter("News"));
    EXPECT_THAT(ShownTexts(), Contains("News"));
    EXPECT_TRUE(isFree("ReadAll"));

    // A cancellation source in the matching state makes the blocker refuse the action. The count
    // stays at 2: the letter whose reward waits and the new one.
    m_matching->MatchingCancelCts = std::make_shared<CancellationTokenSource>();
    Tap("TakeAll");
    Wait(0.5);
    EXPECT_EQ(Unread(), 2);
    m_matching->MatchingCancelCts = nullptr;
    // With the block lifted, the reward is taken and its letter no longer counts, which leaves the
    // unread news.
    Tap("TakeAll");
    Wait(0.5);
    EXPECT_FALSE(isFree("TakeAll"));
    EXPECT_TRUE(isFree("ReadAll")) << "the news are unread";
    EXPECT_EQ(Unread(), 1);
}

TEST_F(MailTest, ALetterOpensAtItsBeginningAndHasRoomForItsButtons) {
    Start();
    const auto letter = MakeLetter("News");
    // Forty extra lines make the text longer than its window; the assertion on the scroll range
    // below confirms it.
    for (int i = 0; i < 40; ++i) letter->Description = letter->Description.Str() + "\nMuch has happened.";
    // Three buttons no longer fit at their widest, so they have to share the width of the letter.
    for (const char* label : {"To the academy", "Read the guide", "Tell me more"}) {
        const auto button = letter->ButtonsInfo.Add(New<LetterButtonInfo>());
        button->Url = "Url;https://zarn.invalid/news";
        button->LabelName = label;
    }
    Send(letter);
    OpenList();
    Read("News");
    const InboxLetterWindowView& view = Get<ViewLoader<InboxLetterWindowView>>().GetOrLoadWindow();
    ASSERT_GT(view.Scroll->Range().y, 100);
    // Leaves the letter scrolled to its end, so that the second reading shows whether opening
    // resets the position.
    view.Scroll->SetScrolled(view.Scroll->Range());
    Wait(0.1);
    PressBack();
    Wait(0.5);
    Read("News");
    EXPECT_EQ(view.Scroll->Scrolled().y, 0);
    EXPECT_LE(view.Buttons->Size().x, RectOf(*view.Scroll).Size().x);
    GuiTest::LookAt("letter-long");  // in the test's own words
}

TEST_F(MailTest, ALetterThatNeverCameToTheTopIsNotShownForTheNextOne) {
    Start();
    Send(MakeLetter("News"));
    Send(MakeLetter("More news"));
    OpenList();
    // The dialog lies on top, so the letter read next is asked for but does not come to the front
    // before the player goes elsewhere.
    Get<IDialogWindowUIService>().ShowConfirmation("Remove Aldric from your friends?", nullptr);
    Wait(0.6);
    Read("News");
    Get<ScreenDispatcher>().GoTo({LocationType::Academy});
    Wait(0.6);
    OpenList();
    Read("More news");
    // The window must have fetched anew for the second id and not kept the letter prepared behind
    // the dialog.
    EXPECT_EQ(Get<ViewLoader<InboxLetterWindowView>>().GetOrLoadWindow().Caption->GetText(), "More news");
}

TEST_F(MailTest, AButtonThatLeadsNowhereIsLeftOut) {
    Start();
    const auto letter = MakeLetter("News");
    // The first place cannot be resolved and the second can, so one button has to remain.
    for (const char* place : {"Nowhere", "Url;https://zarn.invalid/news"}) {
        letter->ButtonsInfo.Add(New<LetterButtonInfo>());
        letter->ButtonsInfo[letter->ButtonsInfo.Count() - 1]->Url = place;
    }
    Send(letter);
    OpenList();
    Read("News");
    // The last event is the report of the opening; its list names just the button that was kept.
    EXPECT_THAT(Events->Lines.back(), HasSubstr("InboxButtonId=[https://zarn.invalid/news]"));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Error while getting button settings")));
}

/// A button whose place is misspelt is left out.
TEST_F(MailTest, TheButtonsOfTheServersLettersLeadSomewhere) {
    Start();
    for (const server::PlannedLetter& plan : Player.Server.Rules.Letters()) {
        // Letters without buttons have nothing to check here.
        if (plan.Letter->ButtonsInfo.IsEmpty()) continue;
        SCOPED_TRACE(plan.Name);
        // Works on a copy, because the caption and the expiry are changed and the server's rules
        // must stay as they are.
        const Ref<Letter> letter = DeepCopy(plan.Letter);
        // Read finds letters by caption, so the plan's own name is used as one.
        letter->Caption = plan.Name;
        letter->ExpirationTime = DateTime::FromUnixMilliseconds(4'000'000'000'000);
        Send(letter);
        OpenList();
        Read(plan.Name);
        EXPECT_TRUE(Find("ButtonIcon"));
        // A button that does not resolve is logged as an error, so an empty log means that none
        // was left out.
        EXPECT_THAT(TakeErrors(), IsEmpty());
        PressBack();
        Wait(0.5);
    }
}

}  // namespace
}  // namespace zarn::mail
