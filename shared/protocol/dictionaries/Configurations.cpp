#include "shared/protocol/dictionaries/Configurations.h"

#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/shop/BillingMessages.h"

namespace zarn {

RECORD(ClanConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8062,
       {
           FIELD(1, ClanCallCount),
           FIELD(2, ClanChangeNameCost),
           FIELD(3, ClanCreateCost),
           FIELD(4, ClanCreateDivision),
           FIELD(5, ClanJoinDivision),
           FIELD(6, DescriptionMaxLen),
           FIELD(7, NameMaxLen),
           FIELD(8, NameMinLen),
           FIELD(9, NameRegular),
           FIELD(10, CurrentCallCount),
           TEXT("ClanConfiguration{clanCreateCost=<ClanCreateCost>, "
                "clanChangeNameCost=<ClanChangeNameCost>, clanCreateDivision=<ClanCreateDivision>, "
                "clanJoinDivision=<ClanJoinDivision>, nameMaxLen=<NameMaxLen>, "
                "nameMinLen=<NameMinLen>, descriptionMaxLen=<DescriptionMaxLen>, "
                "clanCallCount=<ClanCallCount>, nameRegular= <NameRegular>, "
                "currentCallCount=<CurrentCallCount>}"),
       })

RECORD(MetaConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8017,
       {
           FIELD(2, NameMaxLength),
           FIELD(3, NameMinLength),
           FIELD(4, NameRegular),
           FIELD(5, Sku),
           TEXT("MetaConfiguration{nameMinLength=<NameMinLength>, nameMaxLength=<NameMaxLength>, "
                "nameRegular='<NameRegular>', sku=<Sku:size>}"),
       })

RECORD(AdsConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8064,
       {
           FIELD(1, AdsInfoByType),
           TEXT("AdsConfiguration{adsInfoByType=<AdsInfoByType>}"),
       })

RECORD(BillingConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8048,
       {
           FIELD(1, BillingButtons),
           TEXT("BillingConfiguration{billingButtons=<BillingButtons>}"),
       })

RECORD(DeviceQualityConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8014,
       {
           FIELD(1, DeviceCpuLevel),
           FIELD(2, DeviceMemoryLevel),
           FIELD(3, GraphicsFormat),
           FIELD(4, GraphicsSize),
           FIELD(5, PoolSize),
           FIELD(6, QualityLevel),
           FIELD(7, SoundLevel),
           FIELD(8, ZoomMax),
           FIELD(9, ZoomMin),
           TEXT("DeviceQualityConfiguration{qualityLevel=<QualityLevel>, soundLevel=<SoundLevel>, "
                "graphicsFormat=<GraphicsFormat>, graphicsSize=<GraphicsSize>, "
                "deviceCpuLevel=<DeviceCpuLevel>, deviceMemoryLevel=<DeviceMemoryLevel>, "
                "poolSize=<PoolSize>, zoomMin=<ZoomMin>, zoomMax=<ZoomMax>}"),
       })

RECORD(GroupMatchingIntervals, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8016,
       {
           FIELD(1, GroupMatchingAvailable),
           FIELD(2, GroupMatchingInterval),
           FIELD(3, GroupMatchingStart),
           FIELD(4, GroupMatchingNotify),
           TEXT("GroupMatchingIntervals{groupMatchingStart=<GroupMatchingStart>, "
                "groupMatchingInterval=<GroupMatchingInterval>, "
                "groupMatchingAvailable=<GroupMatchingAvailable>, "
                "groupMatchingNotify=<GroupMatchingNotify>}"),
       })

RECORD(GroupMatchingConfiguration, PlayerMessages, "com.holmvik.zarn.entities.configuration", 8015,
       {
           FIELD(1, GroupMatchingAvailable),
           FIELD(2, GroupMatchingInterval),
           FIELD(3, GroupMatchingStart),
           FIELD(4, GroupMatchingIntervalsMap),
           FIELD(5, GroupMatchingIntervalsMapByBattleType),
           TEXT("GroupMatchingConfiguration{groupMatchingIntervalsMapByBattleType="
                "<GroupMatchingIntervalsMapByBattleType>}"),
       })

}  // namespace zarn
