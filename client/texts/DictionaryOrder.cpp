#include "client/texts/DictionaryOrder.h"

#include <unicode/coll.h>

#include "client/texts/Localization.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {

TextComparison DictionaryOrder() {
    const Text& language = Localization::Instance().CurrentLocale()->NameIso639;
    UErrorCode status = U_ZERO_ERROR;
    const std::shared_ptr<icu::Collator> collator(
        icu::Collator::createInstance(icu::Locale(language.Str().c_str()), status));
    if (U_FAILURE(status)) throw InvalidOperationException(u_errorName(status));
    collator->setStrength(icu::Collator::SECONDARY);
    return [collator](std::string_view one, std::string_view other) {
        UErrorCode failure = U_ZERO_ERROR;
        return static_cast<int>(collator->compareUTF8(one, other, failure));
    };
}

}  // namespace zarn
