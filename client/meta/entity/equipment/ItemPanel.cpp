/*
 * Fills the panel about the selected item from the item selection of the screen model. Two
 * controllers share a base that follows this selection while the screen is on, and repeats the
 * same Show when the texts have to be localized. One writes the item's facts and what it changes
 * for its wearer, the other how far the wearer is with the item's set. Both turn actions into
 * lines through the base, which leaves out an action without a field for equipment. Errors while
 * lines or sets are built end up in the log and do not reach the selection.
 */
#include "client/meta/entity/equipment/ItemPanel.h"

#include "client/data/ParamNames.h"
#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/army/stats/ArmyEntitiesRepository.h"
#include "client/data/army/stats/DeltaFieldValueProvider.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/equipment/ItemCell.h"
#include "client/meta/entity/info/EquipmentLines.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/logging/HVLogger.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/utils/ParamNames.h"

namespace zarn::entity {
namespace {

const TemplateClass<EntityInfoEquipmentInfoCommonView> kEntityInfoEquipmentInfoCommonView;

// A rarity without a case here throws, so a new value of the enum needs its own text.
LocalizationStringIds NameOf(RarityEnum rarity) {
    using enum LocalizationStringIds;
    switch (rarity) {
        case RarityEnum::NORMAL:
            return RARITY_NORMAL;
        case RarityEnum::RARE:
            return RARITY_RARE;
        case RarityEnum::UNIQUE:
            return RARITY_UNIQUE;
        default:
            throw ArgumentOutOfRangeException("rarity");
    }
}

/// Of the worn pieces of a set, of which there is at least one.
int LowestLevel(const EquipmentSlots& worn) {
    // The projection compares the pieces by Level alone: levels 3, 1 and 2 give 1. For an empty
    // range the result would be the end iterator, which must not be dereferenced.
    return (*std::ranges::min_element(worn, {}, [](const auto& item) { return item->Level; }))->Level;
}

/// How far the set of the selected item is, and what each of its levels gives.
class EntityInfoEquipmentInfoSetView final : public UIElement {
 public:
    Part<TextLabel> SetNameText{this, "SetName"}, EquippedCountText{this, "Equipped"},
        SetLevelText{this, "SetLevel"};
    Part<UIButton> InfoButton{this, "SetInfo"};
    Part<DeltaFieldsEquipmentView> Lines{this, "SetLines"};
};
const TemplateClass<EntityInfoEquipmentInfoSetView> kEntityInfoEquipmentInfoSetView;

/// The base of the two halves of the panel.
class ItemFactsController : public EntityInfoAbstractController, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<ArmyEntitiesRepository> Army;
        std::shared_ptr<DeltaFieldValueProvider> Values;
    };

    // Texts are written into the view as finished strings, so another language needs the whole
    // Show once more, with the selection as it is now.
    void Localize() override {
        if (Model->IsOnScreenNow().Value()) Show(Model->ItemSelection().Value());
    }

 protected:
    // The base class is initialised before m, so it reads needs.Model while the rest has not been
    // moved away yet.
    explicit ItemFactsController(Needs needs)
        : EntityInfoAbstractController(needs.Model), m(std::move(needs)) {}

    void Subscribe() override {
        WhileOnScreen += Model->ItemSelection().Subscribe(
            [this](const EntityInfoEquipmentSelection& selection) { Show(selection); });
    }
    virtual void Show(const EntityInfoEquipmentSelection& selection) = 0;

    // Read from the model at each call and not kept, so lines, hints and sets follow the entity
    // selected at that moment. There must be a selection, as it is dereferenced.
    const Prototype& Wearer() const { return *Model->Selection().Value().Prototype; }
    /// What the action does for the wearer; none for what players are not told.
    std::optional<DeltaFieldEquipmentData> LineOf(const FunctionDescriptor& action) const {
        // Type, id and name together identify the field. The same action may therefore give a line
        // for one wearer and none for another.
        const ArmyField* const field = m.Army->GetArmyEntity(Wearer()).FieldForEquipment(
            {action.EntityType, action.EntityId, action.FieldName});
        if (!field) return std::nullopt;
        return DeltaFieldEquipmentData{.Field = field, .Value = action.Value};
    }

    const Needs m;
};

class EntityInfoEquipmentInfoCommonController final : public ItemFactsController {
 public:
    // By the time the view is looked up, the parameter has been moved from; this is why m.View is
    // used and not needs.View.
    EntityInfoEquipmentInfoCommonController(Needs needs,
                                            std::shared_ptr<EntityInfoEquipmentItemCustomizerUtil> customizer)
        : ItemFactsController(std::move(needs)),
          m_customizer(std::move(customizer)),
          m_view(&m.View->Element<EntityInfoEquipmentInfoCommonView>()) {}

 private:
    void Show(const EntityInfoEquipmentSelection& selection) override {
        // The two objects get opposite states from the same condition. Without an item the method
        // ends here, and the former texts stay in the hidden part.
        m_view->Root->SetActive(selection.Item != nullptr);
        m_view->SelectItemFromInventoryText->SetActive(!selection.Item);
        if (!selection.Item) return;
        ShowItem(*selection.Item);
        // The facts are already written at this point, so an error in the lines leaves name,
        // picture and description on the panel.
        try {
            ShowLines(*selection.Item);
        } catch (const std::exception&) {
            HVLogger::Exception("EntityInfoEquipmentInfoCommonController.ShowLines",
                                {{CEParamNameI::EquipmentId, selection.Item->Id}}, std::current_exception());
        }
    }

    void ShowItem(const EquipmentLevelType& item) const {
        Localization& texts = Localization::Instance();
        m_view->LevelText->SetText(std::to_string(item.Level));
        // ItemName and Desc are localization strings that are parsed at each call, not ready
        // texts.
        m_view->NameText->SetText(texts.ParseLocalizationString(item.ItemName));
        m_view->RarityText->SetText(Localized(NameOf(item.Rarity)));
        m_view->DescriptionText->SetText(texts.ParseLocalizationString(item.Desc));
        m_view->RarityRecolorer->SetColor(item.Rarity);
        // The result is assigned even when it is null, so the icon of the item before does not
        // stay.
        m_view->EquipmentImage->Sprite = m_customizer->FindSprite(item);
    }

    void ShowLines(const EquipmentLevelType& item) const {
        std::vector<DeltaFieldEquipmentData> lines;
        // The actions are looked up by the wearer's id only after this check has passed.
        if (WornEquipment::CanEquipItem(Wearer(), item)) {
            for (const Ref<FunctionDescriptor>& action : item.ActionsByTypeId[Wearer().Id]->Actions) {
                if (auto line = LineOf(*action)) lines.push_back(std::move(*line));
            }
        } else {
            HVLogger::Error("Can not equip item to selected entity");
        }
        // Also called with no lines at all, after the error above or when no action has a field,
        // so that those of the former item go away.
        m_view->Lines->SetData(lines, *m.Values);
        // Has to follow SetData, since the number of lines may have changed and the layouts around
        // depend on it.
        RecalculateLayoutsAround(m_view->Lines->Object());
    }

    const std::shared_ptr<EntityInfoEquipmentItemCustomizerUtil> m_customizer;
    const Live<EntityInfoEquipmentInfoCommonView> m_view;
};

class EntityInfoEquipmentInfoSetController final : public ItemFactsController {
 public:
    EntityInfoEquipmentInfoSetController(Needs needs, std::shared_ptr<PersistentEquipmentSetsData> sets)
        : ItemFactsController(std::move(needs)),
          m_sets(std::move(sets)),
          m_view(&m.View->Element<EntityInfoEquipmentInfoSetView>()) {
        // The hint is built when it is asked for, not now, because the wearer may change between
        // unit and hero while the view stays the same.
        m_view->InfoButton->HintBuilder = [this] { return Hint(); };
    }

 private:
    RichHintData Hint() const {
        // The cast to a reference throws std::bad_cast for a wearer that is no UnitType.
        const bool isHero = dynamic_cast<const UnitType&>(Wearer()).Hero();
        return {.DescriptionText = Localized(isHero ? LocalizationStringIds::SET_HINT_HERO
                                                    : LocalizationStringIds::SET_HINT_UNIT)};
    }

    void Show(const EntityInfoEquipmentSelection& selection) override {
        const Ref<EquipmentLevelType>& item = selection.Item;
        // ShowSet reads the entry of this wearer without a check of its own, so an item without
        // one must be stopped here. The order also keeps a null item from being dereferenced.
        bool isShown = item && item->ActionsByTypeId.Contains(Wearer().Id);
        try {
            if (isShown) ShowSet(*item, selection.SlotIndex.has_value());
        } catch (const std::exception&) {
            // A set that failed halfway is hidden rather than shown with a mix of old and new
            // texts. ToString below needs no null check, as the try block does its work only for
            // an existing item.
            isShown = false;
            HVLogger::Exception("EntityInfoEquipmentInfoSetController.Show",
                                {{CEParamNameS::EquipmentLevelType, item->ToString()},
                                 {CEParamNameS::Entity, Wearer().ToString()}},
                                std::current_exception());
        }
        m_view->SetActive(isShown);
        RecalculateLayoutsAround(m_view->Object());
    }

    void ShowSet(const EquipmentLevelType& item, bool isWorn) const;

    const std::shared_ptr<PersistentEquipmentSetsData> m_sets;
    const Live<EntityInfoEquipmentInfoSetView> m_view;
};

/// The set of an item in the storage is never complete.
void EntityInfoEquipmentInfoSetController::ShowSet(const EquipmentLevelType& item, bool isWorn) const {
    using enum LocalizationStringIds;
    const int setId = item.ActionsByTypeId[Wearer().Id]->SetId;
    const auto& levels = m_sets->AllSetsDictionary()[setId];
    const EntitySetInfo& sets = m_sets->SetsDictionary()[Wearer()];
    // A wearer with no piece of this set has no entry; the empty list then makes the count 0.
    const EquipmentSlots worn = sets.EquippedItemsBySet.GetOr(setId, EquipmentSlots());
    const int needed = PersistentEquipmentSetsData::GetItemsCountNeedToEquipFromSetForEntity(Wearer());
    // An item from the storage counts as incomplete even if the wearer has enough pieces on. With
    // 4 needed, 3 worn pieces are not complete either.
    const bool isComplete = isWorn && worn.Count() >= needed;
    // The current level is looked up only for a complete set; otherwise 0 stands for no level
    // reached. If it is 2, the lines of levels 1 and 2 become active and that of level 3 does not.
    const int reached = isComplete ? sets.SetInfosByItems[item.Id].CurrentLevelSet->Level : 0;

    std::vector<DeltaFieldEquipmentData> lines;
    // Each level gives one line at most: the first action that has a field. Actions without one
    // are passed over, and a level with none but those gets no line.
    for (const Ref<EquipmentLevelSet>& level : levels) {
        for (const Ref<FunctionDescriptor>& action : level->Actions) {
            auto line = LineOf(*action);
            if (!line) continue;
            line->Set = {.IsActive = reached >= level->Level, .Level = level->Level};
            lines.push_back(std::move(*line));
            break;
        }
    }
    // The name is taken from the first level, so a set needs at least one.
    m_view->SetNameText->SetText(Localization::Instance().ParseLocalizationString(levels[0]->ItemName));
    m_view->EquippedCountText->SetText(Localized(EQUIPPED_0_1, worn.Count(), needed));
    // LowestLevel runs only for a complete set, whose count has reached the number needed, so worn
    // is not empty as long as that number is above 0. Pieces of levels 3, 2 and 3 show 2.
    m_view->SetLevelText->SetText(
        Localized(EQUIPMENT_SET_LEVEL_0, isComplete ? std::to_string(LowestLevel(worn)) : Localized(DASH)));
    m_view->Lines->SetData(lines, *m.Values);
}

}  // namespace

void UseItemPanel(Container& scene) {
    scene.BindInterfacesTo<EntityInfoEquipmentInfoCommonController>();
    scene.BindInterfacesTo<EntityInfoEquipmentInfoSetController>();
}

}  // namespace zarn::entity
