#pragma once
#include "client/gui/elements/UIElement.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/AccountsSorting.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/clans/ClanParticipants.h"
#include "client/texts/Localizators.h"
#include "core/tasks/Period.h"
#include "core/time/TimeSource.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::clans {

/// A player in the lists of a clan. The row itself is a button.
class ClanAccountItemView : public UIElement {
 public:
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void ShowAccount(const UIAccountItemData& player, const RatingViewProvider& ratings) const;

 private:
    Part<UINicknameView> m_nickname{this, "Nickname"};
    Part<UIAvatarView> m_avatar{this, "Avatar"};
    Part<UIClanNameView> m_clanName{this, "ClanName"};
    Part<UIAccountFactionInfoView> m_lightRating{this, "LightLeague"}, m_darkRating{this, "DarkLeague"};
};

/// FillRow for such rows, which it sorts first.
template <std::derived_from<ClanAccountItemView> Item>
void ShowAccountsSorted(const char* rowTemplate, std::vector<AccountItemDataPtr>& accounts,
                        const UIMainAccountsSortingService::Comparison& compare,
                        std::vector<Live<Item>>& pool, Transform& list, const auto& fill) {
    std::ranges::stable_sort(
        accounts, [&compare](const auto& one, const auto& other) { return compare(*one, *other) < 0; });
    FillRow(rowTemplate, accounts, pool, list, fill);
    // The names take what the columns leave of a row, whose width is known only now.
    if (!pool.empty()) RecalculateLayoutsAround(pool.front()->Object());
}

class ClanParticipantsItemView final : public ClanAccountItemView {
 public:
    Part<SceneObject> OnlinePanel{this, "OnlinePanel"}, KickPanel{this, "KickPanel"};
    Part<UIButton> KickButton{this, "Kick"};

    /// Without a text the member is online.
    void SetPlayerOnline(std::string_view lastOnlineText) const;

 private:
    Part<SceneObject> m_isOnline{this, "Online"};
    Part<TextLabel> m_lastOnlineText{this, "LastOnline"};
};

/// The members of a clan, sorted by the head that was pressed last. A press on a member opens the profile.
class TableClanParticipantsView final : public UIElement, public ILocalizable {
 public:
    struct Columns {
        bool Online = false;
        /// Where it is set, everybody but the leader can be excluded.
        std::function<void(const Ref<PublicAccount>&)> Kick;
        int LeaderId = 0;
    };

    struct Needs {
        std::shared_ptr<UIMainAccountsSortingService> Sorting;
        std::shared_ptr<RatingViewProvider> Ratings;
        std::shared_ptr<UIAccountDataLocalizeService> Localizing;
        std::shared_ptr<ITimeSource> Time;
        Optional<IProfileShowDataService> Profiles;
    };

    void Construct(Needs needs) { m = std::move(needs); }

    /// Follows them until it shows others, or none.
    void ShowMembers(std::shared_ptr<ClanParticipantsData> members, Columns columns);
    void ClearItems();
    void Localize() override;

 private:
    void ShowRows();
    void ShowRow(const AccountItemDataPtr& member, const ClanParticipantsItemView& row);

    Part<ScrollView> m_list{this, "List"};
    Part<UIMainAccountsSortingButtonsManager> m_sortingButtons{this, "Sorting"};
    Part<SceneObject> m_columnOnline{this, "OnlineColumn"}, m_columnKick{this, "KickColumn"};

    Needs m;
    std::shared_ptr<ClanParticipantsData> m_members;
    Columns m_columns;
    NotCopied<std::vector<Live<ClanParticipantsItemView>>> m_rows;
    NotCopied<Period> m_whileShown, m_presses;
};

}  // namespace zarn::clans
