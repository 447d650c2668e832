#include "core/app/FpsLockController.h"

#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

/// Some phones do not keep to what they are told.
Task<> LogTargetFrameRateAsync() {
    static constexpr const char* kLine =
        "FpsLockController.OnTargetFrameRateChanged::Target frame rate is {}{}";
    HVLogger::DebugFmt(kLine, Application::Current().TargetFrameRate, "");
    co_await NextFrame();
    HVLogger::DebugFmt(kLine, Application::Current().TargetFrameRate, " after one frame");
}

}  // namespace

void FpsLockController::Initialize() {
    m_changes = m_deviceQuality->TargetFrameRate().Subscribe([](int value) {
        HVLogger::DebugFmt("FpsLockController.OnTargetFrameRateChanged::Set target frame rate {}", value);
        Application::Current().TargetFrameRate = value;
        TaskUtils::HVForget(LogTargetFrameRateAsync());
    });
}

}  // namespace zarn
