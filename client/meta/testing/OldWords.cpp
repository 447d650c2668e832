#include "client/meta/testing/OldWords.h"

#include <boost/algorithm/string/replace.hpp>

#include "client/gui/elements/UIHintRich.h"
#include "client/gui/widgets/SingleRewardWithDescriptionView.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/gui/windows/DevelopmentLabel.h"
#include "client/gui/windows/DialogWindowView.h"
#include "client/gui/windows/UIWaitingWindow.h"
#include "client/meta/chat/window/ChatMessageList.h"
#include "client/texts/Localization.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/text/TextLabel.h"
#include "server/game/Clans.h"
#include "server/game/GameServer.h"

namespace zarn {
namespace {

using Words = std::set<std::string>;

/// What stands between blanks, digits and signs. A single letter says nothing.
Words WordsOf(std::string_view text) {
    Words words;
    std::string word;
    for (const char letter : std::string(text) + ' ') {
        if (std::isalpha(static_cast<unsigned char>(letter)) || static_cast<signed char>(letter) < 0) {
            word += letter;
        } else {
            if (word.size() > 1) words.insert(word);
            word.clear();
        }
    }
    return words;
}

template <class... Elements>
bool IsWithin(const TextLabel& label) {
    return (FindAbove<Elements>(label.GetTransform()) || ...);
}

bool HasToFollow(const TextLabel& label) {
    const bool isTyped = label.Object().Name == "Text" && IsWithin<InputField>(label);
    const bool isMessage = label.Object().Name != "Date" && IsWithin<chat::ChatScrollMessageView>(label);
    const bool isTechnical = IsWithin<UIMenuDevelopmentLabel>(label);  // a checksum can end like a word
    // Nobody gets past these to the settings.
    const bool isPassing =
        IsWithin<UIHintRich, UIInfoFeed, SingleRewardWithDescriptionView, DialogWindowView, UIWaitingWindow>(
            label);
    return !isTyped && !isMessage && !isTechnical && !isPassing;
}

}  // namespace

/// Collected once for each language: its texts are the same in all tests.
const Words& OldWords::WordsOfLanguage() {
    static std::map<LocaleEngineEnum, Words> known;
    const Localization& texts = Localization::Instance();
    const auto [language, isNew] = known.try_emplace(texts.CurrentLanguage());
    if (isNew) {
        for (const auto& [id, text] : texts.CurrentStrings()) language->second.merge(WordsOf(text));
    }
    return language->second;
}

std::vector<std::string> OldWords::OnScreen(const std::vector<std::string>& written) const {
    Words old;
    std::ranges::set_difference(m_before, WordsOfLanguage(), std::inserter(old, old.end()));
    const auto isOld = [&old](const std::string& word) { return old.contains(word); };

    std::vector<std::string> found;
    for (const TextLabel* label : Scenes::Current().Active().GetComponents<TextLabel>()) {
        if (!label->IsActiveAndEnabled() || !HasToFollow(*label)) continue;
        std::string text = label->ParsedText();
        if (std::ranges::none_of(WordsOf(text), isOld)) continue;
        for (const std::string& one : written) boost::replace_all(text, one, "");
        if (std::ranges::any_of(WordsOf(text), isOld))
            found.push_back(fmt::format("{}: {}", label->Object().Name, label->ParsedText()));
    }
    return found;
}

std::vector<std::string> WrittenByPlayers(server::GameServer& server) {
    std::vector<std::string> written;
    for (const server::Clan& clan : server::Clan::All(server)) {
        written.push_back(clan.Name().Str());
        written.push_back(clan.Kept().Info->Description.Str());
    }
    for (const int id : server.Accounts.All()) written.push_back(server.Accounts.Get(id).Name.Str());
    std::erase(written, "");
    std::ranges::sort(written, std::greater(), &std::string::size);
    return written;
}

}  // namespace zarn
