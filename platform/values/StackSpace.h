#pragma once

namespace zarn {

/// Whether so little of this thread's stack is left that a recursion should end here.
bool IsStackNearlyUsedUp();

}  // namespace zarn
