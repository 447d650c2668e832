#include "client/app/config/FeatureToggles.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/meta/leagues/DivisionViews.h"
#include "client/meta/leagues/Installer.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "client/texts/Localization.h"
#include "client/texts/Localizators.h"
#include "core/tasks/TaskUtils.h"
#include "core/values/ParseLoosely.h"
#include "platform/ui/UiTweens.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::leagues {
namespace {

using Item = LeaguesProgressItemModel;

/// Divisions that a client must not show.
constexpr int kHiddenDivisions[] = {10'000, 11'000};

bool Contains(const auto& ids, int id) { return std::ranges::find(ids, id) != std::ranges::end(ids); }

class LeaguesSectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    LeaguesSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                          std::shared_ptr<ViewLoader<LeaguesProgressView>> view)
        : MainSubSectionUILayer(std::move(frame), LocationType::Leagues,
                                {.ScreenBackground = frame::ScreenBackground::Leagues}),
          m_view(std::move(view)) {}

 private:
    void OpenInternal() override { m_view->GetOrLoadWindow().Show(); }
    void CloseInternal() override { m_view->GetOrLoadWindow().Hide(); }

    const std::shared_ptr<ViewLoader<LeaguesProgressView>> m_view;
};

/// Fills the list of divisions, and does so anew whenever the faction or a rating changes.
class LeaguesController final : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<ViewLoader<LeaguesProgressView>> View;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentFeatureToggleRepository> Toggles;
        std::shared_ptr<LeaguesSpritesCollection> Sprites;
        std::shared_ptr<Localization> Texts;
        std::shared_ptr<rewards::CommonRewardsPool> Rewards;
        std::shared_ptr<MainSpritesCollection> Entities;
    };

    explicit LeaguesController(Needs needs) : PlaceController(LocationType::Leagues), m(std::move(needs)) {}

    void Localize() override {
        if (m_update.IsOn()) UpdateLeaguesList();
    }

 private:
    static constexpr Seconds kFadeTime{0.17};

    void OnOpen() override {
        LeaguesProgressAdapter& list = *View().Adapter;
        m_rows.BeginAnew();
        m_rows += list.Filling.Subscribe(
            [this](UIMainLeaguesProgressItem& view, const Item& division) { AddCards(view, division); });
        m_rows += list.Emptying.Subscribe(
            [this](UIMainLeaguesProgressItem& view) { m.Rewards->DeSpawnRewards(view.RewardViews); });
        const auto update = [this](const auto&) { StartUpdate(); };
        WhileOpen += m.Leagues->LightRating().Changes().Subscribe(update);
        WhileOpen += m.Leagues->DarkRating().Changes().Subscribe(update);
        WhileOpen += m.Factions->SelectedFaction().Subscribe(update);
    }
    void OnClose() override {
        View().Adapter->SetItems({});
        m_rows.End();
    }
    LeaguesProgressView& View() const { return m.View->GetOrLoadWindow(); }
    FactionEnum Faction() const { return m.Factions->SelectedFaction().Value(); }

    /// It takes the place of one that still runs.
    void StartUpdate() { TaskUtils::HVForgetWithCancelling(UpdateLeagueListAsync(m_update.BeginAnew())); }

    Task<> UpdateLeagueListAsync(CancellationToken token) {
        CanvasGroup& list = *View().LeaguesCanvasGroup;
        if (View().Adapter->ItemCount() > 0) {
            co_await FadeTo(list, 0, kFadeTime)->Ended(token);
        } else {
            list.Alpha = 0;
        }
        View().SwitchFaction(Faction());
        UpdateLeaguesList();
        co_await FadeTo(list, 1, kFadeTime)->Ended(token);
    }

    void UpdateLeaguesList() const {
        LeaguesProgressAdapter& list = *View().Adapter;
        const Vector2 place = list.Scroll().NormalizedPosition();
        std::vector<Item> divisions = InitializeLeagueProgressItemModels();
        const auto current = std::ranges::find_if(
            divisions, [](const Item& one) { return one.Progress.Of(one.Faction).IsHere; });
        if (current != divisions.end()) View().CurrentDivisionIcon->Sprite = current->Icon;
        list.SetItems(std::move(divisions));
        list.Scroll().SetNormalizedPosition(place);
    }

    std::vector<Item> InitializeLeagueProgressItemModels() const {
        std::vector<Item> items;
        const auto divisions = m.Leagues->GetDivisionInfos(Faction());
        for (const auto& info : divisions) {
            if (Contains(kHiddenDivisions, info->Division->Id)) continue;
            Item item = Describe(info);
            item.Cards = CardsOf(*info, info == divisions.front());
            // The league's own reward comes with its scrolls.
            const Ref<Products>& ofLeague = info->Division->League->ProductsReward;
            if (!item.Rewards.IsEmpty() && ofLeague && std::ranges::any_of(item.Cards, &IsScroll)) {
                for (const Ref<ProductItem>& reward : ofLeague->ProductItems) item.Rewards.Add(reward);
            }
            items.push_back(std::move(item));
        }
        return items;
    }

    Item Describe(const PersistentLeaguesRepository::Info& info) const {
        const Division& division = *info->Division;
        const auto progress = [&](FactionEnum faction, const auto& rating) {
            return DivisionProgress{
                .Normalized = m.Leagues->GetNormalizedProgressOfDivision(division.Id, faction),
                .Rating = rating.Value(),
                .IsHere = m.Leagues->IsDivisionCurrent(division.Id, faction)};
        };
        Item item{.Division = info,
                  .Name = m.Texts->ParseLocalizationString(division.Name.Str()),
                  .Icon = m.Sprites->GetSpriteOrNullIfNotFound(info->IconBig.Str()),
                  .Background = m.Sprites->GetSpriteOrNullIfNotFound(division.League->Background.Str()),
                  .Faction = Faction(),
                  .Progress = {progress(FactionEnum::LIGHT, m.Leagues->LightRating()),
                               progress(FactionEnum::DARK, m.Leagues->DarkRating())}};
        item.IsPassed = item.Progress.Of(item.Faction).Rating >= division.Rating;
        const auto hint = ParseLoosely<int>(info->Description);
        item.Hint = hint ? Localized(static_cast<LocalizationStringIds>(*hint))
                         : m.Texts->ParseLocalizationString(info->Description.Str());
        if (!division.Reward.IsEmpty() && division.ProductsReward)
            item.Rewards = division.ProductsReward->ProductItems;
        return item;
    }

    static bool IsScroll(const CardInfo& card) { return card.CardType->Type == CardTypeEnum::SCROLL; }

    /// Scrolls come last. Of what the first division opens, which is a whole army, only some are named.
    std::vector<CardInfo> CardsOf(const DivisionInfo& division, bool isFirst) const {
        std::vector<CardInfo> cards = division.Cards;
        std::erase_if(cards, [&](const CardInfo& card) {
            const CommonFeature toggle = m.Leagues->GetCardFeatureToggleByCardType(*card.CardType);
            return (isFirst && !Contains(View().FirstDivisionCards, card.CardType->Id)) ||
                   (isFirst && IsScroll(card)) ||
                   (toggle != CommonFeature::DEFAULT && !m.Toggles->IsFeatureEnabled(toggle));
        });
        std::ranges::stable_partition(cards, std::not_fn(&IsScroll));
        return cards;
    }

    void AddCards(UIMainLeaguesProgressItem& view, const Item& division) const {
        using enum rewards::CommonRewardFlags;
        constexpr int kLargeOnesInRow = 3;
        const auto size = division.Rewards.Count() > kLargeOnesInRow ? rewards::RewardSize::Small
                                                                     : rewards::RewardSize::MediumPlus;
        view.RewardViews =
            m.Rewards->SpawnRewards(*view.RewardContent, division.Rewards, rewards::CommonRewardSource::Other,
                                    {size, StateComponents | ShowHintOnSingleTap | ShowShadow});
        for (const auto& card : view.RewardViews) card->SetShadeActive(division.IsPassed, true);
        for (const CardInfo& card : division.Cards) {
            view.RewardViews.push_back(&m.Rewards->SpawnCardForLeagues(
                *view.OpenCardContent, card, m.Entities->GetEntityIconSprite(card.CardType->Icon.Str()),
                {rewards::RewardSize::Small, StateComponents}));
        }
        RecalculateLayoutsAround(view.RewardContent->Object());
        RecalculateLayoutsAround(view.OpenCardContent->Object());
    }

    const Needs m;
    Period m_update{WhileOpen};
    Period m_rows;  // ends after the place, as the rows then still give their cards back
};

}  // namespace

void UseLeaguesSection(Container& scene, const frame::UIMainContext& context) {
    BindViewLoader<LeaguesProgressView>(scene, "Leagues/Screen", context.BottomLayerRoot);
    scene.BindInterfacesAndSelfTo<LeaguesSectionUILayer>().NonLazy();
    scene.BindInterfacesTo<LeaguesController>();
}

}  // namespace zarn::leagues
