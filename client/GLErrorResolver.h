#pragma once
#include <atomic>

#include "core/scene/Singletons.h"

namespace zarn {

/// Some graphics drivers now and then fail to link a shader, and manage after a new start of the scenes. This
/// sends the client back to the logon then, three times at most.
class GLErrorResolver final : public SceneComponentSingleton<GLErrorResolver> {
 private:
    void OnSingletonAwake() override;
    void OnSingletonDestroy() override { m_listening = {}; }
    Routine Listen();

    const std::shared_ptr<std::atomic<bool>> m_isDetectedError =
        std::make_shared<std::atomic<bool>>();  // any thread sets it
    Subscription m_listening;
};

}  // namespace zarn
