#include "client/battle/hud/widgets/UnitTile.h"

#include "client/battle/stage/BattleStage.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {
namespace {
const TemplateClass<UnitTile> kUnitTile;
}

// A press may give the tile another meaning, so the handlers are called on copies.
void UnitTile::OnCreated() {
    if (auto* const button = Object().GetComponent<UIButton>())
        button->OnSinglePressEvent.Add(this, [this] { HVSafeInvoke(std::function(Clicked)); });
    if (m_close) m_close->OnSinglePressEvent.Add(this, [this] { HVSafeInvoke(std::function(CloseClicked)); });
}

void UnitTile::Present(const UnitType* type, std::string_view count, std::string_view asker,
                       std::optional<Color> sideColor) {
    if (m_type != type || m_sideColor != sideColor)
        m_icon->Sprite = type ? IconOf(type->ModelName, asker, sideColor) : nullptr;
    m_type = type;
    m_sideColor = sideColor;
    m_textCount->SetText(count);
}

std::vector<UnitCount> CountByType(std::span<ClientUnit* const> units) {
    std::vector<UnitCount> counts;
    for (const ClientUnit* unit : units) {
        const auto found = std::ranges::find(counts, &unit->Prototype(), &UnitCount::Type);
        ++(found == counts.end() ? counts.emplace_back(&unit->Prototype(), 0) : *found).Count;
    }
    return counts;
}

void CenterCameraOn(std::span<ClientUnit* const> units) {
    constexpr int kCameraMotionDuration = 200;  // ms
    if (const ClientUnit* const central = ClientUnitHelper::FindCentralUnit(units))
        Stage().Camera.StartMovement(central->Position(), kCameraMotionDuration,
                                     BattlefieldCameraMovementMeasure::BySystemTime);
}

}  // namespace zarn::view
