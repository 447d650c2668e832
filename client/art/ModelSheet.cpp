#include "client/art/ModelSheet.h"

#include "client/art/Models.h"
#include "client/art/Portraits.h"
#include "platform/draw/Painter.h"

namespace zarn::art {
namespace {

constexpr int kColumns = 14;
constexpr int kPortrait = 132, kGap = 8, kLabel = 20;
constexpr Vector2 kStep{kPortrait + kGap, kPortrait + kLabel + kGap};
constexpr Color kPaper{0.12f, 0.14f, 0.18f}, kTile{0.42f, 0.56f, 0.33f}, kInk{0.92f, 0.9f, 0.82f};
constexpr Color kRed{0.88f, 0.2f, 0.18f};

}  // namespace

Picture DrawModelSheet() {
    const Models& models = Models::Standard();
    const std::vector<std::string> names = models.Names();
    const int rows = (static_cast<int>(names.size()) + kColumns - 1) / kColumns;
    Picture sheet(kColumns * static_cast<int>(kStep.x) + kGap, rows * static_cast<int>(kStep.y) + kGap,
                  ToPixel(kPaper));
    Painter painter(sheet);
    for (int index = 0; const std::string& name : names) {
        PortraitOptions options{.Size = kPortrait, .Clip = "Upgrade2"};
        if (models.Described().Models.at(name).File.starts_with("Dark")) options.SideColor = kRed;
        const Vector2 corner = Vector2(index % kColumns, rows - 1 - index / kColumns) * kStep + Vector2(kGap);
        const Rect tile{corner.x, corner.y + kLabel, kPortrait, kPortrait};
        painter.FillRoundedRect(tile, kGap, kTile);
        painter.DrawPicture(*RenderPortrait(name, options), tile);
        painter.DrawText(name, corner + Vector2(2, 4), 14, kInk);
        ++index;
    }
    return sheet;
}

}  // namespace zarn::art
