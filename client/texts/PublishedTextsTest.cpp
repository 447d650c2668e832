#include <gtest/gtest.h>

#include "client/texts/LocalizationStringIds.h"
#include "server/content/DictionaryFiles.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/dictionaries/Localization.h"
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

}  // namespace
}  // namespace zarn
