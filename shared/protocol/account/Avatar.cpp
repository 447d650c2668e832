#include "shared/protocol/account/Avatar.h"

namespace zarn {

RECORD(AvatarElement, Meta, "com.holmvik.zarn.entities.avatar", 182,
       {
           FIELD(2, Sprite),
           FIELD(3, Type),
           FIELD(4, Purchase),
           FIELD(5, Name),
           FIELD(6, Description),
           FIELD(7, AvailabilityType),
           FIELD(8, CanBeInBattlePass),
           FIELD(9, Faction),
           FIELD(10, FeatureToggle),
           FIELD(11, Hint),
           FIELD(12, Rarity),
           TEXT("AvatarElement{type=<Type:enum>, sprite='<Sprite>', name=<Name>, "
                "purchase=<Purchase>, description=<Description>, rarity=<Rarity:enum>, "
                "faction=<Faction:enum>, hint='<Hint>', availabilityType=<AvailabilityType:enum>, "
                "featureToggle=<FeatureToggle>, canBeInBattlePass=<CanBeInBattlePass>} <Entity>"),
       })

RECORD(AccountAvatar, Entities, "com.holmvik.zarn.entities.account", 6002,
       {
           FIELD(1, AvailableAvatarElements),
           FIELD(2, AvatarFrame),
           FIELD(3, AvatarImage),
           TEXT("AccountAvatar{avatarImage=<AvatarImage:id>, avatarFrame=<AvatarFrame:id>, "
                "availableAvatarElements=<AvailableAvatarElements:id>}"),
       })

RECORD(AvailableAvatars, Entities, "com.holmvik.zarn.entities.account", 6021,
       {
           FIELD(1, AvailableAvatarElements),
           TEXT("AvailableAvatars{availableAvatarElements=<AvailableAvatarElements:id>}"),
       })

RECORD(ChangeAvatarElementRequest, PlayerMessages, "com.holmvik.zarn.messages.avatar", 1702,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, AvatarElement),
           TEXT("ChangeAvatarElementRequest{, avatarElement=<AvatarElement>} <Message>"),
       })

RECORD(ChangeAvatarElementAnswer, PlayerMessages, "com.holmvik.zarn.messages.avatar", 1703,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(4, AvatarFrame),
           FIELD(5, AvatarImage),
           FIELD(6, Status),
           ANSWERS(ChangeAvatarElementRequest),
           TEXT("ChangeAvatarElementAnswer{avatarImage=<AvatarImage>, avatarFrame=<AvatarFrame>} "
                "<ConfirmationMessage>"),
       })

RECORD(BuyAvatarElementRequest, PlayerMessages, "com.holmvik.zarn.messages.avatar", 1704,
       {
           FIELD(1, AvatarElement),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("BuyAvatarElementRequest{avatarElement=<AvatarElement>} <Message>"),
       })

RECORD(BuyAvatarElementAnswer, PlayerMessages, "com.holmvik.zarn.messages.avatar", 1705,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(4, AvatarElement),
           FIELD(5, Status),
           ANSWERS(BuyAvatarElementRequest),
           TEXT("BuyAvatarElementAnswer{avatarElement=<AvatarElement>} <ConfirmationMessage>"),
       })

}  // namespace zarn
