#include "shared/protocol/economy/Ads.h"

#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn {

RECORD(AdsInfo, PlayerMessages, "com.holmvik.zarn.entities.ads", 8065,
       {
           FIELD(1, NextAdsAvailableDate),
           FIELD(2, RewardCount),
           TEXT("AdsInfo{nextAdsAvailableDate=<NextAdsAvailableDate>, rewardCount=<RewardCount>}"),
       })

RECORD(AdsShownRequest, PlayerMessages, "com.holmvik.zarn.messages.ads", 6052,
       {
           FIELD(1, AdsType),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ObjectId),
           FIELD(4, ServerSequenceNumber),
           DOMAINS(DomainEnum::ADS),
           TEXT("AdsShownRequest{adsType=<AdsType>, objectId=<ObjectId>}<Message>"),
       })

RECORD(AdsShownAnswer, PlayerMessages, "com.holmvik.zarn.messages.ads", 6053,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(AdsShownRequest),
           DOMAINS(DomainEnum::ADS),
           TEXT("AdsShownAnswer{}<ConfirmationMessage>"),
       })

RECORD(AdsUpdateNotification, PlayerMessages, "com.holmvik.zarn.messages.ads", 6054,
       {
           FIELD(1, AdsConfiguration),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::ADS),
           TEXT("AdsUpdateNotification{adsConfiguration=<AdsConfiguration>}<Message>"),
       })

}  // namespace zarn
