#pragma once
#include <string>
#include <string_view>

#include "shared/protocol/chat/ChatRecords.h"

namespace zarn {
struct PublicAccount;
}

/// What may be written in the chat, and how it reads.
namespace zarn::chat::ChatUtils {

/// Stands for an account that could not be asked for.
inline constexpr const char* DEFAULT_NAME = "Unknown";
/// In UTF-16 units: what the player is told, and where a text is cut.
inline constexpr int MAX_MESSAGE_DISPLAY_LENGTH = 300;
inline constexpr int MAX_MESSAGE_LENGTH = ChatPost::kLongestText;

/// Takes blanks off the front, makes one of several in a row, and cuts the rest.
std::string NormalizeMessage(std::string_view text, char blank = ' ');
bool CheckMessage(std::string_view message);

/// "Anna, " addresses Anna.
std::string GetAppealStr(std::string_view appealUserName);
bool IsAppealMessage(std::string_view appealUserName, std::string_view message);

/// Without the tags that keep a label from reading others.
std::string GetPureMessage(std::string message);

/// Both times are local. The day is left out for today's messages, and the year for this year's.
std::string GetDateTimeStr(DateTime time, DateTime now);

/// By divisions and leagues, of the better of the two armies.
int GetUserOrder(const PublicAccount& account);

}  // namespace zarn::chat::ChatUtils
