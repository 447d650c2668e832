#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/values/Containers.h"
#include "platform/values/Text.h"

namespace zarn {

/// Resolves what the texts of a dictionary say of one another: "{#12}" stands for the text 12, and
/// "{#12<x><#13>}" for that text with its placeholders filled. A bad reference is logged and shows as a
/// marker; nothing here throws for one.
class LocalizationStringsParser {
 public:
    static constexpr const char* ERROR_STR = "STR_ERROR";
    static constexpr int UNDEF_ID = std::numeric_limits<int>::min();
    using Strings = std::unordered_map<int, std::string>;

    explicit LocalizationStringsParser(const Map<int, Text>& rawLocalizationStrings);

    const Strings& LocalizationStrings() const { return m_localizationStrings; }
    /// For a text from elsewhere, such as a name in the rules.
    std::string ParseLocalizationString(std::string_view value);
    void Print() const;

 private:
    class TextReader;

    /// Null where there is no such text.
    const std::string* Resolve(int id);

    const Map<int, Text>* m_rawLocalizationStrings;  // only while they are parsed
    Strings m_localizationStrings;
    std::vector<int> m_idStack;
};

}  // namespace zarn
