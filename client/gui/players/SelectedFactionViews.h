#pragma once
#include "platform/ui/View.h"
#include "platform/ui/graphics/Image.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

/// Shows which faction a player has chosen, if any.
class UIAbstractSelectedFactionView : public View {
 public:
    virtual void SelectFaction(FactionEnum faction) = 0;
};

/// By the colour of the image on its object.
class UISelectedFactionViewByColor final : public UIAbstractSelectedFactionView {
 public:
    void SelectFaction(FactionEnum faction) override;
    void DataParts(DataFields& data);

 private:
    Color m_noneColor, m_lightColor, m_darkColor;
};

/// By the sprite of the image on its object.
class UISelectedFactionViewBySprite final : public UIAbstractSelectedFactionView {
 public:
    void SelectFaction(FactionEnum faction) override;
    void DataParts(DataFields& data);

 private:
    std::shared_ptr<const Sprite> m_noneSprite, m_lightSprite, m_darkSprite;
};

/// Shows that one of its two parts.
class UISelectedFactionViewBySceneObject final : public UIAbstractSelectedFactionView {
 public:
    void SelectFaction(FactionEnum faction) override;

 private:
    Part<SceneObject> m_light{this, "Light"}, m_dark{this, "Dark"};
};

/// Dims the other one of its two parts.
class UISelectedFactionViewByIcons final : public UIAbstractSelectedFactionView {
 public:
    void SelectFaction(FactionEnum faction) override;

 private:
    Part<Image> m_lightImage{this, "Light"}, m_darkImage{this, "Dark"};
};

/// Marks the image that takes the colour of a player's side.
class UIAccountFactionConcreteRecolorer final : public Component {
 public:
    void SetColor(const Color& color) const { Live(Object().GetComponent<Image>())->Color = color; }
};

}  // namespace zarn
