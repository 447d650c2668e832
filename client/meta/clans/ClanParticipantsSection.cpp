/*
 * Shows the members of the player's clan as a section of their own and lets a player with the
 * right to do so exclude them. Preparation loads the clan's details and then its members into
 * ClanParticipantsService; opening takes them from there and hands them to the table with the
 * columns. A press on a row's kick button leads through a confirmation to the server. Once it
 * agrees, the member is removed from the service's list, whose event makes the table redraw
 * itself.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/clans/ClanPermissionsService.h"
#include "client/gui/errors/AnswerStatusErrorHandler.h"
#include "client/gui/layers/HiddenView.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/ClanMembersTable.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/clans/PlayerClanSection.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextTags.h"
#include "shared/protocol/clans/ClanMessages.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

constexpr std::uint16_t kNotExcluded = 16;

// Only the daily limit has a dialog of its own, with a second text that says when it resets.
AnswerStatusErrorHandler::ContentByAnswerStatus ExclusionDialogs() {
    return {{ClanExcludeAnswer::STATUS_CANT_EXCLUDE_TODAY_ANYMORE,
             {Ids::DAILY_EXCLUDE_LIMIT_HAS_EXCEEDED, Ids::LIMIT_WILL_RESET_TOMORROW, {}}}};
}

class ClanParticipantsScreenView final : public UIElement {
 public:
    Part<TableClanParticipantsView> Members{this, "Members"};
};
const TemplateClass<ClanParticipantsScreenView> kMembersScreenView;

/// The members of the player's clan. Its leader excludes them here.
class ClanParticipantsSectionUILayer final : public AbstractPlayerClanSubSectionUILayer {
 public:
    struct Needs {
        std::shared_ptr<ClanParticipantsScreenView> View;
        std::shared_ptr<ClanParticipantsService> Participants;
        std::shared_ptr<PersistentPlayerClanRepository> Clan;
        std::shared_ptr<PlayerExtendedPublicClanService> Details;
        std::shared_ptr<ClanPermissionsService> Permissions;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    // The error handler takes its dialogs from m, so m has to stay declared before
    // m_exclusionErrors.
    ClanParticipantsSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : AbstractPlayerClanSubSectionUILayer(
              std::move(frame), LocationType::PlayerClanParticipants,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::PlayerClan}),
          m(std::move(needs)),
          m_exclusionErrors(m.Dialogs, ExclusionDialogs()) {}

 private:
    Task<> PrepareInternalAsync(CancellationToken) override {
        // Both requests run under End's token; the one passed in is not used.
        const auto clan = co_await m.Details->RequestPlayerClientPublicClanWithExtendedInfo(End.Token());
        // Needs the clan's id, hence the order. Without a clan nothing is loaded, and OpenInternal
        // stops at its check.
        if (clan) co_await m.Participants->UpdateClanParticipantsInModelAsync(clan->Id, End.Token());
    }

    void OpenInternal() override {
        m.View->Show();
        const auto clan = m.Clan->GetClientPlayerClanSafe();
        // GetClanParticipantsByClanId throws for a clan that was not loaded, so this is settled
        // before the table is filled.
        if (!clan || !m.Participants->HasClanParticipants(clan->Id))
            return HVLogger::Error("ClanParticipantsSectionController::Open: Can't get ClanParticipantsData");
        TableClanParticipantsView::Columns columns{.Online = true};
        // Without the permission Kick stays empty, which is how the table knows to hide that
        // column. The leader's id matters just for the kick buttons, so it is set only here.
        if (m.Permissions->CanDoClanAction(ClanActionEnum::KICK_PARTICIPANT)) {
            columns.LeaderId = clan->Leader->Id;
            columns.Kick = [this, clanId = clan->Id](const Ref<PublicAccount>& member) {
                // A press handler cannot await, so the exclusion runs on as a task of its own.
                TaskUtils::HVForgetWithCancelling(ExcludeParticipantAsync(clanId, member));
            };
        }
        m.View->Members->ShowMembers(m.Participants->GetClanParticipantsByClanId(clan->Id),
                                     std::move(columns));
    }
    void CloseInternal() override {
        // Ends the table's subscriptions, so that later changes to the list do not redraw a hidden
        // view.
        m.View->Members->ClearItems();
        m.View->Hide();
        AbstractPlayerClanSubSectionUILayer::CloseInternal();
    }

    // Takes the account by value: the coroutine goes on after the press handler has returned, and
    // a redraw may meanwhile have dropped the handler that held it.
    Task<> ExcludeParticipantAsync(int clanId, Ref<PublicAccount> member) {
        // Checked before the question, so the player is not asked about something that cannot be
        // done now.
        if (m.Blocker->CheckIfActionIsBlockedWhenBattleStarting()) co_return;
        const CancellationToken token = End.Token();
        const std::string question = Localized(Ids::ARE_YOU_SURE_KICK_FROM_CLAN, EscapeTags(member->Name));
        if (co_await m.Dialogs->ShowConfirmationAsync(question, token) != UIDialogWindowResult::Ok) co_return;
        try {
            co_await m.Participants->ExcludeParticipantAsync(member->Id, token);
            // Reached only if the server agreed, as the call above throws on a refusal. It names
            // the clan that was open at the press, not whichever is current now.
            m.Participants->RemoveClanParticipantByAccountId(clanId, member->Id);
        } catch (const ServerNotConfirmedException& refusal) {
            // Handles refusals alone; other exceptions leave the coroutine and end up with
            // HVForgetWithCancelling.
            m_exclusionErrors.ShowDialogWindowByAnswerStatus(
                static_cast<std::uint16_t>(refusal.Status()), DomainEnum::CLANS,
                Ids::FAILED_TO_EXCLUDE_PLAYER_FROM_CLAN, kNotExcluded);
        }
    }

    const Needs m;
    const AnswerStatusErrorHandler m_exclusionErrors;
};

}  // namespace

void UseClanParticipantsSection(Container& scene, const frame::UIMainContext& context) {
    BindHiddenView<ClanParticipantsScreenView>(scene, "Clans/MembersSection", context.BottomLayerRoot);
    // Nothing here asks for the layer, so it is created eagerly instead of on first use.
    scene.BindInterfacesAndSelfTo<ClanParticipantsSectionUILayer>().NonLazy();
}

}  // namespace zarn::clans
