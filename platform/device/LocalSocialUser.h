#pragma once
#include <string>

#include "platform/tasks/Task.h"

namespace zarn {

/// The player, on a phone whose system has a game centre of its own.
class ILocalSocialUser {
 public:
    struct Outcome {
        bool IsSuccess = false;
        std::string Message = "";
        // What the system itself has reported, where it has.
        std::string ErrorMessage = "";
        int ErrorCode = 0, UnderlyingErrorCode = 0;
    };

    virtual ~ILocalSocialUser() = default;
    virtual Task<Outcome> Authenticate() = 0;
    virtual std::string Id() const = 0;
    virtual std::string Name() const = 0;
};

}  // namespace zarn
