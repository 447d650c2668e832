#pragma once

#include "client/battle/entities/ClientEntity.h"

namespace zarn::inline battle {
struct MineType;
}

namespace zarn::view {

/// The view of a land mine. Only its side's friends see it, until it is found.
class ClientMine final : public ClientEntity {
 public:
    void Initiate(int id, ClientBattleSide& side, const MineType& prototype, bool isLaid);
    void TranslateToLaidState();
    /// Its object goes too.
    void Free();
    void ForcedReset() { ReturnModel(); }

    ClientBattleSide& Side() const { return *m_side; }
    const MineType& Prototype() const { return *m_prototype; }
    bool IsFogVisible() const { return m_isFogVisible; }
    void SetFogVisible(bool visible);
    std::string ToString() const override;

 private:
    /// Null where the type has no template, or the pool is exhausted.
    SceneObject* TakeModel(bool isLaid, Transform& parent) const;
    void ReturnModel();
    void ShowDetection();

    ClientBattleSide* m_side = nullptr;
    const MineType* m_prototype = nullptr;
    bool m_isLaid = false, m_isFogVisible = false, m_isDetected = false;
    Live<SceneObject> m_model;
};

}  // namespace zarn::view
