/*
 * Describes the letter types as records that the inbox messages carry: LetterInfo for the list,
 * Letter for the opened letter, and LetterButtonInfo for the entries of Letter's ButtonsInfo.
 * Products.h is included for the reward a Letter refers to. LetterInfo has no Description,
 * ButtonsInfo or Products, so these come only with the full Letter.
 */
#include "shared/protocol/inbox/Letter.h"

#include "shared/protocol/rewards/Products.h"

namespace zarn {

// Field numbers hold within one record only: Caption is 1 here but 2 in Letter, Id is 6 here but 8
// there, and IsSilent 8 and 12. A member added to both types therefore needs a free number looked
// up in each, and a list of fields cannot be copied from one to the other.
RECORD(LetterInfo, PlayerMessages, "com.holmvik.zarn.entities.inbox", 8027,
       {
           FIELD(1, Caption),
           FIELD(2, Category),
           FIELD(3, ConsumeStatus),
           FIELD(4, CreateTime),
           FIELD(5, ExpirationTime),
           FIELD(6, Id),
           FIELD(7, ReadStatus),
           FIELD(8, IsSilent),
           TEXT("LetterInfo{id=<Id>, readStatus=<ReadStatus>, consumeStatus=<ConsumeStatus>, "
                "createTime=<CreateTime>, expirationTime=<ExpirationTime>, category=<Category>, "
                "caption=<Caption>, isSilent=<IsSilent>}"),
       })

RECORD(LetterButtonInfo, PlayerMessages, "com.holmvik.zarn.entities.inbox", 8026,
       {
           FIELD(1, LabelName),
           FIELD(2, SpriteName),
           FIELD(3, Url),
           FIELD(4, BackgroundSpriteName),
           TEXT("LetterButtonInfo{url=<Url>, labelName=<LabelName>, spriteName=<SpriteName>, "
                "backgroundSpriteName=<BackgroundSpriteName>}"),
       })

RECORD(Letter, PlayerMessages, "com.holmvik.zarn.entities.inbox", 8025,
       {
           FIELD(1, ButtonsInfo),
           FIELD(2, Caption),
           FIELD(3, Category),
           FIELD(4, ConsumeStatus),
           FIELD(5, CreateTime),
           FIELD(6, Description),
           FIELD(7, ExpirationTime),
           FIELD(8, Id),
           FIELD(9, Products),
           FIELD(10, ReadStatus),
           FIELD(11, SpriteName),
           FIELD(12, IsSilent),
           TEXT("Letter{id=<Id>, readStatus=<ReadStatus>, consumeStatus=<ConsumeStatus>, "
                "createTime=<CreateTime>, expirationTime=<ExpirationTime>, category=<Category>, "
                "caption=<Caption>, description=<Description>, spriteName=<SpriteName>, "
                "buttonsInfo=<ButtonsInfo>, products=<Products>, isSilent=<IsSilent>}"),
       })

}  // namespace zarn
