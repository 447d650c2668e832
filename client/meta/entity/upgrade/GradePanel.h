#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "platform/motion/Tween.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::entity {

/// One level of a building, to be chosen.
class EntityInfoGradeItemView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Choose"};

    /// It cannot be chosen then.
    void SetAsLocked(bool isLocked) const;
    void SetAsSelected(bool isSelected) const;
    void SetAsNew(bool isNew) const { m_newIcon->SetActive(isNew); }

 private:
    Part<Image> m_rim{this, "Rim"};
    Part<TextLabel> m_grade{this, "Number"};
    Part<SceneObject> m_lock{this, "Lock"}, m_newIcon{this, "New"};
};

/// The levels of a building in a row, with an arrow at the one that is shown.
class EntityInfoGradePanelView final : public UIElement {
 public:
    struct Grade {
        bool IsLocked = false, IsNew = false;
    };

    Event<int> OnItemToggled;  // from 0

    /// A single grade is no choice, and hides the panel.
    void ShowGrades(const std::vector<Grade>& grades, int selected);

 protected:
    void OnCreated() override;

 private:
    void MoveArrow(const EntityInfoGradeItemView& item);
    std::vector<EntityInfoGradeItemView*> Items() const {
        return PartsNamed<EntityInfoGradeItemView>(*this, "Grade");
    }

    Part<SceneObject> m_root{this, "Row"};
    Part<RectTransform> m_arrow{this, "Pointer"};
    NotCopied<Ref<Tween>> m_arrowMoves;
    NotCopied<CompositeDisposable> m_presses;
};

}  // namespace zarn::entity
