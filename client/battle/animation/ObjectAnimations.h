#pragma once

#include "client/battle/animation/AbstractEntityAnimation.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

class ClientEntity;

/// Of a bonus box or a check point.
class EventObjectAnimation final : public AbstractEntityAnimation {
 public:
    void Initiate(bool isBonusBox);
    void PlayIdle();
    /// A box that can be taken is lively.
    void SetBonusBoxIdle(bool isIdlePlaying) { Play(isIdlePlaying ? m_clipBonusBoxIdle : m_clipStaticIdle); }
    void PlayCollect();
    void PlayClose() { Play(m_clipClose); }
    /// Until that clip is over or out of view; one that does not end is logged as the entity's fault.
    RoutineWait WaitForCollect(const ClientEntity& entity) const;

    void DataParts(DataFields& data);

 private:
    void OnCreated() override;
    Routine Spawn();
    bool IsRendererVisible() const;

    AnimationData m_clipBonusBoxIdle, m_clipStaticIdle, m_clipCollect, m_clipClose, m_clipSpawn;
    Seconds m_idleDelayAfterSpawn{0};
};

class IdolObjectAnimation final : public AbstractEntityAnimation {
 public:
    void StartIdle() { StartAnimation(m_clipIdle); }
    void StartBurp() { StartQueueFadeAnimations(m_clipBurp, m_clipIdle); }

    void DataParts(DataFields& data);

 private:
    void OnCreated() override;

    AnimationData m_clipIdle, m_clipBurp;
};

/// Of a land mine that is being laid, and of the one that springs up where an enemy's is found.
class MinePlacingAnimation final : public AbstractEntityAnimation {
 public:
    AnimationData ClipPlacing, ClipIdle;

    void PlayIdle() { StartAnimation(ClipIdle); }
    /// It goes back to the pool afterwards.
    void PlayPlacingOnce();

 private:
    void OnCreated() override;
    Routine DestroyAfterPlacing();
};

}  // namespace zarn::view
