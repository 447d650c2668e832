/*
 * Fills the profile page for the player's own account or for another's.
 * ProfilePageController::Open ends what the page before had started and sets the panel by whose
 * account it is. Then it either subscribes the views to the player's own data, or writes the
 * other's data once and keeps asking for the online status. The subscriptions and the token of
 * that asking belong to m_open.
 */
#include "client/meta/profile/ProfilePanels.h"

#include "client/app/config/ClientConfigurationStatic.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/utils/EntityUtils.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/people/AccountsRepositories.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/UIAccountItem.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/profile/OwnProfile.h"
#include "client/meta/profile/ProfileShowDataService.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/clans/Clan.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::profile {
namespace {

const TemplateClass<UIMainProfilePlayerInfoPanelView> kUIMainProfilePlayerInfoPanelView;
const TemplateClass<UIMainProfileLeagueView> kUIMainProfileLeagueView;
const TemplateClass<ProfilePageView> kProfilePageView;

/// The servers are asked much less often than that.
constexpr std::chrono::milliseconds kOnlineStatusInterval(
    ClientConfigurationStatic::REFRESH_ONLINE_STATUSES_INTERVAL_PROFILE_WINDOW);

}  // namespace

void UIMainProfilePlayerInfoPanelView::SetPrivateState(bool isPrivate) const {
    ChangeNameButton->Object().SetActive(isPrivate);
    ChangeAvatarButton->Object().SetActive(isPrivate);
}

PublicAccountSource& ProfilePageView::AccountSource() const {
    // The source has to be on the same object as the page view.
    return *Live(Object().GetComponent<PublicAccountSource>());
}

void ProfilePageController::Open(ProfilePageView& page, const ProfileWindowShowData& shown) {
    // Has to come first: the subscriptions and the status cycle of the page before would otherwise
    // go on writing into the views.
    m_open.BeginAnew();
    const Ref<PublicAccount>& account = shown.Account;
    const bool isOwn = EntityUtils::IsOurAccount(*account);
    const UIMainProfilePlayerInfoPanelView& panel = *page.PlayerInfoPanel;
    panel.SetPrivateState(isOwn);
    panel.OnlineIndicator->Activate();
    // ShowOtherPlayer writes the number only if SHOW_ACCOUNT_ID is on, so without this the one of
    // the player before could stay.
    panel.AccountIdText->SetText("");
    if (page.RelationsPanel) page.RelationsPanel->SetActive(!isOwn);
    page.AccountSource().PublicAccount = account;
    // Whether others are online is not known before the server has told.
    panel.OnlineIndicator->SetIsOnline(isOwn);
    // Readers of the source see the player as offline until the cycle has its first answer. On
    // one's own page no cycle runs, so this stays OFFLINE while the indicator shows online.
    page.AccountSource().OnlineStatus = OnlineFriendsEnum::OFFLINE;

    if (isOwn) {
        m.OwnPlayer->SubscribePlayerInfo(
            m_open, {*panel.Nickname, *panel.Avatar, *panel.ClanName, &*panel.ClanEmblem});
    } else {
        ShowOtherPlayer(*account, panel);
        // The cycle holds references to the views, so m_open has to end before they do.
        TaskUtils::HVForgetWithCancelling(OnlineStatusRefreshingCycle(account->Id, *panel.OnlineIndicator,
                                                                      page.AccountSource(), m_open.Token()));
    }
    m_open += panel.ClanName->ShowClanInfo.Subscribe([this, account] { ShowClanInfo(*account); });
    ShowLeague(*page.League->LightLeague, shown.LightDivision, shown.LightRating);
    ShowLeague(*page.League->DarkLeague, shown.DarkDivision, shown.DarkRating);
    // Comes last, when the name and the clan that decide the widths have been written.
    RecalculateLayoutsAround(panel.ClanName->Object());
}

void ProfilePageController::ShowClanInfo(const PublicAccount& account) const {
    // For one's own account the clan is looked up at the click, since the player may have joined
    // or left one after the page was opened. An id of 0 means no clan, and the click then opens
    // nothing.
    int clanId = account.Clan ? account.Clan->Id : 0;
    if (EntityUtils::IsOurAccount(account)) {
        const auto clan = m.Clan->GetClientPlayerClanSafe();
        clanId = clan ? clan->Id : 0;
    }
    if (clanId && m.ClanInfo)
        TaskUtils::HVForgetWithCancelling(m.ClanInfo->TryShowClanInfoWindowAsync(clanId));
}

void ProfilePageController::ShowOtherPlayer(const PublicAccount& account,
                                            const UIMainProfilePlayerInfoPanelView& panel) const {
    panel.Nickname->SetNickname(account.Name, account.Premium);
    panel.Avatar->SetAvatarAndFrame(m.Avatars->CreateAvatarViewData(account.AccountAvatar.get()));
    panel.ClanName->SetClanName(account.Clan ? account.Clan->Name.Str() : "");
    const std::optional<ClanEmblemViewData> emblem = m.Emblems->CreateClanEmblemViewData(account);
    panel.ClanEmblem->SetActive(emblem.has_value());
    if (emblem) panel.ClanEmblem->SetData(*emblem);
    if (m.Features->IsFeatureEnabled(CommonFeature::SHOW_ACCOUNT_ID))
        panel.AccountIdText->SetText(std::to_string(account.Id));
}

/// An account that the server does not know may have no division.
void ProfilePageController::ShowLeague(const UILeagueView& view, const Ref<Division>& division,
                                       int rating) const {
    // A missing division is shown as number 0. The icon and the name are set only from a division
    // that has a league.
    view.SetDivision(division ? division->Number : 0);
    view.SetRating(rating);
    if (!division || !division->League) return;
    const FactionViewData data = m.Factions->CreateFactionViewData(division, rating);
    view.SetLeagueIcon(data.LeagueIconBig);
    view.SetDivisionName(data.DivisionLocalizedName);
}

Task<> ProfilePageController::OnlineStatusRefreshingCycle(int accountId, UIAccountOnlineIndicator& indicator,
                                                          PublicAccountSource& source,
                                                          CancellationToken token) const {
    // The loop has no end of its own: cancelling the token ends it, by an exception that leaves
    // the coroutine.
    for (;;) {
        try {
            const OnlineFriendsEnum status = co_await m.OnlineStatuses->GetAsync(accountId, token);
            // An answer may arrive after the page has gone over to someone else, and would then
            // show one player's status on the page of another.
            token.ThrowIfCancellationRequested();
            indicator.SetIsOnline(status == OnlineFriendsEnum::ONLINE);
            source.OnlineStatus = status;
        } catch (const OperationCanceledException&) {
            // Leaves the loop if the page's own token was cancelled. If just the request was, the
            // cycle goes on and asks again after the delay.
            token.ThrowIfCancellationRequested();
        } catch (const std::exception&) {
            HVLogger::Exception("Can not update friends online statuses", std::current_exception());
        }
        // Stands outside the try, so that a failed request is followed by the full wait too and
        // not by another request at once.
        co_await Delay(kOnlineStatusInterval, token);
    }
}

}  // namespace zarn::profile
