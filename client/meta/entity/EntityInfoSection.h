#pragma once
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/frame/MainSubSectionUILayer.h"

namespace zarn {
struct EntityInfoDataToGo;
class PersistentEquipmentData;
}  // namespace zarn

namespace zarn::army {
struct ArmyListAnimationModel;
}

namespace zarn::entity {

/// The place in which the player looks at one unit, hero, building or scroll: the one that an
/// EntityInfoDataToGo names.
class EntityInfoSectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    static constexpr const char *ENTITY_TYPE_SUB_LOCATION_KEY = "EntityType",
                                *ENTITY_ID_SUB_LOCATION_KEY = "EntityId",
                                *ENTITY_INFO_TAB_SUB_LOCATION_KEY = "EntityInfoTab",
                                *EQUIPMENT_SUB_LOCATION_KEY = "Equipment",
                                *PANEL_NEW_LVL_SUB_LOCATION_KEY = "PanelNewLvl";

    struct Needs {
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<army::ArmyListAnimationModel> ArmyList;
    };

    EntityInfoSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs);
    ~EntityInfoSectionUILayer() override;

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override;
    /// To the army, unless the player still reads of the new level.
    void Back() override;

 private:
    void OpenInternal() override;
    void CloseInternal() override;
    void SelectWanted();
    void ShowParts(bool isShown) const;
    void UpdateSubLocationData();
    void OnUpgradeMajorLvlScreen(bool isVisible);

    const Needs m;
    /// Chosen only once the screen is open: nobody would take it back if it could not open.
    std::unique_ptr<const EntityInfoDataToGo> m_wanted;
    /// Who comes back from another section finds what was shown.
    Ref<Prototype> m_lastShown;
};

}  // namespace zarn::entity
