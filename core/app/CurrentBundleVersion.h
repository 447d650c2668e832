#pragma once

/// What this build is to servers, stores and reports.
namespace zarn::CurrentBundleVersion {

inline constexpr const char* BUNDLE_VERSION = "5.6.18";
inline constexpr int BUILD_NUMBER = 12654;
inline constexpr const char* BUILD_VERSION = "5.6.18.12654";
inline constexpr const char* VCS_NUMBER = "00000000";
inline constexpr int COMPATIBILITY_VERSION = 137;
inline constexpr const char* REMOTE_CATALOG_VERSION = "105";

}  // namespace zarn::CurrentBundleVersion
