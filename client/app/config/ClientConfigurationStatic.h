/*
 * Gives the client its time limits, attempt counts and file names as compile-time constants, and
 * its starting addresses as variables. The constants are inline constexpr, so a new value reaches
 * a source file when that file is rebuilt. The variables are inline too, which makes each one a
 * single object shared by the whole program; they carry no lock, so they have to be set before
 * other threads read them.
 */
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/net/ServerAddress.h"

/// Limits and addresses of the whole client. Times are in milliseconds unless the name says otherwise.
namespace zarn::ClientConfigurationStatic {

// Downloads and uploads

inline constexpr int HTTP_REQUEST_RETRY_INTERVAL = 1000;
inline constexpr int HTTP_REQUEST_UPLOAD_TIMEOUT = 20'000;
inline constexpr int HTTP_REQUEST_UPLOAD_DURATION_INACTIVITY = 20'000;
inline constexpr int HTTP_RESPONSE_LOAD_TIMEOUT = 20'000;
inline constexpr int HTTP_RESPONSE_LOAD_DURATION_INACTIVITY = 20'000;
inline constexpr int DOWNLOADING_SMALL_DISPENSABLE_RESOURCE_TIMEOUT = 5000;
inline constexpr int DOWNLOADING_SMALL_RESOURCE_TIMEOUT = 15'000;
inline constexpr int DOWNLOADING_RESOURCE_TIMEOUT = 90'000;
inline constexpr int DOWNLOADING_RESOURCE_DURATION_INACTIVITY = 40'000;
inline constexpr int REDOWNLOADING_RESOURCE_INTERVAL = 0;
// Should both attempts use the full 90'000 with no interval between them, one resource costs 2 x
// 90'000 + 0 = 180'000, or three minutes.
inline constexpr int DOWNLOADING_RESOURCE_ATTEMPT_COUNT = 2;
// In seconds, unlike its neighbours: 60 here equals 60'000 there, so code that wants milliseconds
// must multiply by 1000 first.
inline constexpr int ASSET_CATALOG_DOWNLOAD_TIMEOUT_SECONDS = 60;
inline constexpr int LOAD_DICTIONARY_MILLISECONDS_TIMEOUT = 35'000;

// Battles

inline constexpr int BATTLE_LOGON_ATTEMPT_COUNT = 3;
inline constexpr int BATTLE_SESSION_RESTORE_ATTEMPT_COUNT = 3;
inline constexpr int BATTLE_SESSION_RESTORE_RESPONSE_TIMEOUT = 10'000;
inline constexpr int BATTLE_SEND_MESSAGE_TIMEOUT = 22'000;
// Ten seconds is less than half of the 22 for sending, and under a third of the 32 in
// MAIN_RECEIVE_MESSAGE_TIMEOUT.
inline constexpr int BATTLE_RECEIVE_MESSAGE_TIMEOUT_DEFAULT = 10'000;
// The two heartbeat limits differ by a factor of 15, fifteen seconds for PV_E against one for
// PV_P, so one cannot stand in for the other.
inline constexpr int BATTLE_PV_E_SOCKET_HEARTBEAT_TIMEOUT = 15'000;
inline constexpr int BATTLE_PV_P_SOCKET_HEARTBEAT_TIMEOUT = 1000;
inline constexpr int BATTLE_LOGOUT_TIMEOUT = 10'000;
inline constexpr int START_BATTLE_NOTIFICATION_PV_E_TIMEOUT = 30'000;
inline constexpr int START_BATTLE_NOTIFICATION_PV_P_TIMEOUT = 70'000;
inline constexpr int APPOINT_START_BATTLE_PV_E_TIMEOUT = 30'000;
inline constexpr int APPOINT_START_BATTLE_PV_P_TIMEOUT = 180'000;
inline constexpr int BATTLE_PAUSE_TIMEOUT = 120'000;

// Features

inline constexpr int SIGN_IN_TO_SOCIAL_PROFILE_DURATION_IN_MS = 60'000;
inline constexpr int XMPP_CLIENT_TIMEOUT_DEFAULT = 75'000;
inline constexpr int AUTH_TIMEOUT = 10'000;
inline constexpr int BILLING_RESPONSE_TIMEOUT = 40'000;
inline constexpr int REFRESH_ONLINE_STATUSES_INTERVAL_PROFILE_WINDOW = 500;
inline constexpr int TUTORIAL_AVAILABLE_DELAY = 1;
inline constexpr float TUTORIAL_FADEIN_SPEED = 0.5f;

// Connecting and restoring

inline constexpr int PING_HOST_TIMEOUT = 1000;
inline constexpr int CHECKING_INTERNET_AVAILABLE_TIMEOUT = 10'000;
// Zero is a real value here, no wait between tries, so code must not read it as a missing setting.
inline constexpr int RECONNECTION_INTERVAL = 0;
inline constexpr int CONNECT_TO_PRIVATE_SERVER_ATTEMPT_COUNT = 2;
inline constexpr int CONNECT_TO_PRIVATE_SERVER_AFTER_RETURN_FROM_BATTLE_ATTEMPT_COUNT = 2;
inline constexpr int ESTABLISH_CONNECTION_ATTEMPT_COUNT = 1;
inline constexpr int MAIN_SESSION_RESTORE_ATTEMPT_COUNT = 2;
inline constexpr int RETURN_FROM_BATTLE_ATTEMPT_COUNT = 1;
inline constexpr int ESTABLISH_CONNECTION_TIMEOUT = 10'000;
inline constexpr int SERVER_MESSAGES_SERVICE_RECEIVE_MESSAGE_TIMEOUT_AFTER_FORCE_RESTORE_SESSION = 10'000;
inline constexpr int SERVER_MESSAGES_SERVICE_MAX_SESSION_RESTORE_ATTEMPTS = 1;
inline constexpr std::int64_t ADDITIONAL_TIMEOUT_AFTER_APP_RESUME_OR_SESSION_RESTORED = 10'000;
inline constexpr int TIME_SYNC_REQUEST_COUNT = 3;
inline constexpr int PING_TIMEOUT = 5000;

// Messages and sessions

inline constexpr int SOCKET_RECEIVE_TIMEOUT = 15'000;
inline constexpr int MAIN_SEND_MESSAGE_TIMEOUT = 32'000;
inline constexpr int MAIN_RECEIVE_MESSAGE_TIMEOUT = 32'000;
// Three seconds longer than MAIN_RECEIVE_MESSAGE_TIMEOUT, 35'000 against 32'000; a change to
// either one shifts this gap.
inline constexpr int SERVER_MESSAGES_SERVICE_RECEIVE_MESSAGE_TIMEOUT_DEFAULT = 35'000;
inline constexpr int MAIN_SOCKET_HEARTBEAT_TIMEOUT = 12'000;
inline constexpr int RESPONSE_TIMEOUT = 30'000;
inline constexpr int RESPONSE_TIMEOUT_SHORT = 15'000;
inline constexpr int RESPONSE_TIMEOUT_INACTIVITY = 20'000;
inline constexpr int LONG_RESPONSE_TIMEOUT = 60'000;
inline constexpr int SYNC_SEND_REQUEST_TIMEOUT = 5000;
inline constexpr int CLIENT_UNLOCK_NOTIFICATION_TIMEOUT = 40'000;
inline constexpr int MAIN_PAUSE_TIMEOUT = 120'000;
// 14'300'000 ms are 14'300 s, or 3 hours 58 minutes 20 seconds. The value would fit an int, but
// the wider type keeps sums with it in 64 bits.
inline constexpr std::int64_t SESSION_INACTIVITY_TIMEOUT = 14'300'000;
inline constexpr int WAIT_BEFORE_RESEND_MESSAGE_AFTER_SERVICE_UNAVAILABLE = 1000;

inline constexpr bool SAVE_CURRENT_LANGUAGE = true;

// Lists of servers that come with the application

inline constexpr const char* GS_BUILTIN_FILE_PATH = "Config/";
// The names from here on already contain the folder. Putting GS_BUILTIN_FILE_PATH before this one
// would give "Config/Config/gs.dev".
inline constexpr const char* GS_BUILTIN_FILENAME_DEV = "Config/gs.dev";
inline constexpr const char* GS_BUILTIN_FILENAME_BALANCE = "Config/gs.balance";
inline constexpr const char* GS_BUILTIN_FILENAME_MR = "Config/gs.mr";
inline constexpr const char* GS_BUILTIN_FILENAME_MR2 = "Config/gs.mr2";
inline constexpr const char* GS_BUILTIN_FILENAME_PERFORMANCE = "Config/gs.performance";
inline constexpr const char* GS_BUILTIN_FILENAME_LOCAL = "Config/gs.local";

// Where the client begins. The program may put other addresses into the variables before it starts.

inline constexpr const char* GS_REMOTE_URL_DEV = "https://content-1.zarn.invalid/gs/gs.stable.xml";
inline constexpr const char* GS_REMOTE_URL_DEV_1 = "https://content-2.zarn.invalid/gs/gs.stable.xml";
// Starts with the two constants in this order. Replacing its contents leaves the constants as they
// are, so code that needs the current addresses has to read this list.
inline std::vector<std::string> GameServerRemoteUrls{GS_REMOTE_URL_DEV, GS_REMOTE_URL_DEV_1};
/// Whose login token is kept. Each server that is not the program's own has accounts of its own, and a name
/// here.
inline std::string AccountServer;
/// A public host that answers "/generate_204" and "/blank.html" without content.
inline std::string ConnectivityCheckHost = "http://connectivity.zarn.invalid";
/// Tried when no login service can be reached, to see what else can.
struct DiagnosticAddresses {
    // These are default member values, so the program can replace one address in DiagnosticPages
    // and keep the other three.
    std::string SearchEngine = "https://search.zarn.invalid/",
                Blank = "https://connectivity.zarn.invalid/blank.html",
                EventHost = "https://events.zarn.invalid/", Unencrypted = "http://connectivity.zarn.invalid/";
};
inline DiagnosticAddresses DiagnosticPages;
/// The event service until a login has named another one.
inline ServerAddressWithSecure EventServiceAddressDefault{ServerAddress("", "127.0.0.1", 20097, 20098),
                                                          false};

}  // namespace zarn::ClientConfigurationStatic
