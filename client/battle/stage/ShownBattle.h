#pragma once

#include <optional>
#include "client/battle/commands/ClientCommandAdd.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/heroes/BattleHeroes.h"
#include "client/battle/logic/BattleViews.h"
#include "client/battle/stage/BattleStage.h"

namespace zarn::view {

/// The views of a battle that is seen. It makes their parts when the scene's start comes to them, and ends
/// them.
class ShownBattle final : public BattleViews {
 public:
    void SetQualityMap(SceneObject& map) override;
    void BattleInitialize() override;
    CommandAdd& Sink() override { return m_sink; }
    void BattleMapTreeInitialize() override { m_stage->PlantForest(); }
    void CleanableObjectsInitialize() override;
    void OnBattleActivated(int zoomMin, int zoomMax) override;
    void SetFirstHeadquarterPosition(int cellX, int cellY) override;

    std::optional<int> CellMask(int x, int y) const override;

    void RaiseCommonSound(SoundEventType sound) override;

    void ResetEntities() override;
    void DestroyFlash(SceneObject& effect) override;
    void Clear(bool isReplayRestart) override;

 private:
    ClientCommandAdd m_sink;
    std::optional<BattleStage> m_stage;
    std::unique_ptr<BattleEntities> m_entities;
    std::optional<BattleHeroes> m_heroes;
};

}  // namespace zarn::view
