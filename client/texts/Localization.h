#pragma once
#include <memory>
#include <optional>
#include <unordered_set>

#include "client/app/sources/AsyncDataSource.h"
#include "client/texts/LocalizationStringsParser.h"
#include "client/texts/TextOrId.h"
#include "core/text/CompositeFormat.h"
#include "platform/injection/Lifecycle.h"

namespace zarn {

enum class LocaleEngineEnum : int;
struct HolmvikLocale;
struct ResourceDescription;

EXCEPTION(LocalizationStringIdNotFoundException, Exception);

/// The id of a text: a member of the enum, or a number out of the rules.
struct StringId {
    StringId(int number) : Number(number) {}
    StringId(LocalizationStringIds id) : Number(static_cast<int>(id)) {}
    int Number;
};

/// The texts of the current language; mostly reached through Localized below. Until a locale is set every
/// lookup throws DataSourceNotReadyException. A text that is missing or does not fit its arguments is logged,
/// and what is shown in its place says so.
class Localization : public IAsyncDataSource, public IDisposable {
 public:
    static constexpr LocaleEngineEnum UNDEFINED_LOCALE{-1};

    Localization();
    ~Localization() override;
    /// The one made last. Throws NullReferenceException where there is none.
    static Localization& Instance();
    static bool Exists() { return s_instance != nullptr; }
    void Dispose() override;

    /// `resourceInfo` is the file of a dictionary that the servers sent, which is stored for the next start
    /// with its language; what it lacks comes from the built-in texts. These have none: their language is
    /// stored, and the last file forgotten.
    void SetCurrentLocale(const ResourceDescription* resourceInfo, Ref<HolmvikLocale> locale,
                          const Map<int, Text>& rawLocalizationStrings);
    const Ref<HolmvikLocale>& CurrentLocale() const { return m_currentLocale; }
    LocaleEngineEnum CurrentLanguage() const;
    const LocalizationStringsParser::Strings& CurrentStrings() const {
        return Parser().LocalizationStrings();
    }

    std::string GetString(StringId id);
    std::optional<std::string> TryGetString(StringId id, bool noUnknownStringError = false);
    /// Absent for no id and for INVALID_STRING; an empty text throws LocalizationStringIdNotFoundException.
    Text GetStringUnsafe(std::optional<LocalizationStringIds> id);

    template <class... Arguments>
    std::string GetStringFormat(StringId id, const Arguments&... arguments) {
        return Format(id, std::initializer_list<FormatArgument>{arguments...});
    }
    template <class... Arguments>
    std::optional<std::string> TryGetStringFormat(StringId id, const Arguments&... arguments) {
        const std::optional<std::string> pattern = TryGetString(id);
        return pattern ? TryFormat(id, *pattern, std::initializer_list<FormatArgument>{arguments...})
                       : pattern;
    }
    std::string Format(StringId id, FormatArguments arguments);

    /// Resolves the references in a text of the rules: "{#40603} II".
    std::string ParseLocalizationString(std::string_view value) {
        return Parser().ParseLocalizationString(value);
    }

 private:
    LocalizationStringsParser& Parser() const;
    std::optional<std::string> TryFormat(StringId id, std::string_view pattern,
                                         FormatArguments arguments) const;
    ParamsPairList WithLocale(ParamsPairList parameters) const;

    static inline Localization* s_instance = nullptr;
    std::unique_ptr<LocalizationStringsParser> m_parser;
    Ref<HolmvikLocale> m_currentLocale;
    std::unordered_set<int> m_unknownStringIds;  // each is reported once in a run
};

/// The text in the player's language, with its placeholders filled: `Localized(LocalizationStringIds::LVL_0,
/// 7)`. What a player has typed goes through EscapeTags first.
template <class... Arguments>
std::string Localized(StringId id, const Arguments&... arguments) {
    if constexpr (sizeof...(Arguments) == 0) {
        return Localization::Instance().GetString(id);
    } else {
        return Localization::Instance().GetStringFormat(id, arguments...);
    }
}

}  // namespace zarn
