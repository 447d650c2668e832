/*
 * Changes the case of a text one code point at a time, so a letter never turns into two.
 */
#include "core/text/TextCase.h"

#include <locale.h>
#include <wctype.h>

#include "platform/values/Utf16.h"

namespace zarn {

std::string WithCase(std::string_view text, TextCase textCase) {
    // Created once and kept for good; the result doesn't depend on the locale the process has set.
    static const locale_t kLetters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string result;
    while (!text.empty()) {
        const char32_t letter = TakeCodePoint(text);
        AppendCodePoint(result, textCase == TextCase::Upper ? towupper_l(letter, kLetters)
                                                            : towlower_l(letter, kLetters));
    }
    return result;
}

}  // namespace zarn
