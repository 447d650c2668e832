#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/meta/testing/TestMainScene.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/GameServer.h"
#include "server/game/Lobbies.h"
#include "server/game/Residents.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/shop/ShopGroupType.h"

namespace zarn::cheats {
namespace {

/// What testers find on the screens of the whole game.
class TestersRoadTest : public TestMainScene {
 protected:
    TestersRoadTest() : TestMainScene({}, /*hasTesters=*/true) {}

    void GoTo(LocationType place, const char* sign, const char* picture) {
        Get<ScreenDispatcher>().GoTo({place});
        Expect(sign, [=] { return Find(sign) != nullptr; });
        Client->Loop.RunFrames(30, Seconds(0.1));
        LookAtScreen(*Client, picture);
    }
    /// A press does nothing while the client waits for an answer.
    void PressUntil(std::string_view button, const char* what, const std::function<bool()>& condition) {
        Expect(what, [&] {
            if (condition()) return true;
            if (Find(button)) Tap(button);
            Client->Loop.RunFrames(5, Seconds(0.1));
            return condition();
        });
    }
    void Answer(std::string_view button, std::string_view typed) {
        PressUntil(button, "question", [] { return Find("Value") != nullptr; });
        Find("Value")->GetComponent<InputField>()->SetText(typed);
        PressUntil("Accept", "end of the question", [] { return !Find("Value"); });
    }
    static bool Says(std::string_view button, std::string_view text) {
        SceneObject* const found = Find(button);
        return found && found->GetComponentInChildren<TextLabel>()->ParsedText() == text;
    }
};

TEST_F(TestersRoadTest, EachButtonDoesWhatItSays) {
    StartAtMainScreen();
    Expect("rating", [] { return Says("#MMR", "#MMR: 0"); });
    Tap("+10");
    Expect("higher rating", [] { return Says("#MMR", "#MMR: 10"); });
    LookAtScreen(*Client, "testers-main");

    auto& gems = Get<PersistentCurrencyRepository>().HardCurrency();
    const int before = gems.Value();
    GoTo(LocationType::Shop, "New offers", "testers-shop");
    Tap(fmt::format("shop_toggle_id{}", std::to_underlying(ShopGroupType::Crystals)));
    PressUntil("+1000", "money", [&] { return gems.Value() >= before + 1000; });

    const auto levelOf = [this](const Ref<UnitType>& unit) {
        return Get<ClientUpgradesUtils>().GetLastAppliedUpgradeLevel(*unit);
    };
    const auto& units = Get<BattleDictionaryDataSource>().UnitTypes();
    const Ref<UnitType> unit =
        *std::ranges::find_if(units, [&](const auto& one) { return levelOf(one).has_value(); });
    const auto level = [&] { return levelOf(unit); };
    GoTo(LocationType::Army, "Set levels", "testers-army");
    Answer("Set levels", "3");
    Expect("third level", [&] { return level() == 3; });
    Get<ScreenDispatcher>().GoTo({LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(unit)});
    Expect("unit", [] { return Find("Level down") != nullptr; });
    Client->Loop.RunFrames(30, Seconds(0.1));
    LookAtScreen(*Client, "testers-unit");
    PressUntil("Level down", "lower level", [&] { return level() < 3; });

    GoTo(LocationType::Mission, "Win mission", "testers-campaign");
    Tap("Win mission");  // once: each press is a victory
    Expect("result", [this] {
        return Get<queue::ReactiveRewardsStorage>().LastHandledReactiveItem().Value().Item != nullptr;
    });
    ExpectMainScreen();
    FightAndGiveUp();  // the calendars begin with the first battle that is no lesson
    GoTo(LocationType::BattlePass, "Set level", "testers-pass");
    Answer("Set level", "2");
    GoTo(LocationType::EntranceRewards, "Next day", "testers-days");
    Get<ScreenDispatcher>().GoTo({LocationType::MainScreen});
    GoTo(LocationType::Arena, "Next prize", "testers-arena");
    GoTo(LocationType::Leagues, "Climb", "testers-leagues");
    GoTo(LocationType::MainSettings, "Get offer", "testers-settings");
}

TEST_F(TestersRoadTest, ABattleIsPlayedWithTheChosenScript) {
    StartAtMainScreen();
    Tap("Custom battle");
    Expect("custom battle", [] { return Find("Script") != nullptr; });
    Client->Loop.RunFrames(10, Seconds(0.1));
    LookAtScreen(*Client, "testers-custom-battle");
    Tap("Start");
    ExpectBattle();
    LeaveBattle();
    ExpectMainScreen();
    Tap("Fight a bot");
    ExpectBattle();
    Surrender();
}

TEST_F(TestersRoadTest, ALobbyPlaysTheChosenMissionToo) {
    StartAtMainScreen();
    Tap("Training");
    Settle();
    Tap("Create");
    Expect("lobby", [this] { return Get<lobby::LobbyRepository>().IsInLobbyNow().Value(); });
    Servers->Within([this](server::GameServer& server) {
        server::OpenLobby room(server, Get<lobby::LobbyRepository>().CurrentLobbyId);
        room.Join(server::Residents(server).front(), FactionEnum::DARK);
        // That map also has a mission of the campaign.
        room.SetMission(server.Rules.Find<MissionDescription>(server.Rules.IdOf<MissionDescription>("duel")));
    });
    Expect("guest", [] { return Find("Kick") != nullptr; });
    Expect("map", [this] { return Get<lobby::LobbyRepository>().SelectedMapId > 0; });
    Settle();
    Press(PathTo("Custom battle"));
    Expect("custom battle", [] { return Find("Script") != nullptr; });
    Settle();
    LookAtScreen(*Client, "testers-lobby-battle");
    Press(PathTo("Start"));
    ExpectBattle();
}

}  // namespace
}  // namespace zarn::cheats
