#include "client/battle/input/placement/NewBuildingAppearance.h"

#include "platform/scene/DataFields.h"

namespace zarn::view {

void NewBuildingAppearance::DataParts(DataFields& data) {
    data("PingPongAlphaDuration", PingPongAlphaDuration);
    data("AlphaMin", AlphaMin);
    data("AlphaMax", AlphaMax);
    data("ValidPlaceColor", ValidPlaceColor);
    data("InvalidPlaceColor", InvalidPlaceColor);
}

NewBuildingEffect::NewBuildingEffect(const NewBuildingAppearance& appearance, bool isValidPlace)
    : AbstractMaterialEffect(
          {.ToneColor = isValidPlace ? appearance.ValidPlaceColor : appearance.InvalidPlaceColor,
           .Alpha = appearance.AlphaMax},
          NextRendererEffectsPriority::HIGHLIGHT),
      m_appearance(appearance) {}

bool NewBuildingEffect::Modify(float elapsed) {
    m_phase = std::fmod(m_phase + elapsed / m_appearance.PingPongAlphaDuration, 1.0f);
    Look.Alpha = Mix(m_appearance.AlphaMin, m_appearance.AlphaMax, std::abs(1 - 2 * m_phase));
    return true;
}

}  // namespace zarn::view
