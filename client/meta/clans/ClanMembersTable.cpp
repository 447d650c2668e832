/*
 * Draws a table of clan members and keeps it in step with its data and the chosen sorting.
 * ShowMembers stores the shared list and the columns and subscribes to both sources. A redraw runs
 * through ShowRows, which sorts the shared list in place and has ShowRow fill a pooled row for
 * each account. Subscriptions live in two periods: m_whileShown lasts until the list is replaced
 * or cleared, m_presses is begun anew with each redraw and tied to the first by its token.
 */
#include "client/meta/clans/ClanMembersTable.h"

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PressMeaning.h"
#include "platform/ui/text/TextTags.h"
#include "shared/protocol/friends/AccountLookupMessages.h"

namespace zarn::clans {
namespace {

const TemplateClass<ClanParticipantsItemView> kMemberView;
const TemplateClass<TableClanParticipantsView> kTableView;

/// Empty for a member who is online.
std::string LastOnlineText(const UIAccountItemData& member, DateTime now) {
    if (member.OnlineStatus == OnlineFriendsEnum::ONLINE) return {};
    const TimeSpan elapsed = now - member.LastLogin;
    // Exactly one hour already lands here. At 59 minutes the text is "<" with the localized hour
    // for 1, escaped because a bare "<" could be read as the start of a tag.
    if (elapsed >= std::chrono::hours(1)) return GUIUtils::FormatLocalizedTime1Component(elapsed);
    return EscapeTags("<" + Localized(LocalizationStringIds::HOUR_0, 1));
}

}  // namespace

void ClanAccountItemView::ShowAccount(const UIAccountItemData& player,
                                      const RatingViewProvider& ratings) const {
    PressMeaning::Set(*this, player.PublicAccount->Id);
    m_nickname->SetNickname(player.Nickname(), player.IsPremium());
    m_avatar->SetAvatarAndFrame(player.AvatarData);
    m_clanName->SetClanName(player.ClanName());
    ratings.Build(player.DarkFactionData.Rating.value_or(0), FactionEnum::DARK, *m_darkRating);
    ratings.Build(player.LightFactionData.Rating.value_or(0), FactionEnum::LIGHT, *m_lightRating);
}

void ClanParticipantsItemView::SetPlayerOnline(std::string_view lastOnlineText) const {
    m_isOnline->SetActive(lastOnlineText.empty());
    m_lastOnlineText->Object().SetActive(!lastOnlineText.empty());
    m_lastOnlineText->SetText(lastOnlineText);
}

void TableClanParticipantsView::ShowMembers(std::shared_ptr<ClanParticipantsData> members, Columns columns) {
    // Must come before the new values: it ends the subscriptions to the previous list and clears
    // m_members.
    ClearItems();
    m_members = std::move(members);
    m_columns = std::move(columns);
    m_columnOnline->SetActive(m_columns.Online);
    m_columnKick->SetActive(m_columns.Kick != nullptr);
    RecalculateLayoutsAround(*m_columnOnline);
    m_whileShown.BeginAnew();
    m_whileShown += m_members->ClanParticipantsChanged.Subscribe([this] { ShowRows(); });
    m_whileShown += m_sortingButtons->Sorting().Subscribe([this](const auto&) { ShowRows(); });
}

void TableClanParticipantsView::ClearItems() {
    // Ends first, so that no event can reach ShowRows, which uses m_members without a check, once
    // the pointer is null.
    m_whileShown.End();
    m_members = nullptr;
    // Rows are only hidden. They stay in m_rows as the pool for the next list.
    for (const Live<ClanParticipantsItemView>& row : m_rows) row->Hide();
    m_list->SetScrolled(Vector2(0));
}

void TableClanParticipantsView::Localize() {
    // The language may change while no list is shown.
    if (!m_members) return;
    for (const AccountItemDataPtr& member : m_members->ClanParticipants) m.Localizing->Localize(*member);
    ShowRows();
}

void TableClanParticipantsView::ShowRows() {
    const auto [criteria, direction] = m_sortingButtons->Sorting().Value();
    // Pooled rows may now serve other members. Handlers left from the last redraw would open the
    // profile of, or exclude, the account that the row showed before.
    m_presses.BeginAnew({m_whileShown.Token()});
    ShowAccountsSorted("Clans/Member", m_members->ClanParticipants,
                       m.Sorting->GetComparison(criteria, direction), m_rows, m_list->Content(),
                       [this](const AccountItemDataPtr& member, const ClanParticipantsItemView& row) {
                           ShowRow(member, row);
                       });
}

void TableClanParticipantsView::ShowRow(const AccountItemDataPtr& member,
                                        const ClanParticipantsItemView& row) {
    const Ref<PublicAccount>& account = member->PublicAccount;
    row.ShowAccount(*member, *m.Ratings);
    row.OnlinePanel->SetActive(m_columns.Online);
    row.SetPlayerOnline(LastOnlineText(*member, m.Time->GetDateTimeNow()));
    row.KickPanel->SetActive(m_columns.Kick != nullptr);
    // The leader's row keeps the panel and loses just the button.
    row.KickButton->Object().SetActive(account->Id != m_columns.LeaderId);
    m_presses += row.Button().OnSinglePressEvent.Subscribe([this, id = account->Id] {
        if (m.Profiles) m.Profiles->ShowProfile(id);
    });
    m_presses += row.KickButton->OnSinglePressEvent.Subscribe([this, account] { m_columns.Kick(account); });
}

}  // namespace zarn::clans
