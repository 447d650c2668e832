#pragma once
#include "client/battle/entities/CoreSoundSystemHelper.h"
#include "client/sound/testing/SoundLog.h"

namespace zarn::view {

/// For as long as it lasts, the battle is heard by the log alone.
class Listening {
 public:
    std::vector<ISoundSystem::Request>& Raised() { return m_log->Raised; }
    const auto& NotStopped() const { return m_log->NotStopped; }

 private:
    CoreSoundSystemHelper* const m_usual = CoreSoundSystemHelper::Instance;
    const std::shared_ptr<SoundLog> m_log = std::make_shared<SoundLog>();
    const CoreSoundSystemHelper m_logging{m_log};
    const Subscription m_restoring{[this] { CoreSoundSystemHelper::Instance = m_usual; }};
};

}  // namespace zarn::view
