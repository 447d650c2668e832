#include "client/battle/minimap/MinimapPictures.h"

#include "platform/draw/Painter.h"
#include "platform/render/DataTexture.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Graphic.h"
#include "platform/window/Screen.h"

namespace zarn::view {
namespace {

/// Half sizes are given for a minimap of this size.
constexpr float MINIMAP_SIZE = 178;
constexpr float kUnitHalfSize = 4, kBuildingHalfSize = 5;
/// How much of its square the picture of each takes, without its dark rim.
constexpr float kUnitShare = 0.4f, kBuildingShare = 0.7f;
constexpr Color kRim{0, 0, 0, 0.8f};

/// The outline of what the camera sees: the far edge is the rectangle's upper one. On a screen of 16:9 it is
/// as wide as the rectangle.
class MinimapTrapezoid final : public Graphic {
 public:
    void Draw(Painter& painter) override {
        constexpr float kUsualShape = 16 / 9.0f;
        const Vector2 screen = Screen::Current().Size();
        Rect area = RectOf(*this).LocalRect();
        const float wider = area.Width * (screen.x / screen.y / kUsualShape - 1);
        area.X -= wider / 2;
        area.Width += wider;
        const float inset = area.Width * (1 - m_nearShare) / 2, right = area.X + area.Width,
                    top = area.Y + area.Height;
        const Vector2 corners[] = {
            {area.X + inset, area.Y}, {area.X, top}, {right, top}, {right - inset, area.Y}};
        const float width = m_lineWidth / GetTransform().LocalScale().x;
        for (int i = 0; i < 4; ++i) painter.DrawLine(corners[i], corners[(i + 1) % 4], width, ShownColor());
    }

    void DataParts(DataFields& data) {
        data("NearShare", m_nearShare);
        data("LineWidth", m_lineWidth);
    }

 private:
    float m_nearShare = 1, m_lineWidth = 1;
};

const TemplateClass<MinimapTrapezoid> kTrapezoid;

}  // namespace

void MinimapEntity::Blink(std::int64_t now) {
    if (!IsBlinking(now)) m_lastColorChangeTime = now;
    m_lastBlinkTime = now;
    HVLogger::DebugFmt("Attacked minimapEntity.LastBlinkTime={}", now);
}

Color MinimapEntity::ColorAt(std::int64_t now) {
    if (!IsBlinking(now)) return m_color;
    while (m_lastColorChangeTime + 2 * kColorChangeTime < now) {
        m_lastColorChangeTime += 2 * kColorChangeTime;
        HVLogger::Debug("Time more than double blink. adding to blinks");
    }
    return now - m_lastColorChangeTime > kColorChangeTime ? m_color : Color{1, 1, 1};
}

void UIBattleMinimapEntitiesTextureRenderer::Draw(Vector2 mapSize, std::int64_t now) {
    Painter painter(*m_renderTexture);
    painter.Clear({0, 0, 0, 0});
    const auto drawAll = [&](Squares& squares, float halfSize) {
        // The picture is stretched over the map, which need not be square.
        const Vector2 half =
            halfSize / MINIMAP_SIZE * kTextureSize * std::max(mapSize.x, mapSize.y) / mapSize;
        for (auto& [entity, square] : squares) {
            const Vector3 position = entity->Position();
            const Vector2 corner = Vector2(position.x, position.z) / mapSize * float{kTextureSize} - half;
            painter.FillRect({corner.x - 1, corner.y - 1, 2 * half.x + 2, 2 * half.y + 2}, kRim);
            painter.FillRect({corner.x, corner.y, 2 * half.x, 2 * half.y}, square.ColorAt(now));
        }
    };
    drawAll(Units, kUnitHalfSize * kUnitShare);
    drawAll(Buildings, kBuildingHalfSize * kBuildingShare);
}

void DrawFog(const DataTexture& fog, float fadedPart, Picture& picture) {
    constexpr float kDensest = 0.8f;
    for (int y = 0; y < picture.Height(); ++y) {
        Pixel* const row = picture.Row(picture.Height() - 1 - y);
        const auto texels = fog.Texels().subspan((y + 1) * fog.Width() + 1);
        for (int x = 0; x < picture.Width(); ++x)
            row[x] = ToPixel(
                {0, 0, 0, kDensest * std::lerp(float(texels[x].G), float(texels[x].R), fadedPart) / 255});
    }
}

}  // namespace zarn::view
