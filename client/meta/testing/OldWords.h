#pragma once
#include <set>
#include <string>
#include <vector>

namespace zarn {

namespace server {
class GameServer;
}

/// Finds what on the screen does not follow a change of language. Made before the change.
class OldWords {
 public:
    OldWords() : m_before(WordsOfLanguage()) {}

    /// "Object: text" of each label with a word that only the language before had. What players have written
    /// is nobody's language, and what passes by or covers all else stays as it is.
    std::vector<std::string> OnScreen(const std::vector<std::string>& written) const;

 private:
    static const std::set<std::string>& WordsOfLanguage();

    const std::set<std::string>& m_before;
};

/// The names of players and clans, and what clans say of themselves; the longest first.
std::vector<std::string> WrittenByPlayers(server::GameServer& server);

}  // namespace zarn
