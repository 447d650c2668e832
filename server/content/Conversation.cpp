#include "server/content/Conversation.h"

#include <algorithm>

#include "server/content/Content.h"
#include "server/content/reading/ContentFiles.h"

namespace zarn::server {

std::vector<Phrase> ReadConversation(const Content& content) {
    const std::string file = content.Folder() + "/texts/Conversation.json";
    const JSON json = ReadContentFile(file);
    std::vector<Phrase> phrases;
    try {
        for (const JSON& phrase : json)
            phrases.push_back({phrase.at("By"), phrase.at("Texts").get<decltype(Phrase::Texts)>()});
    } catch (const JSON::exception& failure) {
        throw ContentException(fmt::format("{}: {}", file, failure.what()));
    }
    return phrases;
}

std::string Phrasebook::Translate(const std::string& text, std::string_view languageCode) const {
    for (const Phrase& phrase : m_phrases) {
        const bool isIt =
            std::ranges::any_of(phrase.Texts, [&](const auto& entry) { return entry.second == text; });
        if (const auto found = phrase.Texts.find(languageCode); isIt && found != phrase.Texts.end())
            return found->second;
    }
    return text;
}

}  // namespace zarn::server
