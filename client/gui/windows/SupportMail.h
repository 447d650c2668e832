#pragma once
#include <string>
#include <string_view>

/// The e-mail that the support button of an error dialog begins for the player.
namespace zarn::SupportMail {

/// A setting of the build.
inline constexpr const char* SUPPORT_EMAIL = "support@zarn.invalid";

/// A "mailto:" link.
std::string GetSupportURL(std::string_view header, std::string_view body);
/// With the code in the subject, and what support needs to know in the body.
std::string LinkFor(std::string_view errorId);

}  // namespace zarn::SupportMail
