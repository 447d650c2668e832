#pragma once
#include <functional>
#include <memory>
#include <optional>

namespace zarn {
enum class LocalizationStringIds : int;
class ScreenDispatcher;
}  // namespace zarn

namespace zarn::captcha {

/// For what cannot be undone: the player has to type a number before it is done.
class CaptchaConfirmDialogWindowUIService {
 public:
    explicit CaptchaConfirmDialogWindowUIService(std::shared_ptr<ScreenDispatcher> screens)
        : m_screenDispatcher(std::move(screens)) {}

    /// Nothing is called where the player closes the window.
    void Show(LocalizationStringIds header, std::function<void()> onConfirm,
              std::optional<LocalizationStringIds> message = {}) const;

 private:
    const std::shared_ptr<ScreenDispatcher> m_screenDispatcher;
};

}  // namespace zarn::captcha
