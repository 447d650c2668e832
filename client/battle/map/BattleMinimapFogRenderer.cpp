#include "client/battle/map/BattleMinimapFogRenderer.h"

#include "platform/render/ShaderValues.h"

namespace zarn::view {

namespace {

constexpr int MAP_PADDING = 2;
constexpr std::uint8_t CLEAR_INTENSITY = 0, FOG_INTENSITY = 128, DARK_INTENSITY = 255, MARKER = 255;

DataTexture::Texel TexelOf(BattleCellFoggyState foggyState, std::uint8_t previous) {
    switch (foggyState) {
        case BattleCellFoggyState::Clear:
            return {CLEAR_INTENSITY, previous, 0, 0};
        case BattleCellFoggyState::Fogged:
            return {FOG_INTENSITY, previous, MARKER, 0};
        case BattleCellFoggyState::Dark:
            return {DARK_INTENSITY, previous, MARKER, MARKER};
    }
    throw ArgumentOutOfRangeException(fmt::format("foggyState={}", foggyState));
}

}  // namespace

void BattleMinimapFogRenderer::Initiate(int mapWidth, int mapHeight) {
    m_minimapTexture = std::make_shared<DataTexture>(mapWidth + MAP_PADDING, mapHeight + MAP_PADDING,
                                                     TexelOf(BattleCellFoggyState::Dark, DARK_INTENSITY));
    const Vector2 size(mapWidth, mapHeight);
    ShaderValues& values = GlobalShaderValues::Current();
    values.SetData("_FogMap", m_minimapTexture);
    values.SetVector("_MapSize", {size, 0, 0});
    values.SetVector("_PreUv", {(1.0f - 2.0f / size) / size, 0, 0});
    values.SetVector("_TileSize", {1.0f / size, 0, 0});
}

void BattleMinimapFogRenderer::FogUpdate(std::span<const BattleCellFoggyState> foggyStates) {
    const int stride = m_minimapTexture->Width(), width = stride - MAP_PADDING;
    for (int i = 0; i < std::ssize(foggyStates); ++i) {
        DataTexture::Texel& texel = m_minimapTexture->Texels()[(i / width + 1) * stride + i % width + 1];
        texel = TexelOf(foggyStates[i], texel.R);
    }
    m_minimapTexture->Apply();
    m_currentTime = 0;
}

void BattleMinimapFogRenderer::OnUpdate() {
    if (m_currentTime > FogFadeTime) return;
    m_currentTime += FrameLoop::Current().Delta().count();
    GlobalShaderValues::Current().SetFloat("_FogTime", m_currentTime / FogFadeTime);
}

void BattleMinimapFogRenderer::OnDestroyed() { GlobalShaderValues::Current().SetData("_FogMap", nullptr); }

}  // namespace zarn::view
