#pragma once
#include <string_view>

#include "platform/values/Enum.h"

namespace zarn {

/// A language that a device can be set to. Servers know those below 100 by their numbers.
ENUM(SystemLanguage, Arabic = 1, English = 10, French = 14, German = 15, Indonesian = 20, Italian = 21,
     Japanese = 22, Korean = 23, Polish = 27, Portuguese = 28, Russian = 30, Spanish = 34, Thai = 36,
     Turkish = 37, Vietnamese = 39, ChineseSimplified = 40, ChineseTraditional = 41, Unknown = 100,
     Belarusian, Ukrainian)

/// The language of a locale such as "zh", "TW".
SystemLanguage SystemLanguageOf(std::string_view language, std::string_view country);

}  // namespace zarn
