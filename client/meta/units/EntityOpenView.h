#pragma once
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/widgets/Switches.h"
#include "client/meta/entity/info/InfoTab.h"
#include "client/meta/entity/upgrade/GradePanel.h"
#include "client/meta/preview/StagePicture.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::units {

/// What is told of the newcomer. It slides in from the right.
class EntityOpenInfoView final : public UIElement {
 public:
    Part<TextLabel> Name{this, "Name"};
    Part<entity::EntityInfoGradePanelView> GradePanel{this, "Grades"};
    /// To the unit that it raises, or that has raised it.
    Part<UIButton> SwitchPrototypeButton{this, "SwitchPrototype"};
    Part<entity::ArmyEntityInfoScreenInfoTabView> Facts{this, "Facts"};
};

/// Introduces something new in the army. All of it comes and goes one after the other.
class EntityOpenView final : public OrderedWindowAbstract {
 public:
    Part<preview::StagePicture> Stage{this, "Stage"};
    Part<EntityOpenInfoView> Info{this, "Info"};
    Part<UIButton> ContinueButton{this, "Continue"};

    UIAnimationState& AnimationState() const { return *Live(Object().GetComponent<UIAnimationState>()); }

    void SetCommonInformation(FactionEnum faction, LocalizationStringIds header) const;
    /// Nothing can be seen or pressed.
    void PrepareWindow() const;
    Task<> AnimateWindowShowAsync(bool isScroll, CancellationToken token) const;
    Task<> AnimateWindowHideAsync(CancellationToken token) const;
    void DataParts(DataFields& data);

 private:
    Part<CanvasGroup> m_header{this, "Header"}, m_flag{this, "Flag"}, m_renderer{this, "Renderer"};
    Part<SceneObject> m_scrollUpVfx{this, "ScrollUp"};
    Part<TextLabel> m_headerText{this, "HeaderText"};
    UIFactionSpecificImage m_flagImage{this, "Crest"};
    UIFactionSpecificColor m_flagBackground{this, "Cloth"};
};

}  // namespace zarn::units
