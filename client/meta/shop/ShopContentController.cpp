/*
 * Fills the open shop with groups, tabs and cells and keeps them in step with the content
 * repository. OnOpen spawns them, starts the opening animation and then subscribes to changes.
 * Update compares m_spawnedGroups with the content, removes what is gone, adds what is new and
 * sets up again only cells whose goods have changed. While the animation runs it does nothing, and
 * Animate calls it once more at the end. ShowTimes refreshes the countdowns every second without
 * rebuilding cells, and OnClose destroys everything and records the sales as seen.
 */
#include "client/meta/shop/ShopContentController.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/shop/GoodsUtils.h"
#include "client/data/shop/OffersData.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/gui/ParamNames.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/widgets/CommonTutorialSlotView.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/ParamNames.h"
#include "client/meta/shop/DailySalesRepository.h"
#include "client/meta/shop/ShopContentClickedController.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeSource.h"
#include "platform/tasks/Timers.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::shop {
namespace {

using Ids = LocalizationStringIds;

HV_EXCEPTION(HVShopException, HVException, "HVShopException");

constexpr Seconds kArrowMoveDuration{1}, kQuickArrowMoveDuration{0.8};
/// So that the player can read why the shop is closed.
constexpr Seconds kShortestRenewal{3};

template <class T>
T& Spawn(const std::string& templateName, Transform& place) {
    return *Live(SceneObject::Copy(ViewTemplate(templateName), {.Parent = &place}).GetComponent<T>());
}

CommonTutorialSlotView& AddTutorialSlot(UIElement& element, std::string name) {
    auto& slot = Spawn<CommonTutorialSlotView>("Tutorial/Slot", element.GetTransform());
    slot.SetSlotName(std::move(name));
    return slot;
}

void Remove(SceneObject& object) {
    object.SetActive(false);
    object.Destroy();
}

}  // namespace

void ShopContentController::OnOpen() {
    // Must come before Animate, which makes Update return at once: otherwise there would be no
    // cells to move.
    Update();
    m.View->TabsChecker->ResetScroll();
    // ArrangeTabs leaves m_tabs null when no group is shown.
    if (m_tabs) m_tabs->ActiveEffectForce(0);
    TaskUtils::HVForgetWithCancelling(Animate(WhileOpen.Token()));
    Follow();
}

void ShopContentController::OnClose() {
    // The effector was built over the tabs, so it goes before they do.
    m_tabs.reset();
    for (auto& [type, group] : m_spawnedGroups) Despawn(group);
    m_spawnedGroups.clear();
    for (const ShopGoodsData& data : m.Content->ShopGoods()) {
        // This changes only the sets in memory, and MarkAllAsViewed below writes them to the
        // prefs, so it has to come last. A sale that Buy's handler has removed is put back among
        // the viewed ones here if it is still on offer.
        if (const Ref<SalePreset> preset = data.ClientGoods->SalePreset()) m.New->MarkAsViewed(preset->Id);
    }
    m.New->MarkAllAsViewed();
}

void ShopContentController::Localize() {
    for (const auto& [type, group] : m_spawnedGroups) {
        group.View->SetHeader(TitleOf(type));
        group.Tab->SetNameText(TitleOf(type));
        for (const auto& [identifier, cell] : group.GoodsViews) SetupGoodsView(cell);
    }
    // SetHeader above has replaced the daily group's header with the bare title, and this puts the
    // countdown back.
    ShowTimes();
}

void ShopContentController::Follow() {
    WhileOpen += ads::FollowAdverts(m.Ads, {AdsType::DAILY_CHEST}, [this] { ShowTimes(); });
    WhileOpen += m.Content->DataReady().Subscribe([this](bool) { Update(); });
    WhileOpen += RunEvery(Seconds(1), [this] { ShowTimes(); }, FrameClock::Unscaled);
    WhileOpen += m.Dailies->IsDailyOffersUpdateInProgress().Subscribe([this](bool isInProgress) {
        // The end of an update needs nothing here, as the waiting window watches the same flag
        // itself.
        if (!isInProgress) return;
        m.Taps->CloseDailyPurchaseConfirmationWindow();
        TaskUtils::HVForgetWithCancelling(BlockUIWhileUpdatingDailyOffersAsync(WhileOpen.Token()));
    });
    // They also come with the news of a new day, before the shop has asked for them.
    WhileOpen +=
        m.Dailies->DataReady().Subscribe([this](bool) { m.Taps->CloseDailyPurchaseConfirmationWindow(); });
    const auto reSetup = [this](const auto& change) { ReSetupChangeableGoods(change.Key); };
    // Both events are needed: the first card or scroll of a type adds a key, later ones replace
    // its count.
    for (auto* counts : {&m.Cards->CardsCollection(), &m.Scrolls->ScrollsCount()}) {
        WhileOpen += counts->ObserveAdd().Subscribe(reSetup);
        WhileOpen += counts->ObserveReplace().Subscribe(reSetup);
    }
}

/// What changes meanwhile waits for the end.
Task<> ShopContentController::Animate(CancellationToken token) {
    // From here on Update returns at once, so cells are not spawned, removed or reordered while
    // they move.
    m_isAnimating = true;
    try {
        co_await m.View->AnimateGoodsMoveAsync(token);
    } catch (const OperationCanceledException&) {
    }
    // Reached after a cancellation too, because the exception is caught above. If the flag stayed
    // set, the next opening would show no content.
    m_isAnimating = false;
    // Makes up for the updates skipped meanwhile. A cancelled token means the shop is no longer
    // open, so there is nothing to bring up to date.
    if (!token.IsCancellationRequested()) Update();
}

Task<> ShopContentController::BlockUIWhileUpdatingDailyOffersAsync(CancellationToken token) const {
    // Held in a local, so the block lasts until this task ends, whether by finishing or by
    // cancellation.
    const Subscription block = m.Block->BlockUI({.Text = Ids::DAILY_OFFERS_UPDATING,
                                                 .Text2 = Ids::PLEASE_WAIT,
                                                 .Options = GUIWaitingWindowOptions::None});
    // The delay comes first and the wait after it: an update of one second still blocks for three,
    // one of five seconds blocks for five.
    co_await Delay(kShortestRenewal, token, FrameClock::Unscaled);
    co_await WaitWhile([this] { return m.Dailies->IsDailyOffersUpdateInProgress().Value(); }, token);
}

void ShopContentController::Update() {
    if (m_isAnimating) return;
    const auto& content = m.Content->ShopGoodsByGroup();
    // Counted before the removal. If one of three groups goes and another comes, the size is three
    // again, and only the result of RemoveWhatIsGone tells that the tabs are old. If one just
    // comes, three becomes four and the sizes tell it.
    const std::size_t before = m_spawnedGroups.size();
    bool areTabsOld = RemoveWhatIsGone();
    // Counts only the groups that are shown. With three configured and the second without content,
    // the first gets place 0 and the third place 1.
    int place = 0;
    for (const ClientShopGroup& group : m.Groups->Groups) {
        if (content.contains(group.Type)) UpdateGroup(group, place++);
    }
    areTabsOld |= m_spawnedGroups.size() != before;
    m.View->Recalculate();
    if (areTabsOld) ArrangeTabs();
    ShowTimes();
}

bool ShopContentController::RemoveWhatIsGone() {
    const auto& content = m.Content->ShopGoodsByGroup();
    return std::erase_if(m_spawnedGroups, [&](const auto& spawned) {
               if (content.contains(spawned.first)) return false;
               // Erasing the entry does not remove its objects from the scene, so they are
               // despawned first.
               Despawn(spawned.second);
               return true;
           }) > 0;
}

void ShopContentController::UpdateGroup(const ClientShopGroup& group, int place) {
    if (!m_spawnedGroups.contains(group.Type)) {
        m_spawnedGroups.emplace(group.Type, SpawnShopGroup(group));
        // Raised once for each spawned group, when it is in the map but has no cells yet.
        GroupSpawned.Raise(*m_spawnedGroups.at(group.Type).View, group);
    }
    ShopGroupData& spawned = m_spawnedGroups.at(group.Type);
    spawned.View->GetTransform().SetSiblingIndex(place);
    spawned.Tab->GetTransform().SetSiblingIndex(place);

    const ShopContentRepository::Group& goods = m.Content->ShopGoodsByGroup().at(group.Type);
    std::erase_if(spawned.GoodsViews, [&](const auto& cell) {
        if (std::ranges::find(goods, cell.first, &ShopGoodsData::Identifier) != goods.end()) return false;
        Despawn(cell.second);
        return true;
    });
    // A cell that fails is logged and dropped, and the others are still shown. The index rises all
    // the same, so the goods after it keep their places in the list.
    for (int i = 0; const ShopGoodsData& data : goods) {
        try {
            UpdateCell(spawned, data, i);
        } catch (...) {
            HVLogger::Exception(
                "ShopContentSpawnUtils.SpawnShopGoods::Error while trying to spawn shop goods.",
                {{CEParamNameS::Identifier, data.Identifier()}, {CEParamNameS::ShopGroupType, group.Type}},
                std::current_exception());
            // If UpdateCell failed before making a view, the map holds an empty cell, which
            // Despawn passes over.
            if (const auto cell = spawned.GoodsViews.extract(data.Identifier())) Despawn(cell.mapped());
        }
        ++i;
    }
    // Asked only now, because setting up the cells above can change which of them have a bonus
    // panel.
    const bool hasBonus = std::ranges::any_of(
        spawned.GoodsViews, [](const auto& cell) { return cell.second.View->HasBonusPanel(); });
    spawned.View->ShowBonusPanel(hasBonus);
    spawned.Tab->SetNewState(hasBonus);
}

ShopContentController::ShopGroupData ShopContentController::SpawnShopGroup(
    const ClientShopGroup& group) const {
    auto& view = Spawn<ShopGroupView>("Shop/Group", m.View->Groups());
    auto& tab = Spawn<frame::BottomToggleView>("toggle_bottom_panel_shop", *m.View->Tabs);
    view.Object().Name = fmt::format("shop_tab_id{0}", std::to_underlying(group.Type));
    tab.Object().Name = fmt::format("shop_toggle_id{0}", std::to_underlying(group.Type));
    view.SetHeader(TitleOf(group.Type));
    tab.SetNameText(TitleOf(group.Type));
    tab.SetSprite(group.Sprite);
    // The handler keeps a reference to the view, which is valid as long as the tab is, since
    // Despawn removes the two together.
    tab.Button().OnSinglePressEvent.Add(&view, [this, &view] { m.View->Scroller->ScrollTo(view); });
    AddTutorialSlot(tab, EnumText(group.Type)).SetVisualSettings(15, {-2.5f, 2.5f, 2.5f});
    // The cells are left empty for UpdateGroup to fill.
    return {&view, &tab, {}};
}

std::string ShopContentController::TitleOf(ShopGroupType group) const {
    const auto& groups = m.Shop->ShopGroups();
    const auto found = std::ranges::find(groups, static_cast<int>(group), &ShopGroup::Id);
    // A group that the dictionary does not know gets an empty title, not an error.
    return found == groups.end() ? "" : Localized((*found)->Name);
}

/// A new list of offers brings other goods under the same identifiers.
void ShopContentController::UpdateCell(ShopGroupData& group, const ShopGoodsData& data, int place) {
    // Makes an empty cell for a new identifier. What follows has three outcomes: another template
    // means a new copy, the same template with other goods is set up again, and a cell with both
    // unchanged is only moved.
    Cell& cell = group.GoodsViews[data.Identifier()];
    if (cell.View && cell.Data.View != data.View) {
        Despawn(cell);
        cell = {};
    }
    // Has to be worked out before cell.Data is overwritten below. It compares pointers, so goods
    // loaded anew count as changed even if their contents are equal.
    const bool isOld = cell.View && cell.Data.ClientGoods == data.ClientGoods;
    if (!cell.View) {
        cell.View = SceneObject::Copy(data.View->Object(), {.Parent = &*group.View->Cards})
                        .GetComponent<goods::ClientGoodsView>();
        if (const Ref<SalePreset> preset = data.ClientGoods->SalePreset())
            AddTutorialSlot(*cell.View, fmt::format(SlotNames::SHOP_SLOT_NAME, preset->Goods->Id));
    }
    // SetupGoodsView reads the goods from the cell, so they are stored first.
    cell.Data = data;
    cell.View->GetTransform().SetSiblingIndex(place);
    if (!isOld) SetupGoodsView(cell);
}

void ShopContentController::SetupGoodsView(const Cell& cell) {
    // A daily cell can show one product only. When UpdateCell gets here, the exception is caught
    // in UpdateGroup, which logs it and drops the cell.
    if (cell.Data.ClientGoods->SaleDaily && cell.Data.ClientGoods->Products->ProductItems.Count() > 1)
        throw HVShopException(
            "ShopContentSpawnUtils.SetupGoodsView::Can't visualize daily offer with multiple product items");
    const Ref<SalePreset> preset = cell.Data.ClientGoods->SalePreset();
    goods::GoodsMarks marks;
    if (preset) marks.IsNew = m.New->IsNew(preset->Id);
    m.Cells->SetupClientGoodsView(
        *cell.View, cell.Data.ClientGoods,
        [this, preset](const Goods& goods) {
            // Buy only starts the purchase, so the sale leaves the lists of new and viewed ones at
            // the tap, not when the purchase is done.
            m.Taps->Buy(goods);
            if (preset) m.New->Remove(preset->Id);
        },
        [this, preset, view = cell.View, group = cell.Data.Group](const Goods& goods) {
            m.Taps->Explain(group, goods);
            if (!preset) return;
            // Marking the sale raises no content update, so the sign on this cell has to be taken
            // off by hand.
            m.New->MarkAsViewed(preset->Id);
            view->UpdateIsNewState(false);
        },
        marks);
}

void ShopContentController::ArrangeTabs() {
    std::vector<frame::BottomToggleView*> tabs;
    // Goes by the configured order, as Update does for the places of the tabs. The map is sorted
    // by type and could give another order.
    for (const ClientShopGroup& group : m.Groups->Groups) {
        if (const auto spawned = m_spawnedGroups.find(group.Type); spawned != m_spawnedGroups.end())
            tabs.push_back(&*spawned->second.Tab);
    }
    // Without this the new effector would be built while the old one still held the same arrow.
    m_tabs.reset();
    if (tabs.empty()) return;
    m_tabs = std::make_unique<frame::UIButtonDynamicEffector>(tabs, *m.View->Arrow, &*m.View->TabsChecker,
                                                              kArrowMoveDuration, kQuickArrowMoveDuration);
}

/// The cells of cards and scrolls say how many the player has.
void ShopContentController::ReSetupChangeableGoods(int typeId) {
    // Only the daily offers are looked through, and of their cells only those that say they depend
    // on this type.
    const auto dailies = m_spawnedGroups.find(ShopGroupType::DailyOffers);
    if (dailies == m_spawnedGroups.end()) return;
    for (const auto& [identifier, cell] : dailies->second.GoodsViews) {
        if (cell.Data.ClientGoods->NeedUpdate(typeId)) SetupGoodsView(cell);
    }
}

void ShopContentController::ShowTimes() const {
    const DateTime now = m.Time->GetDateTimeNow();
    for (const auto& [type, group] : m_spawnedGroups) {
        for (const auto& [identifier, cell] : group.GoodsViews) {
            // There are three cases: a cell that costs an advert follows the advert's state in any
            // group, other goods outside the daily group have their own time, and the rest of the
            // daily cells share the one in the header.
            if (GoodsUtils::IsPaidWith(*cell.Data.ClientGoods, Currency::ID_ADS)) {
                ShowAdsSlot(cell);
            } else if (type != ShopGroupType::DailyOffers) {
                m.Cells->UpdateTimeIfNotSoldOutOrMarkAsExpire(*cell.View, *cell.Data.ClientGoods, now);
            }
        }
        if (type != ShopGroupType::DailyOffers) continue;
        // The daily group has content only once the daily offers are ready, so they can be read
        // here.
        const std::string left =
            m.Timer->FormatLocalizedRemainingTime(m.Dailies->DailyOffers()->NextUpdateTime);
        // Built from the plain title each time, so that the countdowns do not pile up.
        group.View->SetHeader(fmt::format("{}   <sprite name=\"icon_hourglass\"> {}", TitleOf(type), left));
    }
}

void ShopContentController::ShowAdsSlot(const Cell& cell) const {
    cell.View->UpdateAdsSlot(m.Ads->GetAdsAvailableState(AdsType::DAILY_CHEST));
    const std::optional<ads::ClientAdsInfo> info = m.Ads->GetAdsInfo(AdsType::DAILY_CHEST);
    // Without a date for the next advert the time on the cell is left as it is.
    if (info && info->NextAdsAvailableDate)
        cell.View->UpdateTime(m.Timer->FormatLocalizedRemainingTime(*info->NextAdsAvailableDate));
}

void ShopContentController::Despawn(const Cell& cell) {
    // A cell whose setup failed early has no view.
    if (!cell.View) return;
    cell.View->Clear();
    Remove(cell.View->Object());
}

void ShopContentController::Despawn(const ShopGroupData& group) {
    // The cells are cleared before the group's view, their parent, is removed. Taking the group
    // out of the map is left to the caller.
    for (const auto& [identifier, cell] : group.GoodsViews) Despawn(cell);
    if (group.Tab) Remove(group.Tab->Object());
    if (group.View) Remove(group.View->Object());
}

}  // namespace zarn::shop
