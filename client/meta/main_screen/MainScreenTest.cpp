/*
 * Plays the main screen through a running client: tests tap objects by name, let frames pass and
 * then look at the scene and the models. The fixtures build on each other, from the plain screen,
 * to one for the search and the countdown, to one whose scene also has the sections of further
 * features. Packs and battle times are fed straight into the client, so a test can choose them
 * without the server's part. Faction, packs and the matching state decide together which tiles are
 * open, locked or covered.
 */
#include <atomic>

#include "client/app/config/FeatureToggles.h"
#include "client/app/shell/ClientMainContext.h"
#include "client/app/shell/SceneUtils.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/MainInstaller.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/testing/TestMainScene.h"
#include "client/net/transport/Network.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/time/TimeSource.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/SceneServices.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/matching/MatchingMessages.h"

namespace zarn::main_screen {
namespace {

using namespace std::chrono_literals;
using Ids = LocalizationStringIds;
using Pack = FeaturePackEffectEnum;

class MainScreenTest : public TestMainScene {
 protected:
    using TestMainScene::TestMainScene;

    FactionEnum Faction() { return Get<PersistentSelectedFactionRepository>().SelectedFaction().Value(); }

    // Hands the message to the session's own dispatcher, as if it had just come in over the
    // network. The server neither sends it nor learns of it.
    static void Receive(const Ref<Message>& news) {
        ClientMainContext::Session.Network->Dispatcher().Dispatch(*news);
    }
    /// Without an end they last for ever.
    static void Grant(std::initializer_list<Pack> packs, std::optional<DateTime> end = {}) {
        const auto news = New<SetAccountFeatures>();
        for (const Pack effect : packs) {
            FeaturePackData& pack = *news->EnabledFeatures.Add(effect, New<FeaturePackData>());
            pack.ExpireType = end ? FeaturePackExpireEnum::ByDays : FeaturePackExpireEnum::Infinite;
            // The date is in whole seconds and the fraction is dropped: 1700000000900 ms becomes
            // 1700000000. A pack may therefore end up to a second earlier than asked.
            if (end) pack.ExpireDate = static_cast<int>(end->ToUnixMilliseconds() / 1000);
        }
        Receive(news);
    }

    // Finds the words anywhere within a label, so a hint is recognized even if its label holds
    // more text.
    static bool Says(std::string_view words) {
        return std::ranges::any_of(UI::Canvas().Object().GetComponentsInChildren<TextLabel>(),
                                   [words](TextLabel* label) { return label->ParsedText().contains(words); });
    }
    /// Null where the tile does not show it.
    static SceneObject* PartOfTile(std::string_view tile, std::string_view part) {
        // The tile itself must be on the screen, as the result of Find is used unchecked. A part
        // that exists but is inactive is passed over, which is how the tests tell an open tile
        // from a locked one.
        return FindNearest(Find(tile)->GetTransform(),
                           [part](SceneObject& object) { return object.Name == part && object.IsActive(); });
    }
    void PressBack() {
        Client->Input.KeyDown(Key::Escape);
        Client->Input.KeyUp(Key::Escape);
        Settle();
    }
    // Ten frames of 0.1 s, one second in all, to let fades and pending work finish.
    void Settle() { Client->Loop.RunFrames(10, Seconds(0.1)); }
    void LookAtAllSizes(std::string_view name) { LookAtScreen(*Client, name); }
};

// Follows the switch from the picture on the tile to the request for a battle. Checking the
// selected faction alone would not show that the server is asked for the right army.
TEST_F(MainScreenTest, TheSwitchSendsTheOtherArmyIntoBattle) {
    // Shared and atomic, because the hook may run on another thread and may outlive the test body.
    const auto asked = std::make_shared<std::atomic<FactionEnum>>();
    Interfere({.OnMessage = [asked](server::Connection&, Message& message) {
        if (const auto* join = dynamic_cast<JoinToPvpRequest*>(&message)) *asked = join->FactionId;
        return false;
    }});
    StartAtMainScreen();
    OpenDarkArmy();
    // Finds the tile again at each call, so the second reading gives the sprite shown after the
    // switch.
    const auto art = [] { return PartOfTile("Pvp", "Art")->GetComponent<Image>()->Sprite; };
    const auto light = art();
    Tap("Switch");
    EXPECT_EQ(Faction(), FactionEnum::DARK);
    Settle();
    EXPECT_NE(art(), light);
    EXPECT_EQ(Find("Pvp")->GetComponent<CanvasGroup>()->Alpha, 1);
    LookAtAllSizes("main-dark");

    FightAndGiveUp();
    EXPECT_EQ(*asked, FactionEnum::DARK);
    Expect("quests, which the first battle brings", [] { return PartOfTile("SideIcons", "Button"); });
    LookAtAllSizes("main-quests");
}

TEST_F(MainScreenTest, TheSwitchIsRememberedAndSpringsBackWhereItIsRefused) {
    StartAtMainScreen();
    OpenDarkArmy();
    Tap("Switch");
    Settle();
    // A new client starts here. The dark army can only come from what was stored, as nothing
    // selects it again.
    StartClient(&InstallMainScene);
    ExpectMainScreen();
    EXPECT_EQ(Faction(), FactionEnum::DARK);
    EXPECT_TRUE(Find("DarkGlow") && !Find("LightGlow"));

    // From here each choice is refused. The faction is dark now, so the tap asks for light, and
    // both the model and the glow must end up dark again.
    Get<PersistentSelectedFactionRepository>().SetFactionSelectHandler(
        [](FactionEnum) -> Task<bool> { co_return false; });
    Tap("Switch");
    Settle();
    EXPECT_EQ(Faction(), FactionEnum::DARK);
    EXPECT_TRUE(Find("DarkGlow") && !Find("LightGlow"));
}

TEST_F(MainScreenTest, WhatAnExpiredPackHadOpenedIsLockedAndSaysWhy) {
    StartAtMainScreen();
    OpenDarkArmy();
    // Two seconds leave time to see the tile open before the packs run out. Premium is among them
    // so that its end can be read from the name as well.
    Grant({Pack::PvPSolo, Pack::ChangeFaction, Pack::Premium}, Get<ITimeSource>().GetDateTimeNow() + 2s);
    EXPECT_TRUE(!PartOfTile("Pvp", "Lock") && !Find("Plain")) << "the name is golden";
    Expect("lock", [] { return PartOfTile("Pvp", "Lock") != nullptr; });
    EXPECT_TRUE(Find("Plain"));

    Tap("Pvp");
    EXPECT_TRUE(Says(Localized(Ids::PVP_SOLO_NOT_AVAILABLE_HINT)));
    LookAtAllSizes("main-locked");
    // The tap on the locked tile must give the hint only, without starting a search.
    EXPECT_FALSE(Get<view::MatchingStateModel>().CurrentMatchingParams.Value());
    Tap("Name");  // the hint goes at any press
    Tap("Switch");
    EXPECT_TRUE(Says(Localized(Ids::CHANGE_FACTION_NOT_AVAILABLE_HINT)));
    EXPECT_EQ(Faction(), FactionEnum::LIGHT);

    // The reference is held across the change of faction, so the veil watched is the same object
    // before, during and after the blink.
    const Image& veil = *PartOfTile("Pvp", "LockedMode")->GetComponent<Image>();
    Get<PersistentSelectedFactionRepository>().ForceSetFactionWithoutNotify(FactionEnum::DARK);
    // Only 0.3 s, to catch the veil while it is faded out. The full second of Settle that follows
    // brings it back to 1.
    Client->Loop.RunFrames(3, Seconds(0.1));
    EXPECT_LT(veil.Color.A, 0.5);
    Settle();
    EXPECT_EQ(veil.Color.A, 1);
}

// Goes through the question twice: cancelling must close it and leave the client running, and the
// key must then be able to ask again.
TEST_F(MainScreenTest, TheBackKeyAsksBeforeItQuits) {
    StartAtMainScreen();
    LookAtAllSizes("main-idle");
    PressBack();
    Tap("button_cancel");
    EXPECT_FALSE(Client->Application.IsQuitting() || Find("button_action"));
    PressBack();
    Tap("button_action");
    EXPECT_TRUE(Client->Application.IsQuitting());
}

class WaitingMainScreenTest : public MainScreenTest {
 protected:
    WaitingMainScreenTest() : MainScreenTest(1h) {}

    // Sets the start of the battle in the matching model directly, so the countdown begins when
    // the test wants it. Settle runs before the return, so up to a second of frames has passed by
    // the time the caller looks.
    void AnnounceBattleIn(TimeSpan wait) {
        Get<view::MatchingStateModel>().OnReceivedBattleStartTime(Get<ITimeSource>().GetDateTimeNow() + wait);
        Settle();
    }
};

// Walks through the two stages in order. During the search there is a title and a button to
// cancel; once a start time is known, both give way to the notice and the seconds.
TEST_F(WaitingMainScreenTest, TheSearchGivesWayToACountdownThatCannotBeCancelled) {
    StartAtMainScreen();
    Tap("Pvp");
    Expect("matching", [this] { return Get<view::MatchingStateModel>().IsOnMatching(); });
    EXPECT_TRUE(Find("MatchingTitle") && Find("CancelMatching") && !Find("Switch"));
    LookAtAllSizes("main-matching");
    // Input is blocked until the server has taken the request.
    Expect("the hint of another tile", [this] {
        Tap("Campaign");
        return Says(Localized(Ids::THIS_ACTION_IS_UNAVAILABLE_DURING_MATCHING));
    });
    // Takes the earlier hint away. Otherwise the check after the next tap would find the old words
    // and blame the wrong tile.
    Tap("Scenery");
    Settle();
    Tap("Pvp");
    EXPECT_FALSE(Says(Localized(Ids::THIS_ACTION_IS_UNAVAILABLE_DURING_MATCHING))) << "this one is at it";
    Tap("Scenery");

    AnnounceBattleIn(1min);
    EXPECT_TRUE(Find("Notice") && !Find("MatchingTitle") && !Find("CancelMatching"));
    LookAtAllSizes("main-countdown");

    // A slow frame may miss the second at which the notice leaves.
    const TextLabel& seconds = *Find("Mode")->GetComponent<TextLabel>();
    // The comma announces the battle again before each look, so a try that misses the moment is
    // followed by a fresh one.
    Expect("sixth second", [&] { return AnnounceBattleIn(6990ms), !Find("Notice"); });
    AnnounceBattleIn(1500ms);
    Expect("end of the countdown", [&] { return seconds.GetText() == "0"; });
}

/// Gives the scene the places of features that it does not have yet.
class LaterFeatures final : public Component {
 public:
    // Makes one empty section for each place and keeps it in the vector, so the sections live as
    // long as this component. They open and close without showing anything, which is enough for a
    // button to lead somewhere.
    void Construct(std::shared_ptr<frame::SectionFrame> frame) {
        using enum LocationType;
        for (const LocationType place : {Mission, Academy, ClanList, Friends, InboxList, MainSettings})
            m_sections.push_back(std::make_shared<Section>(frame, place));
    }

 private:
    struct Section final : frame::MainSubSectionUILayer {
        Section(std::shared_ptr<frame::SectionFrame> frame, LocationType place)
            : MainSubSectionUILayer(std::move(frame), place, {}) {}
        void OpenInternal() override {}
        void CloseInternal() override {}
    };

    std::vector<std::shared_ptr<Section>> m_sections;
};

class GrownMainScreenTest : public WaitingMainScreenTest {
 protected:
    // Tests of this fixture begin on the main screen and need not call StartAtMainScreen. The hook
    // is passed into the start, not added afterwards, because the features have to be in the scene
    // when it is set up.
    void SetUp() override {
        StartAtMainScreen([this] {
            Client->Scenes.Register(SceneUtils::GetSceneName(ZarnScene::Main), [](Scene&) {
                SceneObject::Create("Features").AddComponent<LaterFeatures>();
            });
        });
    }

    // True only if the button opens the place and Back returns to the tiles. If the place does not
    // open, Back is not tapped, so the screen stays as the tap left it and a hint can still be
    // read.
    bool LeadsTo(std::string_view button, LocationType place) {
        Tap(button);
        if (!Get<ScreenDispatcher>().IsLocationActive(place)) return false;
        Tap("Back");
        return Find("Pvp") != nullptr;
    }
};

// Raises the packs in steps and checks after each what is absent, what is locked and what opens.
// Mail and Friends are missing without their packs, whereas Arena and Training stand there locked.
TEST_F(GrownMainScreenTest, TilesAndButtonsAppearWithTheirPlacesAndOpenWithTheirPacks) {
    using enum LocationType;
    // Whoever leaves the lobbies at once misses the answer with their list.
    ExpectedErrors = testing::MatchesRegex("(Message was not handled \\(class=GetLobbyListAnswer[^\n]*\n)?");
    OpenDarkArmy();
    Grant({Pack::PvPSolo, Pack::ChangeFaction});
    EXPECT_TRUE(LeadsTo("Campaign", Mission) && LeadsTo("Army", Army) && LeadsTo("Settings", MainSettings));
    EXPECT_TRUE(LeadsTo("BattlePass", BattlePass));
    EXPECT_FALSE(Find("Mail") || Find("Friends"));
    EXPECT_TRUE(PartOfTile("Arena", "Lock") && PartOfTile("Training", "Lock"));

    Grant({Pack::PvPSolo, Pack::ChangeFaction, Pack::ArenaLight, Pack::Lobby, Pack::Mail, Pack::Friends});
    EXPECT_TRUE(LeadsTo("Talents", Talents)) << "once open, they stay open";
    EXPECT_TRUE(LeadsTo("Arena", Arena) && LeadsTo("Training", LobbyList) && LeadsTo("Mail", InboxList));
    LookAtAllSizes("main-grown");

    Tap("Switch");
    Settle();
    // ArenaLight covers the light army only, so the switch to dark locks the arena again. Training
    // hangs on the Lobby pack and stays open.
    EXPECT_TRUE(PartOfTile("Arena", "Lock") && !PartOfTile("Training", "Lock"));
    Tap("Pvp");
    // The search covers the other tile but not the one that started it.
    EXPECT_TRUE(PartOfTile("Campaign", "Overlay") && !PartOfTile("Pvp", "Overlay"));

    ExpectMatching();
    EXPECT_FALSE(LeadsTo("Campaign", Mission));
    EXPECT_TRUE(Says(Localized(Ids::THIS_ACTION_IS_UNAVAILABLE_DURING_MATCHING)));
    AnnounceBattleIn(1min);
    // The countdown goes on in another section, and its button there leads back to the main screen
    // with the notice still up.
    Tap("Army");
    EXPECT_FALSE(Find("Pvp"));
    Tap("MatchingButton");
    EXPECT_TRUE(Find("Pvp") && Find("Notice") && !Find("MatchingTitle"));
}

}  // namespace
}  // namespace zarn::main_screen
