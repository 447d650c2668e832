#pragma once

#include <unordered_map>

#include "client/battle/entities/ClientEntity.h"
#include "platform/draw/Picture.h"

namespace zarn {
class DataTexture;
}

namespace zarn::view {

/// One square of the minimap. After a hit it alternates with white, and further hits keep the rhythm.
class MinimapEntity {
 public:
    static constexpr int kBlinkTime = 1750, kColorChangeTime = 500;  // ms

    explicit MinimapEntity(Color color) : m_color(color) {}

    void Blink(std::int64_t now);
    Color ColorAt(std::int64_t now);

 private:
    bool IsBlinking(std::int64_t now) const { return m_lastBlinkTime && now - *m_lastBlinkTime < kBlinkTime; }

    Color m_color;
    std::optional<std::int64_t> m_lastBlinkTime;
    std::int64_t m_lastColorChangeTime = 0;
};

/// Draws all units and buildings into one picture, so that they cost no object each.
class UIBattleMinimapEntitiesTextureRenderer {
 public:
    using Squares = std::unordered_map<const ClientEntity*, MinimapEntity>;
    static constexpr int kTextureSize = 256;

    Squares Units, Buildings;

    /// The map's size is in cells. Buildings lie over units.
    void Draw(Vector2 mapSize, std::int64_t now);
    const std::shared_ptr<Picture>& RenderTexture() const { return m_renderTexture; }

 private:
    std::shared_ptr<Picture> m_renderTexture = std::make_shared<Picture>(kTextureSize, kTextureSize);
};

/// Black, the denser the less the player knows of a cell. The picture is a texel smaller on each side.
void DrawFog(const DataTexture& fog, float fadedPart, Picture& picture);

}  // namespace zarn::view
