/*
 * Sends the English texts through their serialized form and back, then holds the texts of each
 * translated locale against the English ones. The first test looks up one of the client's ids and
 * one name out of the content, so that both sources are known to reach the file. The second
 * compares only the marks, not the words.
 */
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "client/gui/texts/LocalizationStringIds.h"
#include "server/content/DictionaryFiles.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/dictionaries/Localization.h"
#include "shared/protocol/session/Locale.h"
#include "shared/wire/serializer/SerializerManager.h"

namespace zarn {
namespace {

TEST(PublishedTexts, AreThoseOfTheClientAndThoseOfTheContent) {
    HolmvikByteBuffer file(server::FileOf(*server::MakeEnglishTexts(EnumNames(LocalizationStringIds{}))));
    Input input(file);
    SerializationContext context;
    const auto english =
        boost::static_pointer_cast<LocalizationDictionary>(SerializerManager(context).readObject(input));
    EXPECT_EQ(english->Text[static_cast<int>(LocalizationStringIds::OK)], "OK");
    EXPECT_EQ(english->Text[server::Content::Standard().Get<UnitType>("ShieldOrc").Name], "Shield Orc");
}

/// The marks that code fills or draws: {0}, {1:D2}, <sprite name="icon_gems">.
std::multiset<std::string> MarksOf(const std::string& text) {
    // The lookahead leaves a format out of the match: "{1:D2}" and "{1}" both count as "{1", so a
    // translation may format a number its own way. A tag is matched whole, so its attributes must
    // be the same.
    static const std::regex kMark(R"(\{\d+(?=[:}])|<[^>]*>)");
    // A multiset lets a translation reorder its marks, but not drop or double one.
    return {std::sregex_token_iterator(text.begin(), text.end(), kMark), {}};
}

TEST(PublishedTexts, TranslationsKeepWhatIsFilledIn) {
    const auto& ids = EnumNames(LocalizationStringIds{});
    const Map<int, Text> english = server::MakeEnglishTexts(ids)->Text;
    for (const Ref<HolmvikLocale>& locale : server::LocalesOf(server::Content::Standard())) {
        if (!server::HasTexts(locale->Language)) continue;
        const Map<int, Text> texts = server::MakeTexts(locale->Language, ids)->Text;
        for (const auto& [id, text] : english)
            EXPECT_EQ(MarksOf(texts[id].Str()), MarksOf(text.Str())) << locale->Name.Str() << " " << id;
    }
}

}  // namespace
}  // namespace zarn
