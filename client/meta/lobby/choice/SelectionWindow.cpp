/*
 * Picks the picture for a mode and shows one option's name, picture and marks in its item.
 */
#include "client/meta/lobby/choice/SelectionWindow.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::lobby {
namespace {

const TemplateClass<SelectionItemView> kSelectionItemView;
const TemplateClass<SelectionWindowView> kSelectionWindowView;

}  // namespace

std::shared_ptr<const Sprite> PictureOfMode(MissionPlayersConfigEnum players) {
    switch (players) {
        case MissionPlayersConfigEnum::C1x1:
            return Sprite::Named("icon_mode_1x1");
        case MissionPlayersConfigEnum::C2x2:
            return Sprite::Named("icon_mode_2x2");
        case MissionPlayersConfigEnum::C3x3:
            return Sprite::Named("icon_mode_3x3");
        case MissionPlayersConfigEnum::C1x1x1:
            return Sprite::Named("icon_rank");
        default:
            // Modes without a picture of their own share a general one.
            return Sprite::Named("icon_mode");
    }
}

// Sets every part both ways, since an item can be filled again with another state, as when the
// selection moves on.
void SelectionItemView::Fill(const SelectionOption& option, bool isSelected) const {
    SetLocalizedText(*m_name, option.Name);
    // An option without a picture hides the whole object instead of leaving an empty image.
    m_picture->Object().SetActive(option.Picture != nullptr);
    m_picture->Sprite = option.Picture;
    m_selected->SetActive(isSelected);
    m_arena->SetActive(option.IsArena);
}

}  // namespace zarn::lobby
