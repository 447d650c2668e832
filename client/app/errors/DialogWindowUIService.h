#pragma once
#include <cstdint>
#include <functional>
#include <optional>

#include "shared/wire/records/Domain.h"

namespace zarn {

enum class LocalizationStringIds : int;

/// What a dialog says: with an error id it shows a code that support can ask for.
struct DialogWindowContent {
    LocalizationStringIds HeaderId;
    std::optional<LocalizationStringIds> MessageId{};
    std::optional<std::uint16_t> ErrorId{};
};

/// Shows dialogs over whatever is on the screen.
class IDialogWindowUIService {
 public:
    virtual ~IDialogWindowUIService() = default;
    /// `onContinue` runs when the player presses the dialog's button.
    virtual void ShowMessage(LocalizationStringIds header, std::optional<LocalizationStringIds> message,
                             std::function<void()> onContinue = nullptr) = 0;
    virtual void ShowError(LocalizationStringIds header, DomainEnum domain, std::uint16_t errorId,
                           std::optional<LocalizationStringIds> message) = 0;
};

}  // namespace zarn
