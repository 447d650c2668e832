/*
 * Cuts the keys first and counts them, then gives the values what is left of the total, since the
 * room for values is known only after the last key.
 */
#include "core/parameters/ClientStringUtils.h"

#include "core/logging/HVException.h"
#include "core/parameters/ParamNames.h"
#include "core/text/StringUtils.h"

namespace zarn::ClientStringUtils {

int NormalizeParameters(ParamsPairList& parameters, int itemLengthMax, int totalLengthMax) {
    constexpr int kKeyLengthMax = 128;
    int keyTotal = 0;
    for (ParamsPair& pair : parameters) {
        // Keys before the empty one have been cut by then, so the list may be partly changed when
        // this throws.
        if (pair.Key.empty()) throw ArgumentException("A parameter has no key");
        pair.Key = StringUtils::NormalizeStringLength(pair.Key, kKeyLengthMax);
        keyTotal += Utf16Length(pair.Key);
    }
    // Equality fails too, because it would leave 0 units for the values.
    if (keyTotal >= totalLengthMax) {
        const ParamsPairList details{{CEParamNameI::Amount, keyTotal},
                                     {CEParamNameI::LengthMax, totalLengthMax}};
        throw HVException("Keys have too much total length", details);
    }
    StringUtils::NormalizeLengthItems(parameters, itemLengthMax, totalLengthMax - keyTotal,
                                      &ParamsPair::Value);
    return keyTotal;
}

}  // namespace zarn::ClientStringUtils
