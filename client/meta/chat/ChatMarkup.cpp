/*
 * Splits the text of a support post into text to show and buttons to put below it. ReadChatMarkup
 * goes from link to link: buttons leave the text, captioned links stay in it with colour and
 * underline, and what lies between is copied. The code works on string views into the raw text,
 * which must outlive the call, while the result owns its strings.
 */
#include "client/meta/chat/ChatMarkup.h"

#include <optional>

#include "platform/values/Letters.h"

namespace zarn::chat {
namespace {

constexpr std::string_view kStart = "<link=", kEnd = "</link>";

/// `<link="Tag">Caption</link>`
struct Link {
    std::size_t At, Length;
    std::string_view Tag, Caption;  // the tag is what stands behind "<link="

    /// Behind any one sign, which is a quote in practice, stands the word.
    bool IsButton() const {
        // The tag `"button;Shop"` is a button: a quote, then the word. Without the quote,
        // `button;Shop` begins with a letter and is an ordinary link.
        return !Tag.empty() && !IsLetterOrDigit(Tag[0]) && Tag[0] != '_' &&
               Tag.substr(1).starts_with("button");
    }
};

std::optional<Link> FindLink(std::string_view text, std::size_t from) {
    const std::size_t start = text.find(kStart, from);
    if (start == text.npos) return std::nullopt;
    const std::size_t tag = start + kStart.size(), caption = text.find('>', tag);
    // Without a '>' the search starts at npos and finds nothing, so one check below covers both
    // failures. Unfinished markup then stays in the text as it is.
    const std::size_t end = text.find(kEnd, caption);
    if (caption == text.npos || end == text.npos) return std::nullopt;
    return Link{start, end + kEnd.size() - start, text.substr(tag, caption - tag),
                text.substr(caption + 1, end - caption - 1)};
}

}  // namespace

// Splits at semicolons, quotes and '>', and drops empty parts. `"EntityInfo;Unit;9"` gives
// EntityInfo, Unit and 9: the first quote finds an empty part and adds none, the last one opens a
// part that is removed at the end. Empty input gives an empty list.
std::vector<std::string> LocationOfLink(std::string_view link) {
    std::vector<std::string> parts(1);
    for (const char character : link) {
        if (std::string_view(";\">").find(character) == std::string_view::npos) {
            parts.back() += character;
        } else if (!parts.back().empty()) {
            parts.emplace_back();
        }
    }
    if (parts.back().empty()) parts.pop_back();
    return parts;
}

ChatMarkup ReadChatMarkup(std::string_view rawText) {
    ChatMarkup markup;
    std::size_t at = 0;
    while (const std::optional<Link> link = FindLink(rawText, at)) {
        markup.Text += rawText.substr(at, link->At - at);
        at = link->At + link->Length;
        if (link->IsButton()) {
            // The semicolon itself is passed on and falls away as a separator: `;Shop"` becomes
            // {"Shop"}. A button without one gets an empty location, and a button without a
            // caption vanishes.
            const std::size_t target = link->Tag.find(';');
            if (!link->Caption.empty())
                markup.Buttons.push_back(
                    {std::string(link->Caption), target == link->Tag.npos
                                                     ? std::vector<std::string>()
                                                     : LocationOfLink(link->Tag.substr(target))});
        } else if (link->Caption.empty()) {
            markup.Text += rawText.substr(link->At, link->Length);
        } else {
            // The tag is written back unchanged, quotes included, so the shown link still carries
            // its target.
            markup.Text += fmt::format("{}{}><color=#00c5ff><b><u>{}</u></b></color>{}", kStart, link->Tag,
                                       link->Caption, kEnd);
        }
    }
    markup.Text += rawText.substr(at);
    return markup;
}

}  // namespace zarn::chat
