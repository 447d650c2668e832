#include "client/meta/lobby/choice/SelectionWindow.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::lobby {
namespace {

const TemplateClass<SelectionItemView> kSelectionItemView;
const TemplateClass<SelectionWindowView> kSelectionWindowView;

}  // namespace

void SelectionItemView::Fill(const SelectionOption& option, bool isSelected) const {
    m_name->SetText(option.Name);
    m_picture->Object().SetActive(option.Picture != nullptr);
    m_picture->Sprite = option.Picture;
    m_selected->SetActive(isSelected);
    m_arena->SetActive(option.IsArena);
}

}  // namespace zarn::lobby
