/*
 * Turns the server's notices about entities into stored data and, where wanted, into a window for
 * the player. A notice of an opening reaches the handler as a reward from the queue; the handler
 * finds the prototype, writes the news, the level and the state, and only then awaits the window
 * service. That service fills the model it shares with the window layer and ends its item once the
 * model raises EntityDone. Notices of a preview go to a free function that changes only the news
 * and the state. UseEntityOpen binds these parts to a scene.
 */
#include "client/meta/units/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/ParamNames.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/queue/SharedWindow.h"
#include "client/meta/units/EntityOpenWindow.h"
#include "client/net/messages/OnNews.h"
#include "client/sound/ParamNames.h"
#include "core/collections/DictionaryUtils.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/types/EntityTypes.h"

namespace zarn::units {
namespace {

using enum EntityAvailabilityState;
using queue::ReactiveQueueItemType;

// An id alone does not tell an entity, as each type has a dictionary of its own. So both numbers
// go into the log.
ParamsPairList Describe(int entityType, int entityId) {
    return {{CEParamNameI::EntityType, entityType}, {CEParamNameI::EntityId, entityId}};
}

/// Puts what is new into the window.
class EntityOpenUIService final : public queue::SharedWindow, public IInitializable {
 public:
    struct Needs {
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<queue::ReactiveRewardsStorage> Queue;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<EntityOpenWindowModel> Window;
    };

    // The base is built before m, so it copies Screens and Queue while needs is still whole. Only
    // then is needs moved away.
    explicit EntityOpenUIService(Needs needs)
        : SharedWindow({needs.Screens, needs.Queue}, ReactiveQueueItemType::OpenEntity,
                       LocationType::EntityOpen),
          m(std::move(needs)) {}

    // The window layer knows the model but not this service. This subscription is what carries the
    // player's going on over to the queue item.
    void Initialize() override {
        Subscriptions += m.Window->EntityDone.Subscribe([this] { EndItem(); });
    }

    /// Ends when the player goes on.
    Task<> ShowEntityOpenWindow(EntityOpenWindowDataToGo entity, CancellationToken token) {
        Ref<Prototype> shown = entity.Entity;
        // The window shows a building and its grade, so a building level is exchanged for the
        // building it belongs to. Which level it was survives only in entity.GradeIndex. Units,
        // heroes and scrolls go on unchanged.
        if (const auto level = boost::dynamic_pointer_cast<BuildingLevelType>(shown))
            shown = m.Entities->BuildingsByBuildingLevelsDictionary()[level];
        // The model is filled before the window is asked for, so that a window that opens now
        // finds its content. One that is open already learns of the change by the event raised in
        // the callback.
        m.Window->SelectPrototype(std::move(shown), entity.GradeIndex);
        return ShowAsync([this] { m.Window->EntityChanged.Raise(); }, std::move(token));
    }

 private:
    const Needs m;
};

class ReactiveRewardHandlerOpenEntity final : public queue::ReactiveRewardBehavior<OpenEntityNotification> {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<EntityResolver> Resolver;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<PersistentEntityStatesModel> States;
        std::shared_ptr<PersistentEntitiesLevelModel> Levels;
        std::shared_ptr<PersistentArmyNewSystemRepository> News;
        std::shared_ptr<PersistentClientFeatureToggleRepository> Toggles;
        std::shared_ptr<EntityOpenUIService> Window;
    };

    explicit ReactiveRewardHandlerOpenEntity(Needs needs)
        : ReactiveRewardBehavior(ReactiveQueueItemType::OpenEntity, needs.Messages), m(std::move(needs)) {}

 private:
    // An unknown type and an entity that is already open end here without a change. A silent
    // opening writes the data alone, any other one also marks the entity as new and shows it.
    Task<> HandleRewardAsync(Ref<OpenEntityNotification> opened, CancellationToken token) override {
        const int type = opened->EntityType, id = opened->EntityId;
        const Ref<Prototype> prototype = GetEntityByEntityTypeAndId(type, id);
        if (!prototype) co_return;
        if (opened->SilentOpen) {
            HVLogger::Info(
                "ReactiveRewardHandlerOpenEntity.HandleOpenRewardAsync::Unlocking new entity silently",
                Describe(type, id));
            // Neither marked as new nor shown, and a related entity is left alone. As this comes
            // before the check for Open, a silent notice passes on its level even when the entity
            // is open already.
            co_return UpdateData(*prototype, *opened);
        }
        DataSourcesUtils::ThrowIfDataNotReady(m.Entities, m.News);
        // Has to be read before UpdateData, which sets the state to Open: after it, each newcomer
        // would look like an old one and no window would come. A repeated notice for the same
        // entity ends here.
        if (m.States->GetStoredEntityState(*prototype) == Open) {
            HVLogger::Info(
                "ReactiveRewardHandlerOpenEntity.HandleOpenRewardAsync::Entity is already unlocked. "
                "Skipping..",
                Describe(type, id));
            co_return;
        }
        // The list of news is written before the state, so that whoever is told of the new state
        // already finds the entity among the new ones.
        m.News->AddNewPrototype(*prototype);
        UpdateData(*prototype, *opened);
        // A master comes with what it raises.
        const Ref<Entity> related = m.Upgrades->GetRelatedPrototype(*prototype);
        // A notice for Necromancer also opens Skeleton, with the level of the same notice:
        // Necromancer1 passes level 1 for both. The check keeps a related entity that is still
        // listed as new from being added again.
        if (related && !m.News->NewUnitsScrollsAndBuildings().Contains(related)) {
            m.News->AddNewPrototype(*related);
            UpdateData(*related, *opened);
        }
        // By now everything is stored. If the window is cancelled while it shows, the entities
        // stay open and new.
        co_await ShowWindow(prototype, std::move(token));
    }

    /// Null for what no army consists of. Throws HVKeyNotFoundException for an unknown id.
    Ref<Prototype> GetEntityByEntityTypeAndId(int type, int id) const {
        switch (type) {
            case EntityTypesBattleDictionary::BUILDING_LEVEL_TYPE:
                return GetValueEx(m.Entities->BuildingLevelTypesDictionary(), id);
            case EntityTypesBattleDictionary::BUILDING_TYPE:
                return GetValueEx(m.Entities->BuildingTypesDictionary(), id);
            case EntityTypesBattleDictionary::UNIT_TYPE:
                return GetValueEx(m.Entities->UnitTypesDictionary(), id);
            case EntityTypesBattleDictionary::SCROLL_TYPE:
                return GetValueEx(m.Entities->ScrollTypesDictionary(), id);
            default:
                HVLogger::Error("Invalid entity type", {{CEParamNameI::EntityType, type}});
                return nullptr;
        }
    }

    // Without an upgrade level in the notice, an empty level is passed on, and the state still
    // becomes Open.
    void UpdateData(const Entity& entity, const OpenEntityNotification& opened) const {
        const Ref<UpgradeLevel>& level = opened.UpgradeLevel;
        // Of a building its first level is opened, but it is improved as a whole.
        const bool isOfBuilding = level && level->Type == UpgradeTypeEnum::BUILDING;
        // Level and state can belong to different keys. For Shipyard1 the notice names the first
        // level of Shipyard: level 1 is stored under the building, by the owner id, while Open is
        // stored for the building level itself.
        m.Levels->TrySetCurrentUpgradeLevel(
            isOfBuilding ? EntityKey(BuildingType::Record.Id, level->OwnerId) : entity,
            level ? std::optional(level->Level) : std::nullopt);
        // Last, as whoever hears of it shows what the next level costs.
        m.States->SetEntityState(entity, Open);
    }

    Task<> ShowWindow(Ref<Prototype> prototype, CancellationToken token) const {
        using enum ClientFeatureToggleTypes;
        // Worked out here, while the prototype is still the building level. The window service
        // replaces it with the building, which no longer tells the grade.
        const auto grade = boost::dynamic_pointer_cast<BuildingLevelType>(prototype)
                               ? m.Resolver->GetGradeByEntity(prototype->EntityType(), prototype->Id)
                               : GradeIndex::WithoutGrade;
        // One of the two toggles is enough to leave the window out; what was stored before stays.
        // The prototype is copied into the call because the log entry still needs it, and with a
        // window that entry comes only after the player has gone on.
        if (!m.Toggles->IsFeatureEnabled(DisableEntityOpenWindow) && !m.Toggles->IsFeatureEnabled(FastUIMode))
            co_await m.Window->ShowEntityOpenWindow({prototype, grade}, std::move(token));
        HVLogger::Info("ReactiveRewardHandlerOpenEntity.ShowWindow::New entity has been opened",
                       {{CEParamNameS::Entity, prototype->ToString()},
                        {CEParamNameI::BuildingLevel, static_cast<int>(grade)}});
    }

    const Needs m;
};

/// The player can see it now, and hopes for it.
void OnNewOpenPreviewEntityMessageReceived(OpenPreviewEntityNotification& news,
                                           PersistentArmyNewSystemRepository& army,
                                           PersistentEntityStatesModel& states, EntityResolver& resolver) {
    army.ThrowIfDataNotReady();
    const EntityKey key(news.EntityType, news.EntityId);
    // Only Blocked may become Preview. Otherwise a late notice would take an Open entity back to
    // Preview, and a repeated one would list the same entity twice.
    if (states.GetStoredEntityState(key) != Blocked) {
        HVLogger::Info(
            "OpenPreviewEntityMessagesHandler.OnNewOpenPreviewEntityMessageReceived::Entity state is not "
            "Blocked. Skipping..",
            Describe(news.EntityType, news.EntityId));
        return;
    }
    const Ref<Entity> entity = resolver.GetEntity(news.EntityType, news.EntityId);
    // Left before anything is written, so an entity that cannot be resolved stays Blocked.
    if (!entity) return;
    army.AddNewPreviewUnit(*entity);
    states.SetEntityState(key, Preview);
}

}  // namespace

void UseEntityOpen(Container& scene) {
    scene.Bind<EntityOpenWindowModel>();
    BindWindow<EntityOpenWindowUILayer>(scene, "Units/Window");
    // Bound in both ways on purpose: the handler asks for the service by its own type, while
    // Initialize is called through the interface.
    scene.BindInterfacesAndSelfTo<EntityOpenUIService>();
    scene.BindInterfacesTo<ReactiveRewardHandlerOpenEntity>();
    net::OnNews(scene, &OnNewOpenPreviewEntityMessageReceived);
}

}  // namespace zarn::units
