#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters that any game would have.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    Success, IsFromCache, IsIgnored, IsExpected, IsDisposed, IsDone, IsSecure, IsWasAuthorized)
PARAM_NAMES(CEParamNameD,
    Time, ClientTime, InstallationDate)
PARAM_NAMES(CEParamNameF,
    ValueF, ProgressF, PositionY)
PARAM_NAMES(CEParamNameI,
    Attempt, ErrorCode, Amount, Size, FileSize, Count, Index, Value, Radius, ErrorLevel,
    LogEventFirstIndex, LogEventLastIndex, ErrorIndex, ExecutionTime, LengthMax, ObfuscationState,
    Version, ClientBuildNumber, TouchCount, CurrentRefreshRateRatio, UnlimitedRefreshRateRatio,
    MinRefreshRateRatio, StreamedBytes, AccountId, AccountIdLast, Tokens, LineCount, Ping, DiffTime,
    MemoryAvailable, MemoryTotal, MemoryThreshold, ServerImageNumber, ServerDeployNumber, Delay,
    TimeoutMs, OldValue, NewValue)
PARAM_NAMES(CEParamNameS,
    EventName, EventType, InstanceType, KeyName, ErrorId, LogMessage, LogMessageShort,
    StackTrace, Message, Text, Error, ErrorBody, Status, Results, Reason, Stage, Prev, Next, LoginToken,
    GameSessionId, MainSessionId, SessionId, ResponseHeaders, ServerAddress, LoadingStatus,
    LastReceivedMessageClass, LastSendedMessageClass, Scene, CurrentScene, CurrentThread, Source,
    Progress, Url, UrlShort, Resource, Filename, Pathname, Data, Class, MethodName, Property, Log,
    Delta, DistanceSqrS, ExpectedType, Link, LogHistory, ClientBuildType,
    ClientBundleVersion, CompatibilityVersion, CountryDevice, DeviceToken, OSVersion, Platform,
    SystemLanguage, GameLanguage, DeviceModel, Duid)
PARAM_NAMES(CEParamNameS,
    ParameterName, Adid, PushToken, TemplateName, SceneObjectName, AnalyticsDuid, Type, BattleId,
    Format, CommonFeatures, ErrorMessage, Domain, RegexPattern, EnumValueName, ComponentName, AppEvent)
// clang-format on

}  // namespace zarn
