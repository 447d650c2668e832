#pragma once
#include <string>

namespace zarn {

/// For tests: the message of what `action` throws.
template <class Failure, class Action>
std::string MessageOf(Action action) {
    try {
        action();
    } catch (const Failure& failure) {
        return failure.Message();
    }
    return "nothing was thrown";
}

}  // namespace zarn
