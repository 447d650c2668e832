#pragma once
#include "client/texts/Localization.h"

// Texts that code writes into labels and that follow the language by themselves:
//
//     SetLocalizedText(*view.Title, Ids::LVL_0, level);
//     SetLocalizedText(*view.Prize, [=] { return Localized(Ids::WIN) + " " + Localized(name); });
//
// Whoever writes the label in another way takes it over.
namespace zarn {

class TextLabel;

/// `text` is called now, and whenever the language changes.
void SetLocalizedText(const TextLabel& label, std::function<std::string()> text);
/// A text of the rules, with references: "{#40603} II".
void SetLocalizedText(const TextLabel& label, Text text);

template <class... Arguments>
void SetLocalizedText(const TextLabel& label, StringId id, const Arguments&... arguments) {
    SetLocalizedText(label, [id, given = std::vector<FormatArgument>{arguments...}] {
        return given.empty() ? Localized(id) : Localization::Instance().Format(id, given);
    });
}

}  // namespace zarn
