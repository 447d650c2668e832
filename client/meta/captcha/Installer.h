#pragma once

namespace zarn {
class Container;
}

namespace zarn::captcha {

/// Lets other features ask for a typed number, by CaptchaConfirmDialogWindowUIService.
void UseCaptchaConfirmDialogWindow(Container& scene);

}  // namespace zarn::captcha
