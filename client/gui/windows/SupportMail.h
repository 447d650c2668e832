#pragma once
#include <string>
#include <string_view>

namespace zarn {

/// Takes reports in the game itself, in scenes that have a chat.
class ISupportChat {
 public:
    virtual ~ISupportChat() = default;

    /// Opens the chat with it; says whether that is possible now.
    virtual bool TryReport(std::string report) = 0;
};

}  // namespace zarn

/// The e-mail that the support button of an error dialog begins for the player.
namespace zarn::SupportMail {

/// A setting of the build.
inline constexpr const char* SUPPORT_EMAIL = "support@zarn.invalid";

/// A "mailto:" link.
std::string GetSupportURL(std::string_view header, std::string_view body);
/// With the code in the subject, and what support needs to know in the body.
std::string LinkFor(std::string_view errorId);
/// The same for the chat.
std::string ReportFor(std::string_view errorId);

}  // namespace zarn::SupportMail
