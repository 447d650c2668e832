#pragma once

#include "core/pools/SceneObjectPool.h"
#include "core/tasks/Period.h"
#include "platform/scene/Component.h"
#include "platform/scene/NotCopied.h"

namespace zarn::view {

/// Stands on every effect that comes from the battle's pool, and takes it back there: once for each use.
class AbstractFlashTemplateSettings : public Component, public IReusable {
 public:
    static constexpr float kLongestLife = 60;  // seconds

    float CustomLifeTime = 0;

    bool IsFlashDestroyed() const { return m_isDestroyed; }
    /// Tells one use from the next.
    int Use() const { return m_use; }
    /// In game time. A later call replaces an earlier one.
    void StartDelayedDestroy(float destroyDelay);
    void StopDelayedDestroy() { m_delayedDestroy.End(); }
    void FlashDestroy();

    void Create() override;
    void Destroy() override;

 protected:
    virtual void OnFlashDestroy() {}
    void OnDestroyed() override { StopDelayedDestroy(); }
    /// For OnDisabled: a flash that is in use ends, also when the whole scene does.
    void EndBecauseHidden();

 private:
    Task<> DestroyAfter(Seconds delay, CancellationToken token);

    int m_use = 0;
    bool m_isTaken = false, m_isDestroyed = false;
    NotCopied<Period> m_delayedDestroy;
};

}  // namespace zarn::view
