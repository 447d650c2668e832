/*
 * Reads the chat's conversations from one JSON file and finds the translation of a phrase.
 * Phrasebook keeps what ReadConversations returned when it was made, and each Translate searches
 * it from the start.
 */
#include "server/content/Conversation.h"

#include <algorithm>
#include <ranges>

#include "server/content/Content.h"
#include "server/content/reading/ContentFiles.h"

namespace zarn::server {

std::vector<Conversation> ReadConversations(const Content& content) {
    const std::string file = content.Folder() + "/texts/Conversation.json";
    const JSON json = ReadContentFile(file);
    std::vector<Conversation> conversations;
    try {
        for (const JSON& phrases : json) {
            Conversation& conversation = conversations.emplace_back();
            for (const JSON& phrase : phrases)
                conversation.push_back({phrase.at("By"), phrase.at("Texts").get<decltype(Phrase::Texts)>()});
        }
    } catch (const JSON::exception& failure) {
        // A missing "By" or a value of the wrong type ends up here, and the name of the file is
        // put before the message.
        throw ContentException(fmt::format("{}: {}", file, failure.what()));
    }
    return conversations;
}

std::string Phrasebook::Translate(const std::string& text, std::string_view languageCode) const {
    for (const Phrase& phrase : m_conversations | std::views::join) {
        const bool isIt =
            std::ranges::any_of(phrase.Texts, [&](const auto& entry) { return entry.second == text; });
        // A phrase that matches but lacks the language does not end the search, since a later one
        // with the same text may have it.
        if (const auto found = phrase.Texts.find(languageCode); isIt && found != phrase.Texts.end())
            return found->second;
    }
    return "";
}

}  // namespace zarn::server
