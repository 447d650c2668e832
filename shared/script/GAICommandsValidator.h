#pragma once
#include <string>
#include <vector>

namespace zarn::inline script {

struct GAI;

struct GAIValidationError {
    int CommandPos{};
    std::string Message;

    std::string ToString() const;
};

/// For those who write scripts: finds references that lead nowhere. It needs no battle and changes nothing.
namespace GAICommandsValidator {

/// The findings, in the order of the commands that they are about.
std::vector<GAIValidationError> Validate(const GAI& gai);

}  // namespace GAICommandsValidator
}  // namespace zarn::inline script
