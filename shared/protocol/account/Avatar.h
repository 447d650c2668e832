#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

ENUM(AvatarTypeEnum, AVATAR_FRAME = 0, AVATAR_IMAGE = 1)

/// How a player comes to an element.
ENUM(AvatarAvailabilityEnum, AVAILABLE = 1, HIDDEN = 2, NOT_PURCHASABLE = 3, PURCHASABLE = 4, RANDOM = 8,
     RANDOM_ANY_FACTION = 9)

/// A picture or a frame; one of each makes an avatar.
struct AvatarElement : Entity {
    RECORD_CLASS(AvatarElement)
    AvatarTypeEnum Type{};
    Text Sprite;
    RarityEnum Rarity = RarityEnum::NORMAL;
    FactionEnum Faction = FactionEnum::NONE;

    int Name{};  // of the localized text
    Text Description;
    Text Hint;  // for players who do not have it yet

    AvatarAvailabilityEnum AvailabilityType = AvatarAvailabilityEnum::HIDDEN;
    int FeatureToggle{};  // the common feature that must be on
    bool Purchase{};
    bool CanBeInBattlePass{};

    bool Random() const {
        return AvailabilityType == AvatarAvailabilityEnum::RANDOM ||
               AvailabilityType == AvatarAvailabilityEnum::RANDOM_ANY_FACTION;
    }
};

/// What an account wears.
struct AccountAvatar : IObject {
    RECORD_CLASS(AccountAvatar)
    Ref<AvatarElement> AvatarImage;
    Ref<AvatarElement> AvatarFrame;
    List<Ref<AvatarElement>> AvailableAvatarElements;
};

/// What the player owns.
struct AvailableAvatars : IObject {
    RECORD_CLASS(AvailableAvatars)
    List<Ref<AvatarElement>> AvailableAvatarElements;

    AvailableAvatars() = default;
    explicit AvailableAvatars(List<Ref<AvatarElement>> elements)
        : AvailableAvatarElements(std::move(elements)) {}
};

/// Puts an element on.
struct ChangeAvatarElementRequest : Message {
    RECORD_CLASS(ChangeAvatarElementRequest)
    using Answer = struct ChangeAvatarElementAnswer;
    Ref<zarn::AvatarElement> AvatarElement;
};

struct ChangeAvatarElementAnswer : ConfirmationMessage {
    RECORD_CLASS(ChangeAvatarElementAnswer)
    Ref<AvatarElement> AvatarImage;
    Ref<AvatarElement> AvatarFrame;
};

struct BuyAvatarElementRequest : Message {
    RECORD_CLASS(BuyAvatarElementRequest)
    using Answer = struct BuyAvatarElementAnswer;
    Ref<zarn::AvatarElement> AvatarElement;
};

struct BuyAvatarElementAnswer : ConfirmationMessage {
    RECORD_CLASS(BuyAvatarElementAnswer)
    STATUSES(STATUS_NOT_ENOUGH_MONEY = 1, STATUS_STRANGE_REQUEST_DATA = 2)

    Ref<zarn::AvatarElement> AvatarElement;
};

}  // namespace zarn
