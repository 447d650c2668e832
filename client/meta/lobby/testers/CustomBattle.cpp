/*
 * Lets a tester put together a battle from a map, a script and a mission, and then starts it. A
 * button on the custom lobby screen opens the window with the lobby's mode and map; SetDataToGo
 * stores these before OnOpening builds the rows from which the dropdowns are filled. Toggles, map
 * and script each refresh what depends on them, in that order, so a change further up resets the
 * choices below it. Start hands the choice to the service, which asks either matching or the
 * lobby's own requests for the battle, depending on how the window was opened.
 */
#include "client/app/sources/DictionaryDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/screen/LobbyScreenView.h"
#include "client/meta/lobby/testers/MapRows.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/Dropdown.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn::lobby {
namespace {

constexpr int kNoMap = -2;

class DebugCheatBattleGAISettingWindowView final : public OrderedWindowAbstract {
 public:
    Part<Dropdown> MapDropdown{this, "Map"}, GaiDropdown{this, "Script"}, MissionDropdown{this, "Mission"};
    Part<UIToggle> PvPToggle{this, "PvP"}, PvEToggle{this, "PvE"};
    Part<UIButton> GoToMatchButton{this, "Start"};
};
const TemplateClass<DebugCheatBattleGAISettingWindowView> kDebugCheatBattleGAISettingWindowView;

/// Starts the battle that a tester has put together: alone, against a bot, or with the lobby from which the
/// window was opened.
class GoToCustomBattleService final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<LobbySlotsRepository> Slots;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
        std::shared_ptr<LobbyGoToBattleService> GoToBattle;
    };

    explicit GoToCustomBattleService(Needs needs) : m(std::move(needs)) {}

    // The token of this object reaches the lobby path only; matching is started without it.
    // Neither path is awaited, so the caller gets no result.
    void StartBattle(const Ref<MissionDescription>& mission, const Text& script, bool fromLobby) {
        TaskUtils::HVForgetWithCancelling(fromLobby ? StartLobbyBattleAsync(mission, script, Cts.Token())
                                                    : m.Matching->MatchForBattleAsync(Wish(mission, script)));
    }

 private:
    // The type of the mission decides, not the toggles of the window. A multiplayer mission needs
    // the player's faction, which is read at this moment, and can be cancelled while matching;
    // other missions need no faction and cannot.
    view::MatchingParams Wish(const Ref<MissionDescription>& mission, const Text& script) const {
        if (mission->BattleType->MissionType != MissionTypeEnum::MULTI_PLAYER)
            return view::MatchingParams::CreatePveWithGai(/*canBeCancelled=*/false, mission, script);
        return view::MatchingParams::CreatePvPWithBotWithGai(
            /*canBeCancelled=*/true, m.Factions->SelectedFaction().Value(), mission, script);
    }

    // Mission and script are taken by value because the coroutine goes on after StartBattle has
    // returned, when references to the caller's variables might be dead.
    Task<> StartLobbyBattleAsync(Ref<MissionDescription> mission, Text script,
                                 CancellationToken token) const {
        try {
            // The order matters: the slots' accounts are cached first, then the lobby gets the
            // chosen mission and script, and then its players are sent to battle. If a step
            // throws, those after it are skipped and the lobby is not sent to battle.
            co_await m.Slots->CacheAllAccountsInSlots(token);
            co_await m.Messages->SendChangeMissionRequestAsyncStrict(m.Lobby->CurrentLobbyId, mission, token,
                                                                     script);
            // The lobby's id and slots are read here, after the earlier awaits, so the request
            // carries their state at this time and not that of the button press.
            co_await m.GoToBattle->SendLobbyJoinToBattleRequestAndHandleErrorsAsync(
                m.Lobby->CurrentLobbyId, m.Slots->LobbySlotsUnsorted(), token);
        } catch (const std::exception&) {
            HVLogger::Exception("GoToCustomBattleService.TryStartLobbyBattleAsync: Can not go to battle!",
                                std::current_exception());
        }
    }

    const Needs m;
};

/// In which a tester chooses a map, a script for it, and a mission.
class CheatBattleGAISettingUILayer final : public ViewWindowLayer<DebugCheatBattleGAISettingWindowView> {
 public:
    struct Services {
        std::shared_ptr<MapDictionaryDataSource> Scripts;
        std::shared_ptr<MissionDictionaryDataSource> Missions;
        std::shared_ptr<GoToCustomBattleService> Battle;
    };

    CheatBattleGAISettingUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::CheatBattleGAISetting,
                                  .CanBeDiscarded = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

    /// A lobby says which modes it can play, and which map it has now.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        // The cast gives null both for no data and for data of another kind, and either means that
        // the window stands on its own. All three fields are written each time, so nothing of an
        // earlier lobby remains.
        const auto* const ofLobby = dynamic_cast<const MapSelectionDataToGo*>(data.get());
        m_fromLobby = ofLobby != nullptr;
        m_modes = ofLobby ? ofLobby->ModeInfos : std::vector<ModeInfo>();
        m_selectedMapId = ofLobby ? ofLobby->SelectedMapId : std::nullopt;
    }

 private:
    using View = DebugCheatBattleGAISettingWindowView;

    void OnOpening(View& view) override {
        std::vector<std::string> scripts;
        for (const auto& [name, script] : m.Scripts->GaiMapByName()) scripts.push_back(name.Str());
        // A copy, since the filter below and MakeMapRows remove and reorder elements, and the data
        // source must keep its own list.
        std::vector<Ref<MissionDescription>> missions(m.Missions->Missions().begin(),
                                                      m.Missions->Missions().end());
        // Without a lobby there are no modes to compare with, so the filter would leave nothing;
        // hence it is applied for a lobby alone.
        if (m_fromLobby)
            std::erase_if(missions, [this](const auto& mission) { return !CanLobbyPlay(*mission); });
        // This replaces the rows to which m_shown points. UpdateDropdowns below has to run before
        // anything reads m_shown again.
        m_rows = MakeMapRows(scripts, std::move(missions));
        for (const auto& toggle : {&view.PvPToggle, &view.PvEToggle})
            WhileOpen += (*toggle)->OnToggleChanged.Subscribe([this](UIToggle&, bool) { UpdateDropdowns(); });
        WhileOpen += view.MapDropdown->ValueChanged.Subscribe([this](int index) { ShowMap(index); });
        WhileOpen += view.GaiDropdown->ValueChanged.Subscribe([this](int) { SelectMissionOfScript(); });
        WhileOpen += view.GoToMatchButton->OnSinglePressEvent.Subscribe([this] { Start(); });
        UpdateDropdowns();
        // Comes last because it looks for the map in m_shown, which UpdateDropdowns has just
        // filled, and relies on the subscription to the map dropdown.
        if (m_selectedMapId) ShowMapOfLobby(*m_selectedMapId);
    }

    // The mission must match one of the lobby's modes in both its multiplayer type and its
    // players' configuration. A lobby without modes can play nothing.
    bool CanLobbyPlay(const MissionDescription& mission) const {
        const BattleType& type = *mission.BattleType;
        return type.MissionType == MissionTypeEnum::MULTI_PLAYER &&
               std::ranges::count(m_modes, ModeInfo{type.MultiplayerMissionType, type.PlayersConfig}) > 0;
    }

    void ShowMapOfLobby(int mapId) {
        // Reading the first mission is enough: a row holds missions of a single map and is never
        // empty.
        const auto isIt = [mapId](const MapRow& row) { return row.Missions[0]->Map->Id == mapId; };
        const auto row = std::ranges::find_if(m_rows, isIt);
        if (row == m_rows.end()) return;
        const auto shown = std::ranges::find(m_shown, &*row);
        // Position in m_shown equals position in the dropdown: if maps 3, 7 and 9 are shown and
        // the lobby has 7, the value becomes 1. SetValue is used here, not SetValueWithoutNotify,
        // so that ShowMap fills the scripts and missions of that map.
        if (shown != m_shown.end()) return WindowView().MapDropdown->SetValue(shown - m_shown.begin());
        const View& view = WindowView();
        (row->MissionType == MissionTypeEnum::MULTI_PLAYER ? view.PvPToggle : view.PvEToggle)
            ->SetToggle(true);
    }

    // Rebuilds m_shown and the map names in step, so that an index of the dropdown is also one of
    // m_shown. With both toggles off the two are empty, and ShowMap then clears the other
    // dropdowns too.
    void UpdateDropdowns() {
        const View& view = WindowView();
        m_shown.clear();
        std::vector<std::string> maps;
        for (const MapRow& row : m_rows) {
            const bool isPvP = row.MissionType == MissionTypeEnum::MULTI_PLAYER;
            if (!(isPvP ? view.PvPToggle : view.PvEToggle)->IsToggled()) continue;
            m_shown.push_back(&row);
            maps.push_back(row.MapName);
        }
        view.MapDropdown->SetOptions(std::move(maps));
        // Set silently because ShowMap is called directly below. It also has to run when the index
        // was 0 before, as another map may stand there now.
        view.MapDropdown->SetValueWithoutNotify(0);
        ShowMap(0);
    }

    // Null if no map is shown: the dropdown's value 0 is then not below the size 0. Callers must
    // check for it.
    const MapRow* Row() {
        const int index = WindowView().MapDropdown->Value();
        return index >= 0 && index < std::ssize(m_shown) ? m_shown[index] : nullptr;
    }

    // The argument is ignored; the row comes from the dropdown's current value, which has to be
    // set before the call.
    void ShowMap(int) {
        const View& view = WindowView();
        std::vector<std::string> scripts, missions;
        if (const MapRow* const row = Row()) {
            // Titles keep the order of GAIList, so SelectedGAI can go back from index to full
            // name: "ford-bot_pvp" is shown as "bot_pvp", but the battle gets "ford-bot_pvp".
            for (const std::string& script : row->GAIList) scripts.push_back(TitleOfScript(script));
            for (const auto& mission : row->Missions) missions.push_back(std::to_string(mission->Id));
        }
        // A battle needs a mission.
        view.GoToMatchButton->SetInteractive(!missions.empty());
        view.GaiDropdown->SetOptions(std::move(scripts));
        view.GaiDropdown->SetValueWithoutNotify(0);
        view.MissionDropdown->SetOptions(std::move(missions));
        view.MissionDropdown->SetValueWithoutNotify(0);
        SelectMissionOfScript();
    }

    // A map may have no fitting script. The result is then an empty text, and the battle can still
    // be started, since the button depends on missions alone.
    Text SelectedGAI() {
        const MapRow* const row = Row();
        const int index = WindowView().GaiDropdown->Value();
        return row && index < std::ssize(row->GAIList) ? Text(row->GAIList[index]) : Text();
    }

    // Proposes the first mission whose own script is the selected one. If there is none, the
    // mission dropdown keeps its value. The tester may choose another mission afterwards, as
    // nothing listens to that dropdown.
    void SelectMissionOfScript() {
        const MapRow* const row = Row();
        if (!row) return;
        const auto mission = std::ranges::find(row->Missions, SelectedGAI(), &MissionDescription::Gai);
        if (mission != row->Missions.end())
            WindowView().MissionDropdown->SetValueWithoutNotify(mission - row->Missions.begin());
    }

    void Start() {
        const MapRow* const row = Row();
        if (!row) return;
        // The dropdown lists the missions in the row's order, so its value is the index; at()
        // throws if it does not fit.
        const Ref<MissionDescription> mission = row->Missions.at(WindowView().MissionDropdown->Value());
        const Text script = SelectedGAI();
        const bool fromLobby = m_fromLobby;
        // Everything needed from the window and its fields is copied to locals before it closes.
        CloseWindow();
        m.Battle->StartBattle(mission, script, fromLobby);
    }

    const Services m;
    std::vector<MapRow> m_rows;
    std::vector<const MapRow*> m_shown;  // those that the toggles let through
    std::vector<ModeInfo> m_modes;
    std::optional<int> m_selectedMapId;
    bool m_fromLobby = false;
};

class CustomBattleButtonsController final : public cheats::CheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<LobbyScreenView> LobbyScreen;
        std::shared_ptr<LobbyRepository> Lobby;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    CustomBattleButtonsController(Rights rights, Services services)
        : CheatButtonControllerBase(std::move(rights)), m(std::move(services)) {}

 private:
    void SetupButtons() override {
        AddButton(*m.LobbyScreen->CustomLobbyScreen,
                  {"Custom battle",
                   [this]() -> Task<> {
                       // Read when the button is pressed, not when it is set up, so the window
                       // gets the lobby's present mode and map.
                       const ModeInfo mode{m.Lobby->MultiplayerMissionType, m.Lobby->PlayersConfig};
                       m.Screens->GoTo({LocationType::CheatBattleGAISetting,
                                        std::make_shared<MapSelectionDataToGo>(
                                            std::vector{mode}, m.Lobby->SelectedMapId, kNoMap)});
                       co_return;
                   }},
                  "Cheats/LobbyPanel");
    }

    const Services m;
};

}  // namespace

void UseCustomBattle(Container& scene) {
    // Bound as itself too, because the window asks for the service by its class.
    scene.BindInterfacesAndSelfTo<GoToCustomBattleService>();
    BindWindow<CheatBattleGAISettingUILayer>(scene, "Cheats/CustomBattle");
    scene.BindInterfacesTo<CustomBattleButtonsController>();
}

}  // namespace zarn::lobby
