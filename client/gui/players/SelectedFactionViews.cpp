/*
 * Shows a faction choice in one of four ways: by colour, by sprite, by switching parts on and off,
 * or by dimming. Callers use the shared SelectFaction, and the template decides which view
 * answers. Three of the views pick their value through Choose, which rejects unknown factions; the
 * one with scene objects compares directly.
 */
#include "client/gui/players/SelectedFactionViews.h"

#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

constexpr float kDimmed = 0.3f;

const TemplateClass<UISelectedFactionViewByColor> kByColor;
const TemplateClass<UISelectedFactionViewBySprite> kBySprite;
const TemplateClass<UISelectedFactionViewBySceneObject> kBySceneObject;
const TemplateClass<UISelectedFactionViewByIcons> kByIcons;
const TemplateClass<UIAccountFactionConcreteRecolorer> kRecolorer;

// Picks one of three values by faction. A number cast to the enum that matches no case leaves the
// switch and reaches the throw.
template <class T>
T Choose(FactionEnum faction, const T& none, const T& light, const T& dark) {
    switch (faction) {
        case FactionEnum::NONE:
            return none;
        case FactionEnum::LIGHT:
            return light;
        case FactionEnum::DARK:
            return dark;
    }
    throw ArgumentOutOfRangeException("faction");
}

}  // namespace

void UISelectedFactionViewByColor::DataParts(DataFields& data) {
    data("None", m_noneColor);
    data("Light", m_lightColor);
    data("Dark", m_darkColor);
}

void UISelectedFactionViewByColor::SelectFaction(FactionEnum faction) {
    Live(Object().GetComponent<Image>())->Color = Choose(faction, m_noneColor, m_lightColor, m_darkColor);
}

void UISelectedFactionViewBySprite::DataParts(DataFields& data) {
    data("None", m_noneSprite);
    data("Light", m_lightSprite);
    data("Dark", m_darkSprite);
}

void UISelectedFactionViewBySprite::SelectFaction(FactionEnum faction) {
    Live(Object().GetComponent<Image>())->Sprite = Choose(faction, m_noneSprite, m_lightSprite, m_darkSprite);
}

// No faction switches both parts off, and so does an unknown value, without throwing.
void UISelectedFactionViewBySceneObject::SelectFaction(FactionEnum faction) {
    m_light->SetActive(faction == FactionEnum::LIGHT);
    m_dark->SetActive(faction == FactionEnum::DARK);
}

void UISelectedFactionViewByIcons::SelectFaction(FactionEnum faction) {
    // Only the alpha changes, so each icon keeps its own colour. For LIGHT the alphas are 1 and
    // 0.3, for DARK 0.3 and 1, and with no faction both are 0.3.
    m_lightImage->Color.A = Choose(faction, kDimmed, 1.0f, kDimmed);
    m_darkImage->Color.A = Choose(faction, kDimmed, kDimmed, 1.0f);
}

}  // namespace zarn
