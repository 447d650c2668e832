#pragma once
#include <memory>
#include <optional>

#include "client/gui/players/ClanEmblems.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn {

enum class OnlineFriendsEnum : int;

struct AvatarViewData {
    std::shared_ptr<const Sprite> AvatarIcon, AvatarFrame, AvatarFrameTop;
};

/// Where a player stands in the leagues of one faction.
struct FactionViewData {
    Ref<zarn::Division> Division;
    Text DivisionLocalizedName;
    std::optional<int> Rating;
    std::shared_ptr<const Sprite> LeagueIconBig, LeagueIconSmall;
};

/// What a player's row shows. Screens and rows share it.
struct UIAccountItemData {
    virtual ~UIAccountItemData() = default;

    Ref<zarn::PublicAccount> PublicAccount;
    OnlineFriendsEnum OnlineStatus{};
    DateTime LastLogin;
    std::optional<ClanEmblemViewData> ClanEmblemData;
    AvatarViewData AvatarData;
    FactionViewData LightFactionData, DarkFactionData;

    const Text& Nickname() const { return PublicAccount->Name; }
    bool IsPremium() const { return PublicAccount->Premium; }
    /// Absent without a clan.
    Text ClanName() const;
    /// For lists of players who can be invited; less than 0 where this one comes first.
    virtual int CompareByInviteStatus(const UIAccountItemData&) const { return 0; }
};

using AccountItemDataPtr = std::shared_ptr<UIAccountItemData>;

}  // namespace zarn
