#pragma once

#include <map>

#include "client/battle/entities/ComponentEvents.h"

namespace zarn::view {

ENUM(AuraSource, DEFAULT, SCROLL_BUFF)

/// The standing marks of scrolls that make a building yield more, one for each kind.
class BuildingAuraEffector final : public AbstractBuildingComponent,
                                   public IBuildingVisable,
                                   public IBuildingDying {
 public:
    /// Of a scroll the type is its ScrollActEnum.
    void ApplyAura(int auraType, AuraSource source = AuraSource::SCROLL_BUFF);
    void ClearAura(int auraType, AuraSource source = AuraSource::SCROLL_BUFF);
    void ClearAllAuras();
    void SetAurasVisibility(bool visible);

    void VisibleChanged(ClientBuildingVisibleState visibleState, bool isCameraVisible) override {
        SetAurasVisibility(isCameraVisible && visibleState == ClientBuildingVisibleState::Visible);
    }
    void ToDeath(DestroyBuildingEnum) override { ClearAllAuras(); }
    void Destroy() override;

 private:
    std::map<std::pair<AuraSource, int>, Live<SceneObject>> m_auraEffects;
};

}  // namespace zarn::view
