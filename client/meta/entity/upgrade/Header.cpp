/*
 * Keeps the header and the level bar in step with the entity that is selected. The controller
 * listens to the selection, the cards, the currencies, the scrolls and the upgrades, and reads
 * what it shows anew from those sources at each signal. Another entity makes the header fade out,
 * be rebuilt while it cannot be seen, and fade in again. A change of means refreshes just the
 * count and the level, without a fade.
 */
#include "client/meta/entity/upgrade/Header.h"

#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/meta/entity/EntityInfoAbstractController.h"
#include "client/meta/entity/upgrade/Installer.h"
#include "client/meta/entity/upgrade/LevelBar.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "shared/battle/rules/ScrollType.h"

namespace zarn::entity {
namespace {

constexpr const char *CARDS_COUNT_WITH_ICON =
                         R"({}  <size=35><sprite name="icon_cards_white" color=#DFCA96></size>)",
                     *SCROLLS_COUNT =
                         R"(<voffset=3>+{}</voffset><size=35><sprite name="icon_scrolls"></size>)";
// Going from one entity to another takes about 0.25 + 0.2 + 0.25 = 0.7 seconds. The first entity
// has no fade out and takes 0.45.
constexpr Seconds kHeaderFade{0.25}, kWhileHidden{0.2};

const TemplateClass<ArmyEntityInfoScreenHeaderView> kArmyEntityInfoScreenHeaderView;

class EntityInfoCommonInfoController final : public EntityInfoAbstractController, public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    struct Needs {
        std::shared_ptr<EntityInfoScreenModel> Model;
        std::shared_ptr<EntityInfoView> View;
        std::shared_ptr<ClientUpgradesUtils> Upgrades;
        std::shared_ptr<EntityInfoUtils> Costs;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<PersistentAccountScrollsRepository> Scrolls;
        std::shared_ptr<PersistentCardsRepository> Cards;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<RichHintUIService> Hints;
    };

    // The base gets its own copy of the model pointer before the rest is moved into m. The header
    // and the bar are looked up through m, so m has to be declared ahead of them.
    explicit EntityInfoCommonInfoController(Needs needs)
        : EntityInfoAbstractController(needs.Model),
          m(std::move(needs)),
          m_header(&m.View->Element<ArmyEntityInfoScreenHeaderView>()),
          m_bar(&m.View->Element<ArmyEntityInfoScreenProgressView>()) {}

    // Without a selection there is nothing to translate, and RebuildAllInfo would dereference
    // null. Another language does not change what can be bought, so the arrow goes on undisturbed.
    void Localize() override {
        if (Selected()) RebuildAllInfo(/*restartHint=*/false);
    }

 private:
    void Subscribe() override;
    // The next entity then counts as the first one again, and its header fades in without an old
    // one fading out.
    void Unsubscribe() override { m_lastPrototype = nullptr; }

    void OnSelection(const EntitySelectionInfo& selection);
    Task<> ChangeHeader(bool isFirst);
    void RebuildAllInfo(bool restartHint) const;
    void ShowCount() const;
    void ShowLevel(bool restartHint) const;
    bool CanBuy(const Prototype& master, const Ref<UpgradeLevel>& next) const;

    // Refers into the model, so after a co_await it may be another entity than before.
    const Ref<Prototype>& Selected() const { return Model->Selection().Value().Prototype; }
    /// Cards and levels are the master's, also where its puppet is shown.
    Ref<Prototype> Master() const {
        return boost::dynamic_pointer_cast<Prototype>(m.Upgrades->GetMasterPrototype(Selected()));
    }

    const Needs m;
    const Live<ArmyEntityInfoScreenHeaderView> m_header;
    const Live<ArmyEntityInfoScreenProgressView> m_bar;
    Ref<Prototype> m_lastPrototype;  // for which the header stands
};

void EntityInfoCommonInfoController::Subscribe() {
    WhileOnScreen += Model->Selection().Subscribe(
        [this](const EntitySelectionInfo& selection) { OnSelection(selection); });

    // What the next level takes can also come or go while the player looks at it.
    const auto onMeans = [this](const auto&) {
        // The count contains the price in cards, and the level bar depends on all the means, so
        // both are refreshed. The arrow is not restarted, or it would jump back with every gain.
        ShowCount();
        ShowLevel(/*restartHint=*/false);
    };
    // A card of a new kind comes as an addition, more of a known kind as a replacement. Both have
    // to be heard.
    WhileOnScreen += m.Cards->CardsCollection().ObserveAdd().Subscribe(onMeans);
    WhileOnScreen += m.Cards->CardsCollection().ObserveReplace().Subscribe(onMeans);
    WhileOnScreen += m.Currencies->SoftCurrency().Changes().Subscribe(onMeans);
    WhileOnScreen += m.Currencies->BooksCurrency().Changes().Subscribe(onMeans);
    const auto onScroll = [this](const auto& change) {
        // The dictionaries tell of all scrolls, and just the one on the screen matters here.
        if (Selected() && Selected()->Id == change.Key) RebuildAllInfo(/*restartHint=*/false);
    };
    // Experience moves the bar and the count changes the header. One handler serves both, as it
    // rebuilds the two together.
    for (ReactiveDictionary<int, int>* values :
         {&m.Scrolls->ScrollsExperience(), &m.Scrolls->ScrollsCount()}) {
        WhileOnScreen += values->ObserveAdd().Subscribe(onScroll);
        WhileOnScreen += values->ObserveReplace().Subscribe(onScroll);
    }
    WhileOnScreen += m.Manipulator->OnUpgradeChanged.Subscribe([this](const UpgradeChangedData& change) {
        // Compared with the master, since levels are its own: an upgrade also counts while the
        // puppet is on the screen. The arrow starts anew even if the level after that can be
        // bought at once.
        if (Selected() && change.Entity == Master()) RebuildAllInfo(/*restartHint=*/true);
    });
    // ShowLevel activates this button for scrolls alone, so the hint can speak of them.
    WhileOnScreen += m_bar->ExperienceBarButton->OnSinglePressEvent.Subscribe([this] {
        m.Hints->ShowHint({.DescriptionText = Localized(LocalizationStringIds::SCROLL_USE_HINT)});
    });
}

void EntityInfoCommonInfoController::OnSelection(const EntitySelectionInfo& selection) {
    // The same entity needs no fade. The master's cards and levels do not depend on the grade, so
    // a change of grade lets the arrow run on.
    if (m_lastPrototype == selection.Prototype)
        return RebuildAllInfo(selection.ChangeType != EntitySelectionInfoChangeType::GradeChanged);
    // The old value is null only when no entity has been shown since the screen was left: null to
    // A is a first one, A to B is not.
    const bool isFirst = !std::exchange(m_lastPrototype, selection.Prototype);
    TaskUtils::HVForgetWithCancelling(ChangeHeader(isFirst));
}

Task<> EntityInfoCommonInfoController::ChangeHeader(bool isFirst) {
    const CancellationToken token = Cts.Token();
    if (isFirst) {
        // Starts the header at full transparency, so there is nothing to fade out.
        m_header->RestoreTargetVisualState();
    } else if (m_header->IsActive()) {
        co_await m_header->HideWithFadeAsync(token);
    }
    // The selection may have become empty during the fade. The rebuild reads the current
    // selection, so after quick changes from A over B to C it fills in C and not B.
    if (!Selected()) co_return;
    RebuildAllInfo(/*restartHint=*/true);
    co_await Delay(kWhileHidden, token);
    co_await m_header->ShowWithFadeAsync(token);
}

// Needs a selection. The name and the lock are those of the entity shown, while the two calls at
// the end go to its master.
void EntityInfoCommonInfoController::RebuildAllInfo(bool restartHint) const {
    m_header->SetEntityName(m.Upgrades->GetPrototypeName(*Selected()));
    m_header->SetLockedVisual(!m.Upgrades->IsEntityOpened(*Selected()));
    ShowCount();
    ShowLevel(restartHint);
}

/// Of a scroll it is the player's own ones that count. Without any, it still comes with most battles,
/// so a "0" would be misread.
void EntityInfoCommonInfoController::ShowCount() const {
    const Ref<Prototype> master = Master();
    // A scroll that is blocked is counted in cards below, like other entities.
    if (dynamic_cast<const ScrollType*>(master.get()) && m.Upgrades->IsEntityNotBlocked(*master)) {
        const int own = m.Scrolls->ScrollsCount().GetOr(master->Id, 0);
        return m_header->SetResourcesCount(own > 0 ? fmt::format(SCROLLS_COUNT, own) : "");
    }
    // An entity without a card type, or with a card the player never got, counts as 0.
    const Ref<CardType> card = m.Upgrades->GetCardTypeByEntity(*master);
    const int owned = card ? m.Cards->CardsCollection().GetOr(card->Id, 0) : 0;
    const Ref<UpgradeLevel> next = m.Upgrades->GetNextUpgrade(*master);
    // With 7 cards and a price of 20, both numbers are shown. At the last level, or if the next
    // one takes no cards, it is just 7.
    m_header->SetResourcesCount(fmt::format(
        CARDS_COUNT_WITH_ICON, next && next->CostCards > 0
                                   ? Localized(LocalizationStringIds::SLASH_0_1, owned, next->CostCards)
                                   : std::to_string(owned)));
}

void EntityInfoCommonInfoController::ShowLevel(bool restartHint) const {
    const Ref<Prototype> master = Master();
    const Ref<UpgradeLevel> next = m.Upgrades->GetNextUpgrade(*master);
    // An entity with no level applied yet stands at level 1.
    m_bar->SetUpFlag(m.Upgrades->GetLastAppliedUpgradeLevel(*master).value_or(1),
                     m.Factions->SelectedFaction().Value());

    const auto* const scroll = dynamic_cast<const ScrollType*>(master.get());
    m_bar->ExperienceBarButton->Object().SetActive(scroll);
    bool canUpgrade = m.Upgrades->IsEntityOpened(*master) && CanBuy(*master, next);
    if (scroll) {
        const auto [gained, span] = m.Upgrades->GetScrollExperience(*scroll);
        // At the last level the bar is emptied and its numbers go, as there is nothing left to
        // reach.
        m_bar->SetExperience(next ? gained : 0, next ? std::optional(span) : std::nullopt);
        // A scroll needs the means and the experience: 30 of 50 is not enough, 50 of 50 is.
        canUpgrade = canUpgrade && gained >= span;
    }
    m_bar->SetCanUpgrade(canUpgrade, restartHint);
    m.View->SetGlowEnabled(canUpgrade);
}

bool EntityInfoCommonInfoController::CanBuy(const Prototype& master, const Ref<UpgradeLevel>& next) const {
    // The null check has to stay in front, as the others dereference the level. At the last level
    // the answer is therefore false.
    return next && m.Costs->HasRequiredLeagueToUpgrade(*next) && m.Costs->HasEnoughCardsToUpgrade(*next) &&
           m.Costs->HasEnoughSoftToUpgrade(master, *next) && m.Costs->HasEnoughBooksToUpgrade(*next);
}

}  // namespace

void ArmyEntityInfoScreenHeaderView::SetResourcesCount(std::string count) const {
    m_count->SetText(std::move(count));
    RecalculateLayoutsAround(m_count->Object());
}

Task<> ArmyEntityInfoScreenHeaderView::ShowWithFadeInternalAsync(CancellationToken token) {
    // The view can be destroyed during the fade, so it is checked before it is touched again.
    const Live self(this);
    Show();
    co_await FadeTo(CanvasGroupOf(*this), 1, kHeaderFade)->Ended(std::move(token));
    if (self) CanvasGroupOf(*this).BlocksHits = true;
}

Task<> ArmyEntityInfoScreenHeaderView::HideWithFadeInternalAsync(CancellationToken token) {
    const Live self(this);
    // Presses are given up before the fade, and the object is hidden after it, or the fade would
    // not be seen.
    CanvasGroupOf(*this).BlocksHits = false;
    co_await FadeTo(CanvasGroupOf(*this), 0, kHeaderFade)->Ended(std::move(token));
    if (self) Hide();
}

void UseCommonInfo(Container& scene) { scene.BindInterfacesTo<EntityInfoCommonInfoController>(); }

}  // namespace zarn::entity
