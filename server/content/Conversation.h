#pragma once
#include <map>
#include <string>
#include <vector>

namespace zarn::server {

class Content;

/// What a resident has written in the chat, by the codes of languages: "en".
struct Phrase {
    std::string By;
    std::map<std::string, std::string, std::less<>> Texts;
};
using Conversation = std::vector<Phrase>;
/// One for each day, in turn.
std::vector<Conversation> ReadConversations(const Content& content);

/// Knows those sentences in each of their languages.
class Phrasebook {
 public:
    explicit Phrasebook(const Content& content) : m_conversations(ReadConversations(content)) {}

    /// Nothing for any other text.
    std::string Translate(const std::string& text, std::string_view languageCode) const;

 private:
    const std::vector<Conversation> m_conversations;
};

}  // namespace zarn::server
