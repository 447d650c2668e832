#pragma once
#include <concepts>
#include <exception>
#include <string_view>
#include <utility>

#include "core/logging/HVLogger.h"
#include "core/values/IsNull.h"
#include "platform/tasks/Waits.h"

// Calls of callbacks whose failures are logged and do not reach the caller. An absent callback is not called.

namespace zarn {

template <class... Arguments, std::invocable<Arguments&...> Action>
void HVSafeInvoke(const Action& action, Arguments&&... arguments) {
    if (IsNull(action)) return;
    try {
        action(arguments...);
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
}

/// The evaluator's result, or the default value where it fails or is absent.
template <std::invocable Evaluator, class Result = std::invoke_result_t<Evaluator>>
Result HVSafeInvoke(const Evaluator& evaluator, std::type_identity_t<Result> defaultValue,
                    std::string_view specifyingError = "") {
    try {
        if (!IsNull(evaluator)) return evaluator();
    } catch (...) {
        ParamsPairList parameters;
        if (!specifyingError.empty()) parameters.Add(CEParamNameS::SpecifyingError, specifyingError);
        HVLogger::Exception("Caught an exception", parameters, std::current_exception());
    }
    return defaultValue;
}

template <class T, std::invocable<T&> Action>
Task<> HVSafeInvokeNextFrame(Action action, T value) {
    if (IsNull(action)) co_return;
    try {
        co_await NextFrame();
        action(value);
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
}

}  // namespace zarn
