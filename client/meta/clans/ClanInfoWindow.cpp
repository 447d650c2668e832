/*
 * Shows one clan in a window and lets a player who has no clan call at it or withdraw the call.
 * Once the clan and the leagues are ready, ShowClan fills the common information, the statistics,
 * the call part and the open tab from the same clan data. Button presses go to the calling
 * service; when its task ends, or when the calls or the blocked time change, StateFor works out
 * the call part again. WhileOpen holds the subscriptions and gives the token for the tasks, so
 * both are bound to one opening.
 */
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/leagues/DivisionInfoExtendedService.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/ClanInfoViews.h"
#include "client/meta/clans/ClanMembersTable.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/clans/PlayerClanCalls.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;
using enum ClanCallButtonState;

class ClanInfoWindowView final : public OrderedWindowAbstract {
 public:
    Part<ClanCommonInfoView> CommonInfo{this, "CommonInfo"};
    Part<ClanCallView> CallView{this, "Call"};
    Part<ClanStatisticsView> Statistics{this, "Statistics"};
    Part<DynamicTabLayout> Tabs{this, "Tabs"};
    Part<TableClanParticipantsView> Members{this, "Members"};
};
const TemplateClass<ClanInfoWindowView> kWindowView;

/// Any clan, and the way into it for who has none.
class ClanInfoWindowUILayer final : public ViewWindowLayer<ClanInfoWindowView> {
 public:
    struct Services {
        std::shared_ptr<ClanInfoModel> Clan;
        std::shared_ptr<ClanCommonInfoFiller> Filler;
        std::shared_ptr<ClanParticipantsService> Participants;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<DivisionInfoExtendedService> Divisions;
        std::shared_ptr<PlayerClanCallsRepository> Calls;
        std::shared_ptr<PlayerClanCallsUIService> Calling;
        std::shared_ptr<PersistentPlayerClanRepository> PlayerClan;
        std::shared_ptr<PlayerClanCallBlockedTimeModel> BlockedTime;
        // May be absent; a press on the leader's button then does nothing.
        Optional<IProfileShowDataService> Profiles;
    };

    ClanInfoWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(
              needs,
              {.Location = LocationType::ClanInfoWindow, .CanBeDiscarded = true, .BlurBackground = true}),
          m(std::move(services)) {}

 private:
    // StateFor decides hint, colour and button in one go, so that the text always explains the
    // button beside it.
    struct CallState {
        std::string Hint;
        bool IsWarning;
        ClanCallButtonState Button;
    };

    // Dereferences without a check, so the model must already hold a clan; Localize tests IsReady
    // for that reason.
    const ClientPublicClan& Shown() const { return *m.Clan->ClientPublicClan(); }

    void OnOpening(ClanInfoWindowView& view) override {
        // Tabs come first, because ShowClan asks them for the active one.
        view.Tabs->BuildTabs(true);
        WhileOpen += SubscribeToAllDataReady([this] { ShowClan(); }, m.Clan, m.Leagues);
        WhileOpen += view.CommonInfo->OpenLeaderProfileButton->OnSinglePressEvent.Subscribe([this] {
            if (m.Profiles && Shown().Leader) m.Profiles->ShowProfile(Shown().Leader->Id);
        });
        WhileOpen += view.CallView->JoinToClanButton->OnSinglePressEvent.Subscribe([this] {
            // Taken at the press, so the request belongs to the opening in which the player
            // pressed.
            const CancellationToken token = WhileOpen.Token();
            TaskUtils::HVForgetWithCancelling(
                UpdateCallViewAfter(m.Calling->RequestClanCallAsync(Shown().Id, token), token));
        });
        WhileOpen += view.CallView->CancelCallButton->OnSinglePressEvent.Subscribe([this] {
            const CancellationToken token = WhileOpen.Token();
            TaskUtils::HVForgetWithCancelling(
                UpdateCallViewAfter(m.Calling->CancelClanCallWithConfirmed(Shown().Id, token), token));
        });
        WhileOpen += m.BlockedTime->CallsBlockedDateChanged.Subscribe([this] { UpdateCallView(); });
        WhileOpen += m.Calls->CallsUpdated.Subscribe([this] { UpdateCallView(); });
        WhileOpen += view.Tabs->TabChanged.Subscribe([this](const DynamicTab& tab) { ShowTab(&tab); });
    }
    void Localize() override {
        // A language change can come while the window is hidden or its clan still loads, and then
        // there is nothing to translate. The statistics are not touched here, as their view has
        // its own Localize.
        if (!IsShown() || !m.Clan->IsReady()) return;
        m.Filler->LocalizeClanInfo(Shown(), *WindowView().CommonInfo);
        UpdateCallView();
    }
    // ShowTab leaves the table alone where no participants are known, so rows kept from this clan
    // could otherwise stand under the next one.
    void OnClosing(ClanInfoWindowView& view) override { view.Members->ClearItems(); }

    void ShowClan() {
        const ClanInfoWindowView& view = WindowView();
        view.CommonInfo->Scroll->SetScrolled({0, 0});
        m.Filler->FillClanInfo(Shown(), *view.CommonInfo, /*showEditClanButton=*/false);
        view.Statistics->ShowClan(Shown());
        UpdateCallView();
        ShowTab(view.Tabs->ActiveTab().Value());
    }
    void ShowTab(const DynamicTab* tab) {
        // Without an active tab, on another tab, or before the participants are known, the table
        // stays as it is. The last test also guards the lookup by clan id below.
        if (!tab || tab->TabName != UIMainAccountsTabName::ClanParticipants ||
            !m.Participants->HasClanParticipants(Shown().Id))
            return;
        const auto own = m.PlayerClan->GetClientPlayerClanSafe();
        WindowView().Members->ShowMembers(m.Participants->GetClanParticipantsByClanId(Shown().Id),
                                          {.Online = own && own->Id == Shown().Id});
    }

    // If the press throws, the exception passes through the co_await and the call part is not
    // redrawn.
    Task<> UpdateCallViewAfter(Task<> press, CancellationToken token) {
        co_await std::move(press);
        token.ThrowIfCancellationRequested();
        UpdateCallView();
    }
    void UpdateCallView() { TaskUtils::HVForgetWithCancelling(SetButtonState(WhileOpen.Token())); }
    Task<> SetButtonState(CancellationToken token) {
        const ClanCallView& view = *WindowView().CallView;
        view.Object().SetActive(!m.PlayerClan->IsPlayerInClan());
        // For a member of a clan the part is hidden, so neither the repository nor StateFor is
        // asked.
        if (m.PlayerClan->IsPlayerInClan()) co_return;
        const int clanId = Shown().Id;
        const bool hasCalled = co_await m.Calls->HasCallInClanAsync(clanId, token);
        token.ThrowIfCancellationRequested();
        // The wait may outlast the clan it was begun for; an answer about clan 7 must not set the
        // button once clan 9 is shown.
        if (clanId != Shown().Id) co_return;
        const CallState state = StateFor(Shown(), hasCalled);
        view.SetCallHint(state.Hint, state.IsWarning);
        view.SwitchButton(state.Button);
        HVLogger::Info("Switched button state",
                       {{CEParamNameS::ClanCallButtonState, EnumText(state.Button)}});
    }
    CallState StateFor(const ClientPublicClan& clan, bool hasCalled) const {
        const auto unavailable = [](std::string reason) {
            return CallState{std::move(reason), true, UnavailableToJoin};
        };
        // The order of the tests matters: the first that applies gives the hint. A call already
        // made comes before all obstacles, so it can be withdrawn even if the clan has since
        // become full or raised its division.
        if (hasCalled) return {Localized(Ids::CALL_HAS_ALREADY_SUBMITTED), false, Cancel};
        const int division = clan.MinJoinDivision.Value();
        if (m.Leagues->IsPlayerDivisionLessThenMinimalDivision(division)) {
            const Text name = m.Divisions->TryGetDivisionLocalizedName(division);
            // A division without a name gives an empty hint, but the button stays unavailable.
            return unavailable(name.IsEmpty() ? "" : Localized(Ids::MINIMAL_DIVISION_DISCLAIMER, name.Str()));
        }
        if (!clan.AvailableToJoin.Value()) return unavailable(Localized(Ids::UNABLE_SUBMIT_CALL));
        if (clan.IsClanFull()) return unavailable(Localized(Ids::CLAN_FULL));
        if (clan.IsMaxCallsInClan.Value()) return unavailable(Localized(Ids::CLAN_CALLS_LIMIT_FULL));
        if (m.BlockedTime->GetLeftBlockedTime() > TimeSpan(0))
            return unavailable(GetLocalizedLeftBlockedTime(*m.BlockedTime));
        return {Localized(Ids::CLAN_JOIN_DISCLAIMER), false, AvailableToJoin};
    }

    const Services m;
};

}  // namespace

void UseClanInfoWindow(Container& scene) { BindWindow<ClanInfoWindowUILayer>(scene, "Clans/InfoWindow"); }

}  // namespace zarn::clans
