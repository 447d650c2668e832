/*
 * Shows the player's own clan as a section, with its common details, its statistics and a leave
 * button. Preparation forces a request for the extended clan data; opening then waits for leagues
 * and clan, and ShowClan fills the view from them. What belongs to the open section hangs on
 * WhileOpen, what belongs to the clan on show hangs on m_clan, and requests that may outlast a
 * closing take their token from End. Leaving goes through the exit service directly, or through
 * the captcha for a player who has the right to dismiss the clan.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/meta/captcha/CaptchaConfirmDialog.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/ClanInfoViews.h"
#include "client/meta/clans/ClanMembership.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/clans/PlayerClanSection.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

class PlayerClanInfoSectionView final : public UIElement {
 public:
    Part<ClanCommonInfoView> CommonInfo{this, "CommonInfo"};
    Part<ClanStatisticsView> Statistics{this, "Statistics"};
    Part<UIButton> ClanLeaveButton{this, "Leave"};
};
const TemplateClass<PlayerClanInfoSectionView> kSectionView;

/// The player's own clan. Its leader changes it here, and dismisses it as its last member.
class PlayerClanInfoSectionUILayer final : public AbstractPlayerClanSubSectionUILayer, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<PlayerClanInfoSectionView> View;
        std::shared_ptr<PersistentPlayerClanRepository> Clan;
        std::shared_ptr<PlayerExtendedPublicClanService> Details;
        std::shared_ptr<ClanPermissionsService> Permissions;
        std::shared_ptr<ClanCommonInfoFiller> Filler;
        std::shared_ptr<ClanExitUIService> Exit;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<captcha::CaptchaConfirmDialogWindowUIService> Captcha;
        std::shared_ptr<MainClanEditUIService> Editing;
        Optional<IProfileShowDataService> Profiles;
    };

    PlayerClanInfoSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : AbstractPlayerClanSubSectionUILayer(
              std::move(frame), LocationType::PlayerClanInfo,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::PlayerClan}),
          m(std::move(needs)) {}

    void Localize() override {
        if (IsShown() && m.Clan->IsPlayerInClan())
            m.Filler->LocalizeClanInfo(*m.Clan->GetClientPlayerClan(), *m.View->CommonInfo);
    }

 private:
    // The token passed in is left aside for that of End, so closing the section during the request
    // does not cancel it; destroying the layer does.
    Task<> PrepareInternalAsync(CancellationToken) override {
        return m.Details->ForceRequestPlayerClientClanWithExtendedInfo(End.Token());
    }

    void OpenInternal() override {
        m.View->Show();
        const ClanCommonInfoView& info = *m.View->CommonInfo;
        info.Scroll->SetScrolled({0, 0});
        WhileOpen += SubscribeToAllDataReady([this] { ShowClan(); }, m.Leagues, m.Clan);
        WhileOpen += info.OpenLeaderProfileButton->OnSinglePressEvent.Subscribe([this] { ShowLeader(); });
        WhileOpen += info.ClanEditButton->OnSinglePressEvent.Subscribe([this] {
            // The right to edit is not checked here: ShowEditClanWindow does that and returns
            // silently without it.
            if (!m.Blocker->CheckIfActionIsBlockedWithFeedback()) m.Editing->ShowEditClanWindow();
        });
        WhileOpen += m.View->ClanLeaveButton->OnSinglePressEvent.Subscribe([this] { Leave(); });
    }
    void CloseInternal() override {
        m.View->Statistics->ClearPlates();
        m.View->Hide();
        // The base clears IsPrepared. Without this call the next opening would not know that the
        // clan has to be requested again.
        AbstractPlayerClanSubSectionUILayer::CloseInternal();
    }

    void ShowClan() {
        const auto clan = m.Clan->GetClientPlayerClan();
        if (!clan) return;
        m.Filler->FillClanInfo(*clan, *m.View->CommonInfo, m.Permissions->IsPlayerIsClanLeader());
        m_clan.BeginAnew();
        // The lambda holds a reference to the clan and no share in it. Its subscription therefore
        // sits in m_clan, which ends with the section and begins anew at each run of ShowClan. The
        // leave button gets its state only from here.
        m_clan += clan->ParticipantsAmount.Subscribe([this, &clan = *clan](int count) {
            m.View->CommonInfo->SetClanParticipantsCount(clan);
            UpdateLeaveButton(count);
        });
        TaskUtils::HVForgetWithCancelling(ShowStatistics(m_clan.Token()));
    }

    /// What could not be loaded before is asked for once more.
    Task<> ShowStatistics(CancellationToken token) {
        if (!m.Clan->IsClientClanContainsExtendedInfo())
            co_await m.Details->RequestPlayerClientPublicClanWithExtendedInfo(token);
        // The section may have closed, or ShowClan run again, during the request. Throwing here
        // keeps an outdated run from filling the statistics.
        token.ThrowIfCancellationRequested();
        // The clan is fetched again after the wait instead of being passed in, since it may have
        // been replaced or be gone by now.
        if (const auto clan = m.Clan->GetClientPlayerClanSafe()) m.View->Statistics->ShowClan(*clan);
    }

    /// A leader stays until all others have gone.
    void UpdateLeaveButton(int membersCount) const {
        // With one member left, 1 < 2 lets even the leader go. With two, whoever holds DISMISS is
        // held back and shown the reason, while an ordinary member may still leave.
        const bool mayLeave = membersCount < 2 || !m.Permissions->CanDoClanAction(ClanActionEnum::DISMISS);
        GUIUtils::SetButtonInteractive(*m.View->ClanLeaveButton, mayLeave, Ids::LEADER_CAN_NOT_LEAVE_CLAN);
    }

    void ShowLeader() const {
        const auto clan = m.Clan->GetClientPlayerClanSafe();
        // Without a profile service, a clan or a known leader the press does nothing.
        if (m.Profiles && clan && clan->Leader) m.Profiles->ShowProfile(clan->Leader->Id);
    }

    void Leave() {
        if (m.Blocker->CheckIfActionIsBlockedWhenBattleStarting()) return;
        // DISMISS also decides what leaving means. UpdateLeaveButton lets its holder get here only
        // as the last member, so for that player leaving is dismissing.
        if (!m.Permissions->CanDoClanAction(ClanActionEnum::DISMISS))
            return TaskUtils::HVForgetWithCancelling(m.Exit->ExitClanWithConfirmationAsync(End.Token()));
        // The callback copies the service and the token and does not capture the layer, so it can
        // still run after the layer is gone. The token is cancelled by then.
        m.Captcha->Show(Ids::ARE_YOU_SURE_DISMISS_CLAN, [exit = m.Exit, token = End.Token()] {
            TaskUtils::HVForgetWithCancelling(exit->TryDismissClanAsync(token));
        });
    }

    const Needs m;
    // Nested in WhileOpen, so closing the section ends it too.
    Period m_clan{WhileOpen};
};

}  // namespace

void UsePlayerClanInfoSection(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<PlayerClanInfoSectionView>(scene, "Clans/InfoSection", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<PlayerClanInfoSectionUILayer>().NonLazy();
}

}  // namespace zarn::clans
