/*
 * Shows the open lobbies page by page, with filters for mode and map, and lets the player join one
 * or create his own. Opening the section, the update button and a new filter go through Reload,
 * which drops the rows and asks for the first page; pulling past the end asks for the next one.
 * LoadLobbyListPageAsync adds the answer to m_rows, and ShowLobbies draws all of them into pooled
 * items. Work in progress is tied to WhileOpen or to the two periods made from it, so a new list
 * is not mixed with requests for an old one.
 */
#include "client/connector/services/PingHostsRepository.h"
#include "client/data/ParamNames.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/lists/ScrollHelpers.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/choice/MapSelection.h"
#include "client/meta/lobby/choice/ModeSelection.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "client/meta/lobby/common/LobbyQuitUIService.h"
#include "client/meta/lobby/list/JoinDialogs.h"
#include "client/meta/lobby/list/LobbyListView.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/Localizators.h"
#include "client/texts/ModeNameConstructor.h"
#include "core/memory/LowMemory.h"
#include "core/tasks/SafeInvoke.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

const TemplateClass<UIMainLobbyListItem> kListItem;
const TemplateClass<LobbyListView> kListView;

// The 7 is also what the shared join dialogs use for an unavailable service, so a failed ping
// check and a refused join carry the same number.
enum ErrorId : std::uint16_t {
    kNotCreated = 1,
    kCreateUnavailable = 2,
    kUnknownMap = 3,
    kListUnavailable = 4,
    kJoinUnavailable = 7,
};

/// How far the list is pulled past its end before more of it is asked for.
constexpr float kLoadingThreshold = 50;

// The level is the index into the table, so its order must match the enum: 0 gives Grey and 4
// gives Green. From 6 on it throws, and so does a negative level, which becomes a huge index in
// the cast.
Color ColorOfPing(PingLevelEnum level) {
    static constexpr const char* kColors[] = {"Grey", "Red", "Bad", "Yellow", "Green", "Good"};
    const auto index = static_cast<std::size_t>(level);
    if (index >= std::size(kColors)) throw ArgumentOutOfRangeException("pingInfo");
    return ThemeValue<Color>(kColors[index]);
}

/// The open lobbies, a page after another. A touch joins.
class LobbyListSectionUILayer final : public frame::MainSubSectionUILayer,
                                      public ILocalizable,
                                      public IMemoryCleanable {
 public:
    using Interfaces = Types<ILocalizable, IMemoryCleanable>;
    struct Needs {
        std::shared_ptr<LobbyListView> View;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<net::IPingHostsRepository> PingHosts;
        std::shared_ptr<LobbyCommonMessagesHandler> Lobbies;
        std::shared_ptr<LobbyCreationService> Creation;
        std::shared_ptr<LobbyQuitUIService> Quit;
        std::shared_ptr<ModeSelectionRepository> Modes;
        std::shared_ptr<ModeSelectionWindowUIService> ModeSelection;
        std::shared_ptr<MapSelectionRepository> Maps;
        std::shared_ptr<MapSelectionUIService> MapSelection;
        std::shared_ptr<AccountsCacheRepository> Accounts;
        std::shared_ptr<AvatarViewDataFactory> Avatars;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    // The error handler takes its dialogs from m, as needs is already moved from. That requires m
    // to be declared before m_joinErrors.
    LobbyListSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(std::move(frame), LocationType::LobbyList, {}),
          m(std::move(needs)),
          m_joinErrors(m.Dialogs, JoinToLobbyErrorContentsByAnswerStatus()) {}

    // Draws the texts again from the filters and rows already held, without asking the servers. A
    // closed section needs nothing, since opening it writes them anew.
    void Localize() override {
        if (IsShown()) ShowFilters(), ShowLobbies();
    }
    // Does nothing while the list is visible. Once closed, the rows can go because opening begins
    // with Reload. The pool is emptied by the exchange before its objects are destroyed, so it
    // holds none of them afterwards and FillRow has to make new ones.
    void FreeMemory() override {
        if (IsShown()) return;
        m_rows.clear();
        for (const auto& row : std::exchange(m_pool, {})) row->Object().Destroy();
    }

 private:
    // A lobby with the account of its leader, kept together so that a redraw needs no new lookup.
    struct Row {
        Ref<LobbyInfo> Lobby;
        Ref<PublicAccount> Leader;
    };

    // The subscriptions belong to WhileOpen and are made again at each opening. Filters chosen
    // earlier are still in force, but the list itself starts from its first page.
    void OpenInternal() override {
        m.View->Show();
        const LobbyListView& view = *m.View;
        WhileOpen += view.UpdateButton->OnSinglePressEvent.Subscribe([this] {
            if (!m_isUpdatingNow) Reload();
        });
        WhileOpen += view.CreateButton->OnSinglePressEvent.Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(CreateLobbyAsync(WhileOpen.Token())); });
        WhileOpen += view.ModeFilterButton->OnSinglePressEvent.Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(ChooseMode(WhileOpen.Token())); });
        WhileOpen += view.MapFilterButton->OnSinglePressEvent.Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(ChooseMap(WhileOpen.Token())); });
        // Asks for more only when pulled far enough, with no page on its way and the end not
        // reached: at -60 a page is requested, at -30 none. The updating flag matters because
        // scrolling reports many values during a single pull.
        WhileOpen += view.Lobbies->ValueChanged.Subscribe([this](Vector2) {
            if (ExtendedScrollRect::VerticalOverscrollPosition(*m.View->Lobbies) <= -kLoadingThreshold &&
                !m_isUpdatingNow && !m_isComplete)
                TaskUtils::HVForgetWithCancelling(LoadLobbyListPageAsync(m_loading.Token()));
        });
        ShowFilters();
        Reload();
    }
    void CloseInternal() override { m.View->Hide(); }

    void ShowFilters() const {
        m.View->ModeFilterText->SetText(
            ModeNameConstructor::GetModeConfig(m_modeFilter.MissionPlayersConfig));
        // The stored filter is null for all maps, while the repository names that choice by an id
        // of its own, so it is translated here.
        m.View->MapFilterText->SetText(
            m.Maps->GetMapNameByMapId(m_mapFilter ? m_mapFilter->Id : MapSelectionRepository::ID_ALL_MAPS));
    }

    /// From the first page on. What is still on its way belongs to the former list.
    void Reload() {
        // Comes first, so that a page still loading is cancelled before the rows and the page
        // number are reset. The token for the new request must be taken after this call.
        m_loading.BeginAnew();
        m_rows.clear();
        m_page = 0;
        m_isComplete = false;
        // Removes the old rows from the screen at once. The text for an empty list stays hidden,
        // as m_isComplete has just been set to false.
        ShowLobbies();
        TaskUtils::HVForgetWithCancelling(LoadLobbyListPageAsync(m_loading.Token()));
    }

    // Loads the page numbered m_page and appends it. It waits twice, for the lobbies and then for
    // their leaders, and draws only when both are there, so a lobby does not appear before its
    // leader is known.
    Task<> LoadLobbyListPageAsync(CancellationToken token) {
        const LobbyListView& view = *m.View;
        m_isUpdatingNow = true;
        view.LoadingPanel->SetActive(true);
        // Runs at each way out, after a failure too. With a cancelled token it leaves the flag and
        // the panel alone, because a newer load may already have set them for itself.
        const Subscription loading([this, token] {
            if (token.IsCancellationRequested()) return;
            m_isUpdatingNow = false;
            m.View->LoadingPanel->SetActive(false);
        });
        try {
            const List<Ref<LobbyInfo>> lobbies = co_await GetLobbyInfoAsync(token);
            // Asking again at the end of the list would never end.
            m_isComplete = lobbies.IsEmpty();
            ++m_page;
            // A set, so that an account which leads several lobbies on the page is looked up once.
            Set<int> leaders{Present};
            for (const Ref<LobbyInfo>& lobby : lobbies) leaders.Add(lobby->LeaderAccountId);
            const auto accounts = co_await m.Accounts->GetManyAsync(std::move(leaders), token);
            for (const Ref<LobbyInfo>& lobby : lobbies) {
                // An account that was not found is replaced by a dummy with the same id, so the
                // lobby keeps its row and can still be joined.
                const Ref<PublicAccount>* const leader = accounts.Find(lobby->LeaderAccountId);
                m_rows.push_back(
                    {lobby,
                     leader ? *leader : AccountsCacheRepository::CreateAccountDummy(lobby->LeaderAccountId)});
            }
            ShowLobbies();
        } catch (const std::exception& failure) {
            // Stops further pulls from repeating a failed request. The update button still works,
            // since Reload clears the flag.
            m_isComplete = true;
            HVLogger::Exception("LobbyListController.LoadLobbyListPageAsync", std::current_exception());
            const auto* const refusal = dynamic_cast<const HVGetLobbyListException*>(&failure);
            // Other failures end in the log only. An unavailable service also takes the player out
            // of his lobby and shows an error.
            if (!refusal || refusal->Status() != GetLobbyListAnswer::STATUS_SERVICE_UNAVAILABLE) co_return;
            m.Quit->ForceQuitLobby();
            m.Dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                 DomainEnum::LOBBY, kListUnavailable, nullptr,
                                 Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
        }
    }
    // Sends the page number and both filters as they are now. A refusal becomes an
    // HVGetLobbyListException, the type from which the loader reads the status.
    Task<List<Ref<LobbyInfo>>> GetLobbyInfoAsync(CancellationToken token) const {
        const auto request = New<GetLobbyListRequest>();
        request->PageIndex = m_page;
        request->MultiplayerMissionType = m_modeFilter.MultiplayerMissionType;
        request->PlayerConfig = m_modeFilter.MissionPlayersConfig;
        request->MapDescription = m_mapFilter;
        const auto answer = co_await m.Messages->SendNotMandatoryAndReceiveAsync<GetLobbyListAnswer>(
            request, std::move(token));
        MessageHelper::ThrowIfNotConfirmed<HVGetLobbyListException>(*answer);
        co_return answer->Lobbies;
    }

    void ShowLobbies() {
        // Ends the press handlers of the last drawing before the pooled items are filled again.
        // Otherwise an item used for a second lobby would still join the first one too.
        m_joining.BeginAnew();
        // Says that there are no lobbies only once the servers have shown the end of the list, and
        // not while the first page is loading.
        m.View->EmptyText->Object().SetActive(m_isComplete && m_rows.empty());
        SetLocalizedText(*m.View->EmptyText, Ids::NO_LOBBIES);
        FillRow(
            "Lobby/Row", m_rows, m_pool, m.View->Lobbies->Content(),
            [this](const Row& row, UIMainLobbyListItem& item) {
                const LobbyInfo& lobby = *row.Lobby;
                item.Nickname->SetNickname(row.Leader->Name, row.Leader->Premium);
                item.AvatarView->SetAvatarAndFrame(
                    m.Avatars->CreateAvatarViewData(row.Leader->AccountAvatar.get()));
                item.PlayersCount->SetText(fmt::format("{} / {}", lobby.PlayersCount, lobby.PlayersCountMax));
                item.ModeName->SetText(ModeNameConstructor::GetModeConfig(lobby.PlayersConfig));
                // ColorOfPing throws on an unknown level. It is wrapped so that a bad colour need
                // not stop the map and the button below from being set.
                HVSafeInvoke([&] { item.PingInfo->Color = ColorOfPing(lobby.PingLevel); });
                // A lobby without a mission has no map to name yet, so the random map stands in
                // for its name and its picture.
                const int mapId = lobby.MissionDescription ? lobby.MissionDescription->Map->Id
                                                           : MapSelectionRepository::ID_RANDOM_MAP;
                item.MapName->SetText(m.Maps->GetMapNameByMapId(mapId));
                item.MapIcon->Sprite = m.Maps->GetMinimapById(mapId);
                // The id is copied into the handler, as m_rows may be cleared or grow before the
                // press and a reference to the row would not survive that.
                m_joining += item.Button->OnSinglePressEvent.Subscribe([this, id = lobby.LobbyId] {
                    TaskUtils::HVForgetWithCancelling(JoinToLobbyAsync(id, WhileOpen.Token()));
                });
            });
    }

    Task<> ChooseMode(CancellationToken token) {
        const auto mode =
            co_await m.ModeSelection->GetModeInfo(LobbyTypeEnum::LOBBY, m_modeFilter, true, token);
        // No mode means that nothing was chosen; filters and list stay as they are.
        if (!mode) co_return;
        m_modeFilter = *mode;
        // A map that the new mode does not offer would leave nothing to find, so that filter is
        // dropped. With map 5 chosen and a mode that has only 3 and 9, the count is 0 and all maps
        // are shown again; with 5 among them it stays.
        if (m_mapFilter) {
            const auto maps =
                m.Maps->GetMapsByModeInfo(m.Modes->GetGameModesByFilter(LobbyTypeEnum::LOBBY, m_modeFilter));
            if (std::ranges::count(maps, m_mapFilter->Id) == 0) m_mapFilter = nullptr;
        }
        ShowFilters();
        Reload();
    }

    // Offers the maps that fit the current mode filter. There are three outcomes: no value changes
    // nothing, the id for all maps clears the filter, and another id is looked up. An id that
    // cannot be found also gives null, after an error has been shown, and so also means all maps.
    Task<> ChooseMap(CancellationToken token) {
        const auto map = co_await m.MapSelection->SelectMapAsync(
            m.Modes->GetGameModesByFilter(LobbyTypeEnum::LOBBY, m_modeFilter),
            m_mapFilter ? std::optional(m_mapFilter->Id) : std::nullopt, MapSelectionRepository::ID_ALL_MAPS,
            token);
        if (!map) co_return;
        m_mapFilter = *map == MapSelectionRepository::ID_ALL_MAPS ? nullptr : FindMapDescription(*map);
        ShowFilters();
        Reload();
    }
    Ref<MapDescription> FindMapDescription(int id) const {
        Ref<MapDescription> map = m.Maps->FindMap(id);
        if (!map) {
            HVLogger::Error("LobbyListController.FindMapDescription: Can not find map by id",
                            {{CEParamNameI::MapId, id}});
            m.Dialogs->ShowError(Ids::OOPS_SOMETHING_IS_WRONG_WE_ARE_WORKING_ON_THE_PROBLEM,
                                 DomainEnum::LOBBY, kUnknownMap, nullptr,
                                 Ids::PLEASE_CONTACT_SUPPORT_TO_RESOLVE_THE_PROBLEM);
        }
        return map;
    }

    // Checks the battle hosts first, and sends no join request if that fails. JoinLobby gets no
    // function for leaving another lobby, so whoever is in one gets the error dialog instead.
    Task<> JoinToLobbyAsync(int lobbyId, CancellationToken token) {
        if (!co_await WithCancellation(m.PingHosts->CheckPingsAsync(), token)) {
            HVLogger::Error("LobbyListController::JoinToLobbyAsync:: cant ping battle hosts", {},
                            DebugOptions::IsExpected);
            co_return m.Dialogs->ShowError(Ids::FAILED_TO_JOIN_LOBBY, DomainEnum::LOBBY, kJoinUnavailable,
                                           nullptr, Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN);
        }
        const Ref<Lobby> lobby = co_await JoinLobby(*m.Lobbies, m_joinErrors, lobbyId,
                                                    m.Factions->SelectedFaction().Value(), token);
        // JoinLobby has dealt with the reason by now. The list is loaded again, because a refusal
        // such as a full or closed lobby suggests that the rows are out of date.
        if (!lobby) co_return Reload();
        // The frame holds the screens weakly. If they are gone, there is nowhere to go and the
        // step is left out.
        if (const auto screens = Frame->Screens.lock())
            screens->GoTo({LocationType::Lobby, std::make_shared<LobbyScreenData>(lobby)});
    }

    /// It begins as a duel; its leader changes that there.
    Task<> CreateLobbyAsync(CancellationToken token) {
        try {
            co_await m.Creation->CreateLobbyAsync(LobbyTypeEnum::LOBBY, MultiplayerMissionTypeEnum::PVP,
                                                  MissionPlayersConfigEnum::C1x1, token);
        } catch (const std::exception& failure) {
            HVLogger::Exception("LobbyListController.CreateLobbyAsync: Can not create lobby!",
                                std::current_exception());
            // Only a refusal with the status for an unavailable service gets error 2 and the
            // advice about the connection. Everything else, a failure without an answer included,
            // gets error 1 and no further text.
            const auto* const refusal = dynamic_cast<const ServerNotConfirmedException*>(&failure);
            const bool isUnavailable =
                refusal && refusal->Status() == CreateLobbyAnswer::STATUS_SERVICE_UNAVAILABLE;
            m.Dialogs->ShowError(
                Ids::FAILED_TO_CREATE_LOBBY, DomainEnum::LOBBY,
                isUnavailable ? kCreateUnavailable : kNotCreated, nullptr,
                isUnavailable ? TextOrId(Ids::CHECK_INTERNET_SETTINGS_AND_TRY_AGAIN) : TextOrId());
        }
    }

    const Needs m;
    const AnswerStatusErrorHandler m_joinErrors;
    ModeInfo m_modeFilter = kAllModes;
    Ref<MapDescription> m_mapFilter;  // none for all
    std::vector<Row> m_rows;
    // Items outlive a redraw and are used again for other rows. They are given up only in
    // FreeMemory.
    std::vector<Live<UIMainLobbyListItem>> m_pool;
    int m_page = 0;  // the next
    // m_isComplete is set by an empty page or a failure. Both flags keep a pull from sending
    // another request.
    bool m_isUpdatingNow = false, m_isComplete = false;
    // Both are made from WhileOpen: one covers requests for the current list, the other the press
    // handlers of the rows now drawn. They are separate because a new page redraws the rows
    // without ending the list.
    Period m_loading{WhileOpen}, m_joining{WhileOpen};
};

}  // namespace

void UseLobbyList(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<LobbyListView>(scene, "Lobby/List", context.BottomLayerRoot);
    // Bound under its interfaces too, so that it can be reached for a change of language and for
    // freeing memory, even when the list is not open.
    scene.BindInterfacesAndSelfTo<LobbyListSectionUILayer>().NonLazy();
}

}  // namespace zarn::lobby
