/*
 * Declares the section that shows the army list under the full top bar. Opening and closing both
 * go through ShowParts, so the list and the books indicator appear and vanish together.
 */
#pragma once
#include "client/meta/army/ArmyListView.h"
#include "client/meta/frame/MainSubSectionUILayer.h"

namespace zarn::army {

/// The place with the list of the player's army.
class ArmySectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    ArmySectionUILayer(std::shared_ptr<frame::SectionFrame> frame, std::shared_ptr<ArmyListView> view,
                       std::shared_ptr<ArmyListAnimationModel> animation)
        : MainSubSectionUILayer(
              std::move(frame), LocationType::Army,
              {frame::MainSubSectionViewElements::FullTopBar, frame::ScreenBackground::ArmyView}),
          m_view(std::move(view)),
          m_animation(std::move(animation)) {}

    void Back() override;

 private:
    void OpenInternal() override;
    void CloseInternal() override { ShowParts(false); }
    // Const holds because the view and the top bar are changed through pointers, while no field of
    // the section is.
    void ShowParts(bool isShown) const;
    void UpdateSubLocationData();

    const std::shared_ptr<ArmyListView> m_view;
    const std::shared_ptr<ArmyListAnimationModel> m_animation;
};

}  // namespace zarn::army
