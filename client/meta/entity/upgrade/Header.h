/*
 * Holds the name, the count and the lock of the header, and gives the base class the two fades
 * that bring it in and take it away.
 */
#pragma once
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/layout/LayoutGroups.h"
#include "client/meta/entity/EntityInfoView.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::entity {

/// What is shown, and how many cards of it the player has.
class ArmyEntityInfoScreenHeaderView final : public EntityInfoHidableViewAbstract {
 public:
    void SetEntityName(std::string name) const { m_name->SetText(std::move(name)); }
    void SetResourcesCount(std::string count) const;
    void SetLockedVisual(bool isLocked) const { m_lock->SetActive(isLocked); }
    // Makes the header transparent but leaves it active, so that the next fade in begins from
    // nothing.
    void RestoreTargetVisualState() const { CanvasGroupOf(*this).Alpha = 0; }

 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;

    Part<TextLabel> m_name{this, "Name"}, m_count{this, "Count"};
    Part<SceneObject> m_lock{this, "Lock"};
};

}  // namespace zarn::entity
