#pragma once

#include "client/battle/entities/ClientEntity.h"

namespace zarn::view {

/// What is left of a unit until it decays or is raised. Some weapons aim at it.
class ClientCorpse final : public IEntityLivingWeaponOwner {
 public:
    static constexpr float FADE_IN_DURATION = 0.5f;

    /// It is hidden until the simulation says otherwise.
    void Initiate(int corpseId, int dynCategory, ClientBattleSide& side);
    void SetFogVisible(bool visible);
    /// It fades out, and then goes back to the pool by itself.
    void Free();

    ClientBattleSide& Side() const override { return *m_battleSide; }
    bool IsDead() const override { return false; }
    bool IsVisibleForUser() const override { return m_isFogVisible; }
    Vector3 TargetPosition() const override { return Position(); }
    std::optional<view::EntityInfo> EntityInfo() const override { return view::EntityInfo{Id(), nullptr}; }

 private:
    void OnCreated() override;
    Routine FadeOut();

    ClientBattleSide* m_battleSide = nullptr;
    bool m_isFogVisible = false;
};

}  // namespace zarn::view
