#include "client/meta/chat/ChatUtils.h"

#include <unicode/uchar.h>

#include "core/text/StringUtils.h"
#include "core/time/DateText.h"
#include "platform/values/Utf16.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn::chat {

std::string ChatUtils::NormalizeMessage(std::string_view text, char blank) {
    for (auto rest = text; !rest.empty() && u_isUWhiteSpace(static_cast<UChar32>(TakeCodePoint(rest)));)
        text = rest;
    std::string result;
    bool isSeparated = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char character = text[i];
        if (character == ' ' || character == '\t') {
            if (!std::exchange(isSeparated, true)) result += blank;
        } else if (character == '\r' || character == '\n') {
            if (isSeparated || i + 1 == text.size()) continue;
            result += character;
            isSeparated = true;
        } else {
            result += character;
            isSeparated = false;
        }
    }
    return Utf16Substring(result, 0, MAX_MESSAGE_LENGTH);
}

bool ChatUtils::CheckMessage(std::string_view message) { return !StringUtils::IsBlank(message); }

std::string ChatUtils::GetAppealStr(std::string_view appealUserName) {
    return std::string(appealUserName) + ", ";
}

bool ChatUtils::IsAppealMessage(std::string_view appealUserName, std::string_view message) {
    return message.starts_with(GetAppealStr(appealUserName));
}

std::string ChatUtils::GetPureMessage(std::string message) {
    for (const std::string_view tag : {"<noparse>", "</noparse>"}) {
        for (std::size_t at; (at = message.find(tag)) != message.npos;) message.erase(at, tag.size());
    }
    return message;
}

std::string ChatUtils::GetDateTimeStr(DateTime time, DateTime now) {
    const Calendar today(now);
    if (Calendar(time).Date.year() < today.Date.year()) return FormatDate(time, "MM.dd.yyyy HH:mm");
    const DateTime midnight = now - today.Time.to_duration();
    return FormatDate(time, time > midnight ? "HH:mm" : "dd.MM HH:mm");
}

int ChatUtils::GetUserOrder(const PublicAccount& account) {
    int order = 0;
    for (const auto& place : {account.AccountDarkFactionInfo, account.AccountLightFactionInfo}) {
        if (place && place->Division && place->League)
            order = std::max(order, place->Division->Number + place->League->LeagueNumber);
    }
    return order;
}

}  // namespace zarn::chat
