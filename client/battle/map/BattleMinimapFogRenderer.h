#pragma once

#include <span>

#include "client/battle/map/ClientBattleCell.h"
#include "platform/render/DataTexture.h"
#include "platform/scene/Component.h"

namespace zarn::view {

/// Keeps the fog of war where the shaders of the battlefield and of the minimap read it: a texel for each
/// cell, inside a dark border, that says how the cell is and how it was.
class BattleMinimapFogRenderer final : public Component {
 public:
    float FogFadeTime = 0.25f;  // seconds

    /// All is dark at first.
    void Initiate(int mapWidth, int mapHeight);
    /// Takes a state for every cell, row by row, and fades over to them.
    void FogUpdate(std::span<const BattleCellFoggyState> foggyStates);

    const std::shared_ptr<DataTexture>& Texture() const { return m_minimapTexture; }

    /// How far the texels have come from what they were to what they are, from 0 to 1.
    float FadedPart() const { return std::min(m_currentTime / FogFadeTime, 1.0f); }

 private:
    void OnUpdate() override;
    void OnDestroyed() override;

    std::shared_ptr<DataTexture> m_minimapTexture;
    float m_currentTime = 0;
};

}  // namespace zarn::view
