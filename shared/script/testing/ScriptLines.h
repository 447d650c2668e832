#pragma once
#include <string_view>

#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Commands as tests write them, divided by semicolons: the class without "GAICommand", then members. The
/// members of a list are divided by commas, and the fields of a record in it by colons. Side 1 is understood.
///
///     "TroopDrop X=3 Y=4 Units=2:5,3:1 Delay=10; Lost SideId=2"
List<Ref<GAICommand>> ParseScript(std::string_view lines);

}  // namespace zarn::inline script
