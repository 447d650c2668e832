/*
 * Names the keys of the device's preferences, with one enum for each kind of value. The enum is
 * part of the choice of type: Setting<bool> takes a PrefKeysB, Setting<float> a PrefKeysF,
 * Setting<std::string> a PrefKeysS, and other types a PrefKeysI. A key put into the wrong enum
 * therefore does not compile there. In PrefKeysB the numbers jump from 25 for F2SelectPatrol to 27
 * for AutoSignInStatus, and the members after it count on from 28.
 */
#pragma once
#include "platform/values/Enum.h"

// What the client keeps on the device, by the kind of the value. A value is stored under the member's name:
// renaming a member loses it.

namespace zarn {

/// Texts.
ENUM(PrefKeysS, Duid, LoginToken, MagicWindowServerDescription, Suid, SocialUserName, SocialUserAvatar,
     DeviceToken, LastSuccessServerConfig, LastLoadedServerConfig, LastSuccessEventServiceAddress,
     LocaleFilename, LocaleFontName, BattleGroupsInfo, AppLastScene, CachedResources, PingHostsCache,
     BattleResumptionInfo, BattleActivityTime, BattleResumptionDynamic, CommonFeatures, ClientEventsCache,
     TipIds, FriendsReadRequestsIds, VisitedSections, VisitedSectionsWhenNoMissionWon,
     CachedScheduledRankedModes, CachedScheduledMatchingNotify, ShownOffers, LastMessageReceiveData,
     StoreCache, SalePresetsIds, AssetCatalogVersion, AssetCatalogCdnLink, ViewedAcademyMissions,
     ClientPrefix, LastActivityDateTime, ClientFeatureToggleTypes, FeaturePacks, InboxLettersStatus)

/// Whole numbers and members of enums.
ENUM(PrefKeysI, AccountIdLast, SocialPlatformType, FirstMissionState, FirstMissionId, FirstMissionResult,
     ABTest1, FractionId, LocaleId, LocaleZipped, LocaleVersion, AppLastStatus, NeedToRecheckCRC,
     BattleGraphicsLevel, SoundLevel, GraphicsFormat, GraphicsSize, DeviceCpuLevel, DeviceMemoryLevel,
     PoolSize, ZoomMax, ZoomMin, Dataset, CurrentBuildNumber, CurrentFaction, TargetFrameRate,
     AssetCatalogStage, InstanceTargetStage, ChatTextTranslationLanguage, ChatLanguage, LastSeenVprPointsDark,
     LastSeenVprPointsLight)

/// Switches.
ENUM(PrefKeysB, Shadows, Clouds, LockFps, SoundEffects, Music, Vibro, Notifications, PushUpgrade, PushLottery,
     PushPromo, PushRegular, CameraRotation, HighTemplates, DebugButtons, TermsAccepted, LaunchedBefore,
     DrawInterfaceLeft, DrawInterfaceRight, ShowEffectsIcons, ShowHeroAura, HideMarkers, AuthOfferShown,
     F2SelectFleet, F2SelectBombard, F2SelectHolding, F2SelectPatrol, AutoSignInStatus = 27,
     ResetLoginTokenOnAppStart, FirstMissionStarted, PushState, BPInfoButtonPressed, ArenaInfoButtonPressed,
     QuickMarkersButtonPressed, Weather, MoveUnitsToAllyBuildings)

/// Fractions.
ENUM(PrefKeysF, MusicVolume, SoundVolume)

namespace ClientPrefDefaultValues {

// The enums carry no defaults, so a reader that wants one has to pass it along with the key.
inline constexpr const char* LOGIN_TOKEN = "";
// An int, since FractionId is among the keys for whole numbers.
inline constexpr int FRACTION_ID = 0;
inline constexpr const char* CACHED_RESOURCES = "";

}  // namespace ClientPrefDefaultValues
}  // namespace zarn
