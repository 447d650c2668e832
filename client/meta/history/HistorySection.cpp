/*
 * Shows the player's battles beside the profile, narrowed by a mode that is picked in a selection
 * window, and leads a player who comes from a replay back to that list. Opening the layer hooks up
 * the filter button and begins the list; a confirmed choice stores an index and begins it again.
 * That index, kept in PersistentBattleHistoryModel, ties together the label, the request to the
 * server and the preselected option. The list view fetches its pages through a callback and needs
 * nothing from the layer after that. In the earlier look the layer loads nothing.
 */
#include "client/app/shell/ClientMainContext.h"
#include "client/data/ParamNames.h"
#include "client/data/PersistentMinimapsRepository.h"
#include "client/data/SmallModels.h"
#include "client/data/history/ReplaySearch.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/history/BattleHistoryView.h"
#include "client/meta/history/Installer.h"
#include "client/meta/history/ReplayWindow.h"
#include "client/meta/lobby/choice/SelectionWindow.h"
#include "client/meta/profile/ProfileSection.h"
#include "client/meta/profile/ProfileShowDataService.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/history/BattleHistoryMessages.h"

namespace zarn::history {
namespace {

using Ids = LocalizationStringIds;
using ModeFilterWindow =
    lobby::SelectionWindow<LocationType::ProfileBattleModeFilter, GUIManagedWindowDepth::ImportantWindow>;

struct ModeFilterData {
    MissionPlayersConfigEnum ModeType;
    Ids ModeName;
};
// The position in this table is what ModeFilter stores and what the selection window returns, so
// reordering the rows changes the meaning of a kept choice. A ModeFilter of 2 gives C2x2 with its
// label, and 0 asks for every mode.
constexpr ModeFilterData kFilters[] = {
    {MissionPlayersConfigEnum::None, Ids::MISSION_TYPE_ALL},
    {MissionPlayersConfigEnum::C1x1, Ids::MISSION_PLAYERS_1x1},
    {MissionPlayersConfigEnum::C2x2, Ids::MISSION_PLAYERS_2x2},
    {MissionPlayersConfigEnum::C3x3, Ids::MISSION_PLAYERS_3x3},
    {MissionPlayersConfigEnum::C1x1x1, Ids::ARENA},
};

class ProfileBattleHistoryView final : public UIElement {
 public:
    Part<BattleHistoryView> Battles{this, "History"};
    Part<UIButton> ModeFilterButton{this, "ModeFilter"};
    Part<TextLabel> ModeFilterName{this, "ModeFilterName"};
};

const TemplateClass<ProfileBattleHistoryView> kProfileBattleHistoryView;

/// The player's battles, beside the profile.
class BattleHistoryScreenUILayer final : public profile::AbstractProfileSubSectionUILayer,
                                         public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<ViewLoader<ProfileBattleHistoryView>> Screen;
        std::shared_ptr<ModeFilterWindow> FilterWindow;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<profile::ProfileClientRemoteUtils> Look;
        std::shared_ptr<PersistentBattleHistoryModel> Chosen;
    };

    BattleHistoryScreenUILayer(std::shared_ptr<frame::SectionFrame> frame,
                               std::shared_ptr<profile::ProfileWindowShowData> showData, Needs needs)
        : AbstractProfileSubSectionUILayer(std::move(frame), LocationType::ProfileBattleHistory,
                                           std::move(showData)),
          m(std::move(needs)) {}

    void Localize() override {
        // The checks come first because View() loads the window if it is not there yet.
        if (IsShown() && m.Look->IsNewLook()) View().Battles->Localize();
    }

 private:
    ProfileBattleHistoryView& View() const { return m.Screen->GetOrLoadWindow(); }

    void OpenInternal() override {
        if (!m.Look->IsNewLook()) return;
        View().Show();
        // The callback holds a bare this, so both the subscription and the running choice are tied
        // to WhileOpen.
        WhileOpen += View().ModeFilterButton->OnSinglePressEvent.Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(ChooseMode(WhileOpen.Token())); });
        Load();
    }
    void CloseInternal() override {
        // WindowView() may give null, as when the earlier look kept the window from being loaded.
        // View() would load it just to hide it.
        if (ProfileBattleHistoryView* const view = m.Screen->WindowView()) view->Hide();
        IsPrepared = false;
    }

    void Load() {
        // ModeFilter must be a valid index into kFilters, 0 to 4.
        const auto& [mode, name] = kFilters[m.Chosen->ModeFilter];
        SetLocalizedText(*View().ModeFilterName, name);
        // The callback copies the service and the mode, so later pages keep to the mode with which
        // this list began, even if ModeFilter changes meanwhile. Watched is taken out as it is
        // handed over: the first load after a replay gets the battle's id, the next one gets null.
        View().Battles->Begin({.Ask =
                                   [messages = m.Messages, mode](int page, CancellationToken token) {
                                       return AskForPage(messages, mode, page, std::move(token));
                                   },
                               .Parameters = {{CEParamNameI::BattleType, static_cast<int>(mode)}}},
                              std::exchange(m.Chosen->Watched, nullptr));
    }
    // Static, with its parameters by value, so that a suspended request depends neither on the
    // layer nor on the callback that started it.
    static Task<List<Ref<PublicBattleHistory>>> AskForPage(
        std::shared_ptr<net::IServerMessagesService> messages, MissionPlayersConfigEnum mode, int page,
        CancellationToken token) {
        const auto request = New<BattleHistoryFilteredListRequest>();
        request->MissionPlayersConfigEnum = mode;
        request->Page = page;
        const auto answer = co_await messages->Ask(request, std::move(token));
        // A refusal is thrown, so it can't be mistaken for an empty page.
        MessageHelper::ThrowIfNotConfirmed(*answer);
        co_return answer->BattleHistories;
    }

    /// The mode that is chosen already loads the list anew.
    Task<> ChooseMode(CancellationToken token) {
        lobby::Selection selection{.Title = Ids::MODE_SELECTION, .Selected = m.Chosen->ModeFilter};
        // Options are added in table order, which makes the returned index valid for kFilters. The
        // label is a function, so its text is looked up when the window asks for it.
        for (const ModeFilterData& filter : kFilters)
            selection.Options.push_back({[name = filter.ModeName] { return Localized(name); },
                                         lobby::PictureOfMode(filter.ModeType)});
        const auto chosen = co_await m.FilterWindow->SelectAsync(std::move(selection), std::move(token));
        // Without a choice both the stored mode and the list stay as they are.
        if (!chosen) co_return;
        // This must precede Load(), which reads the mode from the model.
        m.Chosen->ModeFilter = *chosen;
        Load();
    }

    const Needs m;
};

/// Brings a player who has watched a replay back to the battles, where it was chosen. Who found it by a
/// search comes back to the settings.
class ReturnToBattles final : public DisposableWithCts {
 public:
    ReturnToBattles(std::shared_ptr<PersistentMainReadyToActModel> readyToAct,
                    std::shared_ptr<PersistentReplaySubReopenData> search,
                    std::shared_ptr<profile::ProfileClientRemoteUtils> look,
                    std::shared_ptr<ScreenDispatcher> screens) {
        // After a search NeedReopen is set, and this class then leaves the way back to others.
        if (ClientMainContext::Session.MainStartMode != MainStartMode::FromBattleReplay || search->NeedReopen)
            return;
        const auto open = [look = std::move(look), screens = std::move(screens), isDue = true]() mutable {
            // The callback may run again when the data is ready anew, but the player is moved once
            // at most. The flag is used up before the look is checked, so a first call in the
            // earlier look spends it too.
            if (std::exchange(isDue, false) && look->IsNewLook())
                screens->GoTo({LocationType::ProfileBattleHistory});
        };
        SubscribeToAllDataReady(open, Cts.Token(), readyToAct);
    }
};

}  // namespace

void UseHistorySection(Container& scene, const frame::UIMainContext& context) {
    BindViewLoader<ProfileBattleHistoryView>(scene, "History/Screen", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<ModeFilterWindow>().NonLazy();
    scene.BindInterfacesAndSelfTo<BattleHistoryScreenUILayer>().NonLazy();
    // The constructor does all the work of ReturnToBattles and nothing here asks for it, so it has
    // to be created eagerly.
    scene.BindInterfacesTo<ReturnToBattles>().NonLazy();
}

void UseHistory(Container& scene, const frame::UIMainContext& context) {
    scene.BindInterfacesAndSelfTo<BattleHistoryRepository>();
    UseReplayWindow(scene);
    UseHistorySection(scene, context);
}

}  // namespace zarn::history
