#include "shared/battle/tick/CommandAdd.h"

namespace zarn::inline battle {

CommandAdd::~CommandAdd() = default;

}  // namespace zarn::inline battle
