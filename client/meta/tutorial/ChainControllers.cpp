#include "client/app/utils/EntityUtils.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/PersistentEquipmentSetsData.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/meta/talents/TalentsScreen.h"
#include "client/meta/tutorial/Installer.h"
#include "client/meta/tutorial/TutorialProgress.h"
#include "core/tasks/TaskUtils.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

// Some chains show what only the running game knows. These write it into the states of their tasks.

namespace zarn::tutorial {
namespace {

using Chain = TutorialProgressRepository::Chain;
using State = std::shared_ptr<TutorialState>;

Chain FindActiveChain(const TutorialProgressRepository& progress, TutorialChainTrigger trigger) {
    const auto& chains = progress.ActiveChains();
    const auto found = std::ranges::find(
        chains, trigger, [](const Chain& chain) { return chain->TutorialChainData->Trigger; });
    return found == chains.end() ? nullptr : *found;
}

/// Shows the arena of the faction that has one.
class TutorialArenaChainController final : public IInitializable, public DisposableWithCts {
 public:
    TutorialArenaChainController(std::shared_ptr<TutorialProgressRepository> progress,
                                 std::shared_ptr<PersistentFeaturePacksRepository> packs,
                                 std::shared_ptr<TutorialActiveStateRepository> states)
        : m_progress(std::move(progress)), m_packs(std::move(packs)), m_states(std::move(states)) {}
    void Initialize() override {
        SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_progress, m_packs);
    }

 private:
    void OnDataReady() const {
        const Chain chain = FindActiveChain(*m_progress, TutorialChainTrigger::FeaturePackArena);
        if (!chain) return;
        // The dark arena may be open before the player has the dark army.
        const bool isDark = m_packs->IsFeaturePackEnabled(FeaturePackEffectEnum::ArenaDark) &&
                            m_packs->IsFeaturePackEnabled(FeaturePackEffectEnum::ChangeFaction);
        const FactionEnum faction = isDark ? FactionEnum::DARK : FactionEnum::LIGHT;
        for (const TutorialTaskPtr& task : chain->TutorialChainData->TutorialTasks) {
            for (const State& state : task->TutorialStates) {
                if (state->DynamicStateData != DynamicStateData::Faction) continue;
                state->SubLocationDatas = {{"Faction", static_cast<int>(faction)}};
                m_states->UpdateActiveState();
            }
        }
    }

    const std::shared_ptr<TutorialProgressRepository> m_progress;
    const std::shared_ptr<PersistentFeaturePacksRepository> m_packs;
    const std::shared_ptr<TutorialActiveStateRepository> m_states;
};

/// Scrolls the tree of talents to the milestone that the tutorial is about.
class TutorialTalentsScrollController final : public IInitializable, public DisposableWithCts {
 public:
    TutorialTalentsScrollController(std::shared_ptr<TutorialProgressRepository> progress,
                                    std::shared_ptr<talents::TalentsScreenModel> screen)
        : m_progress(std::move(progress)), m_screen(std::move(screen)) {}
    void Initialize() override {
        SubscribeToAllDataReady(
            [this] {
                const Chain chain =
                    FindActiveChain(*m_progress, TutorialChainTrigger::TalentsMilestoneReached);
                m_screen->TutorialMilestoneId.reset();
                if (chain) m_screen->TutorialMilestoneId = chain->TutorialChainData->MilestoneId;
            },
            Cts.Token(), m_progress);
    }

 private:
    const std::shared_ptr<TutorialProgressRepository> m_progress;
    const std::shared_ptr<talents::TalentsScreenModel> m_screen;
};

/// Leads the player to the unit that can wear a whole set, and then from item to item.
class TutorialEquipmentsSetChainController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<TutorialProgressRepository> Progress;
        std::shared_ptr<PersistentEquipmentSetsData> Sets;
        std::shared_ptr<PersistentEntitiesManipulator> Army;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<TutorialActiveStateRepository> States;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    };

    explicit TutorialEquipmentsSetChainController(Needs needs) : m(std::move(needs)) {}
    void Initialize() override {
        SubscribeToAllDataReady([this] { Fill(); }, Cts.Token(), m.Progress, m.Sets);
        Subscriptions += m.Army->OnItemsChanged.Subscribe([this](const auto&) { Fill(); });
    }

 private:
    static constexpr auto ENTITY_TYPE = "EntityType", ENTITY_ID = "EntityId", EQUIPMENT = "Equipment",
                          INVENTORY_TAB = "EntityInfoTab", FACTION = "Faction";
    enum ArmyTab { kHero, kUnit };
    struct Target {
        Ref<Entity> Wearer;
        int NextItem = 0;  // 0 when all are on
    };

    TutorialTaskPtr CurrentTask() const {
        const Chain chain = FindActiveChain(*m.Progress, TutorialChainTrigger::GetEquipmentSet);
        const TutorialTaskPtr task = chain ? chain->CurrentTask() : nullptr;
        const bool isIt = task && task->FinishCondition == TutorialTaskFinishCondition::ItemsSetEquipped;
        return isIt ? task : nullptr;
    }

    void Fill() const {
        const TutorialTaskPtr task = CurrentTask();
        if (!task) return;
        // The player may have sold what the task was about.
        const std::optional<Target> target = FindTarget();
        if (!target) return TaskUtils::HVForgetWithCancelling(m.Progress->CompleteAsync(task));
        FillStates(task->TutorialStates, *target);
        m.States->UpdateActiveState();
    }

    static FactionEnum FactionOf(const Entity& prototype) {
        return EntityUtils::GetFactionByPrototype(dynamic_cast<const Prototype&>(prototype));
    }

    /// In the army that the player sees, as the other may still be closed: whoever wears most of a set that
    /// he owns, or else the first who could wear one.
    std::optional<Target> FindTarget() const {
        const auto full = m.Sets->GetFullSetsData();
        std::optional<std::pair<EntityKey, int>> best;
        std::size_t most = 0;
        for (const auto& [wearer, sets] : full) {
            const Ref<Entity> prototype = m.Upgrades->GetPrototypeById(wearer.EntityType, wearer.EntityId);
            if (FactionOf(*prototype) != m.Factions->SelectedFaction().Value()) continue;
            const auto worn = EquipmentSets::GetEquippedItemsBySetId(
                wearer.EntityId, m.Equipment->GetEquippedItemsForPrototype(wearer));
            for (const auto& [id, items] : sets) {
                const EquipmentSlots* const wornOfSet = worn.Find(id);
                const std::size_t count = wornOfSet ? wornOfSet->size() : 0;
                if (best && count <= most) continue;
                best = {wearer, id};
                most = count;
            }
        }
        if (!best) return std::nullopt;
        const auto& [wearer, set] = *best;
        Target target{.Wearer = m.Upgrades->GetPrototypeById(wearer.EntityType, wearer.EntityId)};
        const EquipmentSlots missing = m.Equipment->GetStorageItemsForPrototype(
            *target.Wearer, m.Equipment->GetEquippedItemsForPrototype(wearer));
        for (const auto& item : missing) {
            const auto* const actions = item->ActionsByTypeId.Find(wearer.EntityId);
            if (actions && (*actions)->SetId == set && target.NextItem == 0) target.NextItem = item->Id;
        }
        return target;
    }

    static bool Names(const State& state, std::string_view place) {
        return std::ranges::count(state->SubLocationDatas, place, &SubLocationData::Type) > 0;
    }
    static void SetPlace(const State& state, std::string_view type, int id) {
        for (SubLocationData& place : state->SubLocationDatas) {
            if (place.Type == type) place.Id = id;
        }
    }

    void FillStates(const std::vector<State>& states, const Target& target) const {
        // A puppet is reached through its master.
        const Ref<Entity> shown = m.Upgrades->GetMasterPrototype(target.Wearer);
        const auto* const unit = dynamic_cast<const UnitType*>(shown.get());
        const bool isHero = unit && unit->Hero();
        const FactionEnum other =
            FactionOf(*shown) == FactionEnum::LIGHT ? FactionEnum::DARK : FactionEnum::LIGHT;
        for (const State& state : states) {
            if (state->Location == LocationType::Army) {
                if (state->SubLocationDatas.empty()) {
                    state->ArrowSlot.Pattern =
                        isHero ? SlotNames::ARMY_HERO_TAB_SLOT_NAME : SlotNames::ARMY_UNIT_TAB_SLOT_NAME;
                } else if (Names(state, FACTION)) {
                    SetPlace(state, FACTION, static_cast<int>(other));
                } else {
                    state->SetSlotEquipmentData(shown->EntityType(), shown->Id, 0);
                }
            } else if (state->Location == LocationType::EntityInfo) {
                const Entity& entity =
                    state->ArrowSlot.Pattern == SlotNames::SLAVE_SLOT_NAME ? *shown : *target.Wearer;
                SetPlace(state, ENTITY_TYPE, entity.EntityType());
                SetPlace(state, ENTITY_ID, entity.Id);
                SetPlace(state, EQUIPMENT, target.NextItem);
                state->SetSlotEquipmentData(entity.EntityType(), entity.Id,
                                            Names(state, INVENTORY_TAB) ? target.NextItem : 0);
            }
        }
    }

    const Needs m;
};

}  // namespace

void UseChainControllers(Container& scene) {
    scene.BindInterfacesTo<TutorialEquipmentsSetChainController>();
    scene.BindInterfacesTo<TutorialArenaChainController>();
    scene.BindInterfacesTo<TutorialTalentsScrollController>();
}

}  // namespace zarn::tutorial
