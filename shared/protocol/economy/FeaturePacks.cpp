#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn {

RECORD(FeaturePackType, Meta, "com.holmvik.zarn.entities.featurePack", 501,
       {
           FIELD(1, EffectType),
           FIELD(2, EffectValue),
           FIELD(3, ExpireDuration),
           FIELD(4, ExpireType),
           FIELD(6, VPRStepId),
           FIELD(7, Faction),
           FIELD(8, Vpr),
           TEXT("FeaturePackType{effectType=<EffectType:enum>, effectValue=<EffectValue>, "
                "expireType=<ExpireType:enum>, expireDuration=<ExpireDuration>, "
                "faction=<Faction:enum>, vpr=<Vpr>, vprStepId=<VPRStepId>} <Entity>"),
       })

RECORD(FeaturePackData, PlayerMessages, "com.holmvik.zarn.entities.feature", 8041,
       {
           FIELD(1, DurationLeft),
           FIELD(2, EffectType),
           FIELD(3, EffectValue),
           FIELD(4, ExpireDate),
           FIELD(5, ExpireType),
           FIELD(6, BeginTime),
           FIELD(7, CustomData),
           TEXT("FeaturePackData{effectType=<EffectType:enum>, effectValue=<EffectValue>, "
                "expireType=<ExpireType:enum>, expireDate=<ExpireDate>, beginTime=<BeginTime>, "
                "customData=<CustomData>}"),
       })

RECORD(SetAccountFeatures, PlayerMessages, "com.holmvik.zarn.messages.feature", 6003,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EnabledFeatures),
           FIELD(3, ServerSequenceNumber),
           TEXT("SetAccountFeatures{EnabledFeatures=<EnabledFeatures>}"),
       })

}  // namespace zarn
