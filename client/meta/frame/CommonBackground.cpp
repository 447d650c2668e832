#include "client/meta/frame/CommonBackground.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::frame {
namespace {
const TemplateClass<CommonBackgroundView> kCommonBackgroundView;
}

void CommonBackgroundFactionSpecific::DataParts(DataFields& data) {
    data("MainBackgroundColor", MainBackgroundColor);
    data("Camp", Camp);
    data("Backgrounds", Backgrounds);
}

void CommonBackgroundView::SetBackgroundByScreen(ScreenBackground screen, FactionEnum faction) {
    using enum ScreenBackground;
    const auto& [mainColor, camp, backgrounds] = m_backgrounds.Of(faction);
    const ScreenBackground wanted = screen == ProfileScreen ? PlayerClan : screen;
    const ScreenBackground shown = backgrounds.Contains(wanted) ? wanted : Main;
    // Each is kept as a large picture, which a copy takes with it when the player goes on.
    m_backgroundImage->Sprite =
        shown == Main ? backgrounds[Main] : std::make_shared<Sprite>(*backgrounds[shown]);
    m_backgroundImage->Color = shown == Main ? mainColor : Color{1, 1, 1};
    m_camp->Object().SetActive(screen == Main);
    if (screen == Main) m_camp->Sprite = Sprite::Named(camp);
    m_currentScreenBackground = screen;
}

}  // namespace zarn::frame
