/*
 * Keeps a language for an account in a record of its own and picks locale and texts by it.
 * RememberLanguage writes the record and LocaleOf reads it. TextFor goes through LocaleOf instead
 * of the record, so that texts fall back together with the locale.
 */
#include "server/game/account/Languages.h"

#include "server/content/DictionaryFiles.h"
#include "server/game/GoesWithAccount.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::server {
namespace {

struct KeptLanguage {
    static constexpr std::string_view kShelf = "languages";
    LocaleEngineEnum Language = LocaleEngineEnum::English;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptLanguage, Language)
const GoesWithAccount<KeptLanguage> kKeptLanguage;

}  // namespace

Ref<HolmvikLocale> LocaleOf(GameServer& server, int accountId) {
    const auto* const kept = server.Kept.Find<KeptLanguage>(accountId);
    const LocaleEngineEnum language = kept ? kept->Language : LocaleEngineEnum::English;
    const List<Ref<HolmvikLocale>> locales = LocalesOf(server.Rules);
    const auto found = std::ranges::find(locales, language, &HolmvikLocale::Language);
    // A language that has no locale, or a locale but no texts, gets the first locale of the list.
    return found != locales.end() && HasTexts(language, server.Rules) ? *found : locales[0];
}

std::string TextFor(GameServer& server, int accountId, std::string_view name) {
    return TextIn(LocaleOf(server, accountId)->Language, name, server.Rules);
}

void RememberLanguage(GameServer& server, int accountId, LocaleEngineEnum language) {
    const auto* const kept = server.Kept.Find<KeptLanguage>(accountId);
    // No record already means English, so a first login in English writes nothing, while a return
    // to English from another kept language does.
    if (kept ? kept->Language != language : language != LocaleEngineEnum::English)
        server.Step([&] { server.Kept.Edit<KeptLanguage>(accountId).Language = language; });
}

}  // namespace zarn::server
