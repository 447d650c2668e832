/*
 * Shows the army of the selected faction as cards and keeps them current while the place is open.
 * The subscription to the selected faction starts Fill, which fades out the old cards, rebuilds
 * the four groups and plays an entrance. The other subscriptions redraw single cards or refresh
 * the marks for news. They find their card through m_cards, which holds just what is on show, so
 * changes elsewhere are dropped. Card views stay in their groups from one fill to the next and go
 * back to the director on closing.
 */
#include "client/meta/army/ArmyListController.h"
#include "client/app/ParamNames.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/locations/DataToGo.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/army/ArmyCards.h"
#include "client/meta/army/ArmyListView.h"
#include "client/meta/faction/MainSelectedFactionView.h"
#include "client/meta/frame/TopBar.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/ui/UiTweens.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/types/EntityTypes.h"

namespace zarn::army {
namespace {

constexpr Seconds kFadeOut{0.5}, kArrowMove{1}, kQuickArrowMove{0.5};

/// Fills the list with the army of the selected faction, and keeps the cards up to date while it is open.
class ArmyListController final : public PlaceController {
 public:
    struct Needs {
        std::shared_ptr<ArmyListView> View;
        std::shared_ptr<ArmyListRepository> Army;
        std::shared_ptr<ArmyListAnimationModel> Animation;
        std::shared_ptr<ArmyCards> Cards;
        std::shared_ptr<rewards::UIMainCommonRewardDirector> Director;
        std::shared_ptr<frame::UIMainDefaultTopBar> TopBar;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<PersistentUpgradesRepository> Chains;
        std::shared_ptr<BattleDictionaryDataSource> Rules;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<PersistentEntityStatesModel> States;
        std::shared_ptr<PersistentCardsRepository> OwnCards;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentAccountScrollsRepository> Scrolls;
        std::shared_ptr<PersistentArmyNewSystemRepository> News;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<RichHintUIService> Hints;
    };

    explicit ArmyListController(Needs needs) : PlaceController(LocationType::Army), m(std::move(needs)) {}

 private:
    void OnOpen() override;
    void OnClose() override;

    void FollowCards();
    void FollowNews();
    void FollowCounts(ReactiveDictionary<int, int>& counts, const std::function<void(int)>& update);

    Task<> Fill(FactionEnum faction);
    void ConstructCardsGroup(ArmyItemType group, FactionEnum faction);
    Card& MakeCard(const Prototype& prototype, Transform& place) const;
    void TakeBack(ArmyItemType group, std::size_t count) const;

    /// Nothing happens for what is not on show.
    void Update(const EntityKey& entity) const;
    void UpdateNews(const Ref<Entity>& entity) const;
    void SetNewIconsOnToggles() const;
    void OnPressed(const Ref<Prototype>& prototype) const;

    const Needs m;
    Period m_filling{WhileOpen};
    // Made on the first opening and kept for later ones, so OnClose leaves it alone.
    std::unique_ptr<frame::UIButtonDynamicEffector> m_tabEffect;
    // A card on show together with what it was drawn from. The press subscription lives in the
    // entry, so removing the entry also takes the old handler off a card that is about to be
    // reused.
    struct Shown {
        Ref<zarn::Prototype> Prototype;
        Live<army::Card> Card;
        Subscription Press;
    };
    Map<EntityKey, std::shared_ptr<Shown>> m_cards{Present};
};

void ArmyListController::OnOpen() {
    if (!m_tabEffect) {
        std::vector<frame::BottomToggleView*> tabs;
        for (const ArmyItemType group : kArmyGroups) tabs.push_back(&m.View->Tab(group));
        m_tabEffect = std::make_unique<frame::UIButtonDynamicEffector>(
            tabs, *m.View->Arrow, &*m.View->TabsChecker, kArrowMove, kQuickArrowMove);
    }
    // No other line starts a fill, so the first cards after opening depend on this subscription
    // delivering the current faction at once.
    WhileOpen += m.Factions->SelectedFaction().Subscribe(
        [this](FactionEnum faction) { TaskUtils::HVForgetWithCancelling(Fill(faction)); });
    FollowCards();
    FollowNews();
}

void ArmyListController::OnClose() {
    m.View->ScrollListAlphaGroup->Alpha = 0;
    // Entries go before the cards are destroyed, so no update can reach a card that is gone. An
    // empty map also tells the next Fill that there is nothing to fade out.
    m_cards.Clear();
    for (const ArmyItemType group : kArmyGroups) TakeBack(group, 0);
    const auto& selector = m.TopBar->Element<faction::MainSelectedFactionView>();
    selector.LightFactionNotificationView->SetValue(false);
    selector.DarkFactionNotificationView->SetValue(false);
}

// Brings changes from several sources down to the key of a card. Sources that speak of levels,
// card ids or scroll ids are translated first, since m_cards knows only the prototypes in the
// list.
void ArmyListController::FollowCards() {
    WhileOpen += m.Manipulator->OnUpgradeChanged.Subscribe(
        [this](const UpgradeChangedData& change) { Update(*change.Entity); });
    WhileOpen += m.States->EntityStateUpdated.Subscribe([this](const EntityKey& entity) {
        // The state of a building is reported under its current level, but its card is kept under
        // the building itself. A known level is therefore exchanged for the building that owns it;
        // other keys are used as they come.
        const Ref<BuildingLevelType>* const level =
            entity.EntityType == EntityTypesBattleDictionary::BUILDING_LEVEL_TYPE
                ? m.Rules->BuildingLevelTypesDictionary().Find(entity.EntityId)
                : nullptr;
        Update(level ? EntityKey(*m.Rules->BuildingsByBuildingLevelsDictionary()[*level]) : entity);
    });
    FollowCounts(m.OwnCards->CardsCollection(), [this](int card) {
        // Looks the owner up backwards, from the card id to the prototype. A card id without an
        // owner is ignored.
        if (const auto* const owner = m.Chains->CardIdByPrototype().TryGetKey(card)) Update(*owner);
    });
    const auto updateScroll = [this](int id) { Update({EntityTypesBattleDictionary::SCROLL_TYPE, id}); };
    FollowCounts(m.Scrolls->ScrollsCount(), updateScroll);
    FollowCounts(m.Scrolls->ScrollsExperience(), updateScroll);
    // The books are shared by the scrolls, so a new amount can change what each scroll card shows,
    // not just one. Update redraws cards without altering m_cards, which keeps this loop valid.
    WhileOpen += m.Currencies->BooksCurrency().Changes().Subscribe([this](int) {
        for (const auto& [key, shown] : m_cards) {
            if (dynamic_cast<const ScrollType*>(&*shown->Prototype)) Update(key);
        }
    });
}

// Passes on only the key that was added or replaced, not the count, because the card is drawn anew
// from the repositories. Removed keys are not followed. Each handler holds its own copy of the
// function, so callers may pass a temporary.
void ArmyListController::FollowCounts(ReactiveDictionary<int, int>& counts,
                                      const std::function<void(int)>& update) {
    WhileOpen += counts.ObserveAdd().Subscribe([update](const auto& change) { update(change.Key); });
    WhileOpen += counts.ObserveReplace().Subscribe([update](const auto& change) { update(change.Key); });
}

// Added and removed entries both count, since a mark must disappear as well as appear. The second
// argument of follow says where a change keeps its entity: in the value for the first two
// collections, in the key for the one that counts items.
void ArmyListController::FollowNews() {
    const auto follow = [this](auto& collection, auto entityOf) {
        const auto update = [this, entityOf](const auto& change) { UpdateNews(entityOf(change)); };
        WhileOpen += collection.ObserveAdd().Subscribe(update);
        WhileOpen += collection.ObserveRemove().Subscribe(update);
    };
    follow(m.News->NewUnitsScrollsAndBuildings(), [](const auto& change) { return change.Value; });
    follow(m.News->NewPreviewUnits(), [](const auto& change) { return change.Value; });
    follow(m.News->NewItemsCountByPrototypes(), [](const auto& change) { return change.Key; });
    WhileOpen += m.News->PrototypesWithSomethingNew().ObserveCountChanged().Subscribe(
        [this](int) { SetNewIconsOnToggles(); });
    // Who leads the dark for the first time is here before the server has granted it.
    WhileOpen += SubscribeToAllDataReady([this] { SetNewIconsOnToggles(); }, m.Packs);
}

Task<> ArmyListController::Fill(FactionEnum faction) {
    // The token of this fill goes to both places where it waits, the fade-out and the entrance.
    const CancellationToken token = m_filling.BeginAnew();
    // Right after opening there are no cards, so the fade is skipped and the list is built without
    // delay.
    if (m_cards.Count() > 0) co_await FadeTo(*m.View->ScrollListAlphaGroup, 0, kFadeOut)->Ended(token);
    m.View->ScrollListAlphaGroup->Alpha = 0;

    // The former entries must be gone before the groups are built, or reused cards would keep the
    // press handlers of the prototypes they showed before.
    m_cards.Clear();
    for (const ArmyItemType group : kArmyGroups) ConstructCardsGroup(group, faction);
    SetNewIconsOnToggles();
    // Has to come after the last card is placed and before the entrance, because the moving
    // entrance takes the positions it finds as its targets.
    m.View->Recalculate();

    m.View->AnimationState().SetUIAnimationState(true);
    // Resets the state however the fill ends, also when a cancellation leaves through the co_await
    // below. The view may be gone by then, hence the check.
    const Subscription whenOver([view = Live(&*m.View)] {
        if (view) view->AnimationState().SetUIAnimationState(false);
    });
    using enum ArmyListCardsAnimationType;
    // A requested entrance serves for one fill. If FadeAnimation was set, this fill fades in, and
    // the next change of faction moves the cards without delay.
    const auto entrance = std::exchange(m.Animation->ArmyListCardsAnimationType, MoveAnimation);
    co_await (entrance == FadeAnimation
                  ? m.View->AnimateCardsFadeAsync(token)
                  : m.View->AnimateCardsMoveAsync(entrance == MoveAnimationWithDelay, token));
}

// Fits the group's cards to its prototypes, reusing those left from the last fill. With 5 cards
// there and 7 prototypes, places 0 to 4 are reused and 2 cards are made; with 3 prototypes, the
// last 2 are destroyed at the end. Reuse works because scrolls have a group to themselves, so a
// card never has to change its kind.
void ArmyListController::ConstructCardsGroup(ArmyItemType group, FactionEnum faction) {
    m.Army->SortItems(faction, group);
    const ArmyListRepository::Prototypes& prototypes = m.Army->Of(faction, group);
    // An empty list is reported but does not stop the fill: the loop is passed over, TakeBack
    // removes leftover cards, and Recalculate then hides the group.
    if (prototypes.IsEmpty()) {
        HVLogger::Error(
            "ArmyListController.ConstructCardsGroup::Empty prototype list!",
            {{CEParamNameS::EntityTypeName, EnumText(group)}, {CEParamNameS::Faction, EnumText(faction)}});
    }
    ArmyGroupView& view = m.View->Group(group);
    for (int place = 0; const Ref<Prototype>& prototype : prototypes) {
        if (place == std::ssize(view.Shown)) view.Shown.push_back(&MakeCard(*prototype, *view.Cards));
        Card& card = *view.Shown[place++];
        // The slot is named after the entity's type and id, so a reused card needs it set again
        // for its new prototype.
        m.Director->AddTutorialSlot(
            card, fmt::format(SlotNames::ARMY_LIST_SLOT_NAME, prototype->EntityType(), prototype->Id));
        card.TutorialSlotView->SetVisualSettings(-212, Vector3(2.5f));
        // The handler keeps its own reference to the prototype instead of a place in the list,
        // which a later sort may give to another.
        m_cards.Set(*prototype, std::make_shared<Shown>(Shown{
                                    prototype, &card, card.OnSinglePressEvent().Subscribe([this, prototype] {
                                        OnPressed(prototype);
                                    })}));
        m.Cards->CustomizeItem(card, prototype);
    }
    TakeBack(group, prototypes.Count());
}

Card& ArmyListController::MakeCard(const Prototype& prototype, Transform& place) const {
    return dynamic_cast<const ScrollType*>(&prototype) ? m.Director->BuildArmyScrollCard(place)
                                                       : m.Director->BuildArmyUnitOrBuildingCard(place);
}

// Destroys cards from the end until no more than count are left, so the earlier places keep their
// cards. Zero empties the group.
void ArmyListController::TakeBack(ArmyItemType group, std::size_t count) const {
    auto& cards = m.View->Group(group).Shown;
    for (; cards.size() > count; cards.pop_back()) m.Director->DestroyCard(*cards.back());
}

void ArmyListController::Update(const EntityKey& entity) const {
    if (const auto* const shown = m_cards.Find(entity))
        m.Cards->CustomizeItem(*(*shown)->Card, (*shown)->Prototype);
}

// News may concern an entity that has no card itself, so its master prototype is looked up first.
// Only the news on the card is drawn again, not the whole card.
void ArmyListController::UpdateNews(const Ref<Entity>& entity) const {
    if (const auto* const shown = m_cards.Find(*m.Upgrades->GetMasterPrototype(entity)))
        m.Cards->ShowNews(*(*shown)->Card, (*shown)->Prototype);
}

// Works out the marks from scratch, so those that no longer apply are switched off too. With LIGHT
// selected, a new dark unit marks the dark side of the selector but no tab. A new scroll of
// faction NONE marks the scroll tab but neither side.
void ArmyListController::SetNewIconsOnToggles() const {
    Set<FactionEnum> factions{Present};
    Set<ArmyItemType> groups{Present};
    const FactionEnum selected = m.Factions->SelectedFaction().Value();
    for (const Ref<Entity>& entity : m.News->PrototypesWithSomethingNew()) {
        if (!m.News->CanBeLookedAt(*entity)) continue;
        const auto [faction, group] = ArmyListRepository::GetArmyItemType(*entity);
        factions.Add(faction);
        if (faction == selected || faction == FactionEnum::NONE) groups.Add(group);
    }
    const auto& selector = m.TopBar->Element<faction::MainSelectedFactionView>();
    selector.LightFactionNotificationView->SetValue(factions.Contains(FactionEnum::LIGHT));
    selector.DarkFactionNotificationView->SetValue(factions.Contains(FactionEnum::DARK));
    for (const ArmyItemType group : kArmyGroups) m.View->Tab(group).SetNewState(groups.Contains(group));
}

// What is open leads to its information screen. What is blocked stays in the list and shows a hint
// naming the league that makes it available.
void ArmyListController::OnPressed(const Ref<Prototype>& prototype) const {
    if (m.Upgrades->IsEntityNotBlocked(*prototype)) {
        m.Screens->GoTo({LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(prototype)});
        return;
    }
    const Ref<Division> division =
        m.Leagues->GetDivisionByIdUnsafe(m.Upgrades->GetCardTypeByEntity(*prototype)->Division)->Division;
    // Whichever army gets there opens a scroll for both.
    const std::string name = dynamic_cast<const ScrollType*>(prototype.get())
                                 ? Localization::Instance().ParseLocalizationString(division->Name)
                                 : LeagueExtension::GetNameWithFaction(*division);
    m.Hints->ShowHint({.DescriptionText = Localized(LocalizationStringIds::AVAILABLE_IN_LEAGUE, name)});
}

}  // namespace

void UseArmyList(Container& scene) {
    scene.Bind<ArmyCards>();
    scene.BindInterfacesTo<ArmyListController>();
}

}  // namespace zarn::army
