#pragma once
#include <concepts>
#include <exception>
#include <source_location>
#include <string_view>
#include <utility>

#include "core/logging/HVLogger.h"
#include "core/values/IsNull.h"
#include "platform/tasks/Waits.h"

// Calls of callbacks whose failures are logged, as those of the caller, and do not reach it. An absent
// callback is not called.

namespace zarn {

/// What failed, in the words of who called it.
PARAM_NAMES(CEParamNameS, SpecifyingError)

namespace detail {

template <class Action, class... Arguments>
void Invoke(const std::source_location& where, const Action& action, Arguments&... arguments) {
    if (IsNull(action)) return;
    try {
        action(arguments...);
    } catch (...) {
        HVLogger::Exception(std::current_exception(), {}, where);
    }
}

}  // namespace detail

template <std::invocable Action>
void HVSafeInvoke(const Action& action, std::source_location where = std::source_location::current()) {
    detail::Invoke(where, action);
}
template <class T, std::invocable<T&> Action>
void HVSafeInvoke(const Action& action, T&& argument,
                  std::source_location where = std::source_location::current()) {
    detail::Invoke(where, action, argument);
}
template <class T1, class T2, std::invocable<T1&, T2&> Action>
void HVSafeInvoke(const Action& action, T1&& first, T2&& second,
                  std::source_location where = std::source_location::current()) {
    detail::Invoke(where, action, first, second);
}

/// The evaluator's result, or the default value where it fails or is absent.
template <std::invocable Evaluator, class Result = std::invoke_result_t<Evaluator>>
Result HVSafeInvoke(const Evaluator& evaluator, std::type_identity_t<Result> defaultValue,
                    std::string_view specifyingError = "",
                    std::source_location where = std::source_location::current()) {
    try {
        if (!IsNull(evaluator)) return evaluator();
    } catch (...) {
        ParamsPairList parameters;
        if (!specifyingError.empty()) parameters.Add(CEParamNameS::SpecifyingError, specifyingError);
        HVLogger::Exception({"Caught an exception", where}, parameters, std::current_exception());
    }
    return defaultValue;
}

template <class T, std::invocable<T&> Action>
Task<> HVSafeInvokeNextFrame(Action action, T value,
                             std::source_location where = std::source_location::current()) {
    if (IsNull(action)) co_return;
    try {
        co_await NextFrame();
        action(value);
    } catch (...) {
        HVLogger::Exception(std::current_exception(), {}, where);
    }
}

}  // namespace zarn
