#pragma once
#include "core/parameters/ParamsPairList.h"

namespace zarn::ClientStringUtils {

/// Makes a list fit for sending: keys are cut to 128 units, and the values share what the keys leave of the
/// total. Gives the length of all keys. Throws HVException when the keys leave nothing.
int NormalizeParameters(ParamsPairList& parameters, int itemLengthMax, int totalLengthMax);

}  // namespace zarn::ClientStringUtils
