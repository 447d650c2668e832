#pragma once
#include "platform/values/Enum.h"

namespace zarn {

/// How a step of connecting ended. Codes from 300 up are the server's refusals.
ENUM(ConnectorStateErrors, None = -1, Success = 0, Failed = 1, TimeoutExpired = 2, SocketError = 3,
     SerializationError = 4, InternetTroubles = 5, InternetProviderTroubles = 6, ConnectionBroken = 7,
     InternetRestored = 8, EstablishConnectionTimeoutExpired = 9, ConnectionNotEstablished = 10,
     ConnectionNotEstablishedAfterRedirection = 11, ConnectionNotEstablishedAfterSelectingServer = 12,
     RequestHasNotBeenSent = 13, ExpectedServerMessageWasNotReceived = 14, BadServerAnswer = 15,
     CryptographyInitializationFailed = 16, EmptySessionRestoreAttemptCountExceeded = 17,
     ViolatedNetworkProtocol = 18, ApplicationEventPause = 19, ApplicationEventResume = 20,
     ApplicationEventQuit = 21, CertificateError = 22, SocialProfileAuthenticationSkipped = 60,
     SocialProfileAuthenticationFailed = 61, SignInToSocialProfileTimeoutExpired = 62,
     LoadingResourceTroubles = 70, LoadingResourceTimeoutExpired = 71, LoadingResourceFailed = 72,
     LoadingResourceBadContent = 73, CacheResourceSerializationError = 74, CacheResourceBadContent = 75,
     BadResource = 76, LoadingAssetBundlesFailed = 77, InternetProviderReplaceResource = 78,
     PlayerServiceShutdown = 79, WaitingSynchronization = 80, ServiceUnavailable = 81, Denied = 300,
     DeniedByClientVersionTooOld = 304, DeniedByInappropriateSocialProfile = 306,
     DeniedByTokenIsInvalid = 307, DeniedByPinRejected = 308, DeniedByProfileAlreadyOnline = 309,
     DeniedBySessionWasNotFound = 310, DeniedByBattleSessionWasNotFound = 311,
     DeniedByExceptionOnServer = 312, DeniedByMainNetSessionBrokenTooLong = 313,
     DeniedByMainPauseTooLong = 314, DeniedByMainGameSessionIdleTooLong = 315,
     DeniedByMainSessionExpired = 316, DeniedByClientRelogined = 317, DeniedByServerWasRebooted = 318,
     DeniedByBattleNotStarted = 320, DeniedByBattleIdleTooLong = 321, DeniedByBattleTooLong = 322,
     DeniedByBattleFinished = 323, DeniedByClientMustBeInBattle = 324, DeniedByProtocolError = 325,
     DeniedByInappropriateSocialAuthCode = 326, DeniedByNetSessionTimeout = 327, DeniedByAccountBanned = 328,
     DeniedByIncorrectDataSet = 329, DeniedByInappropriateDataSet = 330, DeniedByHasNoRegisteredPs = 332,
     DeniedByHasNoPsForVersionAndDataset = 333, DeniedByLsCantAllowPsSession = 334,
     DeniedByFeatureUpdate = 335, DeniedByProfileInitializationError = 336, DeniedByClientBuildBanned = 337,
     DeniedByInapproriateDictionaryByStage = 338, DeniedByInapproriateOffersByStage = 339,
     DeniedByServerUnavailable = 340, DeniedByServerIsOnPrevention = 341)

}  // namespace zarn
