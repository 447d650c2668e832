#include "client/meta/rewards/windows/ChestPreview.h"

#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/rewards/CommonRewardsPrepareUtility.h"
#include "client/meta/rewards/Installer.h"
#include "client/meta/rewards/windows/RewardsWindow.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/numbers/IntUtils.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::rewards {
namespace {

using Ids = LocalizationStringIds;
using Line = UniversalChestPreviewItemData;
using Lines = std::vector<Line>;

class UniversalChestPreviewWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> TitleText{this, "Title"}, ChestDescriptionText{this, "Description"};
    Part<TextLabel> RewardsCountText{this, "Count"}, LeagueInfoText{this, "LeagueText"};
    Part<Image> ChestIcon{this, "ChestIcon"}, FeatureIcon{this, "FeatureIcon"},
        LeagueIcon{this, "LeagueIcon"};
    Part<SceneObject> LeagueInfo{this, "League"};
    OptionalPart<TextLabel> DebugText{this, "Debug"};
    Part<UnseenRewardsCountView> Items{this, "Rewards"};
    Part<CostButtonView> CostButton{this, "Buy"};
    Part<zarn::CurrencyView> CurrencyView{this, "Gems"};

    void SetCostButtonActive(bool isActive) const {
        CostButton->Object().SetActive(isActive);
        m_panel->SetSize({m_panel->Size().x,
                          isActive ? m_panelHeightWhenCostButtonShown : m_panelHeightWhenCostButtonHidden});
    }
    void DataParts(DataFields& data) {
        OrderedWindowAbstract::DataParts(data);
        data("HeightWithButton", m_panelHeightWhenCostButtonShown);
        data("HeightWithoutButton", m_panelHeightWhenCostButtonHidden);
    }

 private:
    Part<RectTransform> m_panel{this, "Panel"};
    float m_panelHeightWhenCostButtonShown = 975, m_panelHeightWhenCostButtonHidden = 875;
};
const TemplateClass<UniversalChestPreviewWindowView> kUniversalChestPreviewWindowView;

struct ChestToShow {
    UniversalChestPreviewWindowArgs Args;
    ChestPreviewCardsMerger::Lines Lines;
};

/// A line with what is shown of it.
struct ShownLine {
    const Line* Of;
    RewardItemData Data;
};

/// Whose league decides what the chest holds.
std::string LeagueInfoOf(LeagueDefinitionState state, const League& league) {
    switch (state) {
        case LeagueDefinitionState::LeagueWillBeDefinedByYoungerFaction:
            return Localized(Ids::WEAKEST_LEAGUE_DETERMINES_CHEST_REWARDS_AND_LEAGUE);
        case LeagueDefinitionState::LeagueWillBeDefinedBySpecificFaction:
            return Localized(Ids::LEAGUE_DETERMINES_CHEST_REWARDS);
        case LeagueDefinitionState::LeagueDefined:
            return Localization::Instance().ParseLocalizationString(league.Name.Str());
        default:
            return "";
    }
}

}  // namespace

class UniversalChestPreviewWindowUILayer final
    : public AskingWindowLayer<UniversalChestPreviewWindowView, ChestToShow> {
 public:
    struct Services {
        std::shared_ptr<UIMainCommonRewardDirector> Cards;
        std::shared_ptr<RewardItemDataFactory> Data;
        std::shared_ptr<PersistentCardsRepository> KnownCards;
        std::shared_ptr<MetaDictionaryDataSource> Chests;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<LeaguesSpritesCollection> LeagueSprites;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<RichHintUIService> Hints;
    };

    UniversalChestPreviewWindowUILayer(const Needs& needs, Services services)
        : AskingWindowLayer(needs, {.Location = LocationType::ChestPreview,
                                    .Depth = GUIManagedWindowDepth::ImportantWindow,
                                    .DeactivateOtherWindows = true,
                                    .BlurBackground = true}),
          m(std::move(services)) {}

    Task<UIDialogWindowResult> ShowAsync(ChestToShow chest, CancellationToken token) {
        return AskAsync(std::move(chest), std::move(token));
    }

 private:
    void OnAsking(UniversalChestPreviewWindowView& view, const ChestToShow& chest) override;
    void OnAnswered(UniversalChestPreviewWindowView& view) override;

    std::vector<ShownLine> LinesToShow(const Lines& contents) const;
    void ShowCard(const ShownLine& line, Transform& row);
    void ShowChest(const UniversalChestPreviewWindowView& view, const ChestType& chest,
                   int hiddenCount) const;
    void ShowLeague(const UniversalChestPreviewWindowView& view, const ChestType& chest,
                    const UniversalRewardInfo& reward) const;
    void ShowPrice(const UniversalChestPreviewWindowView& view, const std::optional<CostButtonArgs>& price);
    void ShowHint(const RewardItemData& data) const;

    const Services m;
    std::vector<Live<UIMainCommonRewardView>> m_rewardViews;
};

void UniversalChestPreviewWindowUILayer::OnAsking(UniversalChestPreviewWindowView& view,
                                                  const ChestToShow& chest) {
    const std::vector<ShownLine> lines = LinesToShow(chest.Lines);
    for (const ShownLine& line : lines) ShowCard(line, view.Items->Row());
    view.Items->PrepareIfHasHiddenRewards();
    const UniversalRewardInfo& reward = chest.Args.Chest;
    const ChestType& type = *m.Chests->ChestTypes()[reward.ProductItem->TypeId];
    ShowChest(view, type, static_cast<int>(chest.Lines.size() - lines.size()));
    ShowLeague(view, type, reward);
    ShowPrice(view, chest.Args.CostButton);
}

void UniversalChestPreviewWindowUILayer::OnAnswered(UniversalChestPreviewWindowView&) {
    for (const auto& card : std::exchange(m_rewardViews, {})) {
        if (card) m.Cards->DestroyCard(*card);
    }
}

/// Money first, then what is rarer, then what is likelier.
std::vector<ShownLine> UniversalChestPreviewWindowUILayer::LinesToShow(const Lines& contents) const {
    const ProductItemSortingComparer order(m.KnownCards);
    const NoneAndTextVisualizationFilter filter;
    std::vector<ShownLine> lines;
    for (const Line& line : contents) {
        RewardItemData data = m.Data->GetRewardItemDataByChestItem(line.ChestItem);
        if (filter.CanShowReward(data)) lines.push_back({&line, std::move(data)});
    }
    std::ranges::stable_sort(lines, {}, [&order](const ShownLine& line) {
        const ClientSpecificRewardData reward(line.Of->ChestItem);
        const auto [type, _, rarity, place, id, amount] =
            order.KeyOf({reward.Type, reward.TypeId, 0}, line.Data);
        const bool isMoney = reward.Type == ProductItemTypeEnum::CURRENCY;
        return std::array{type, rarity, isMoney ? place : -line.Of->Prob, place, -id};
    });
    return lines;
}

void UniversalChestPreviewWindowUILayer::ShowCard(const ShownLine& line, Transform& row) {
    const ChestItemTypeEnum type = line.Of->ChestItem->Type;
    const RewardItemData& data = line.Data;
    UIMainCommonRewardView& card =
        m.Cards->BuildPreviewRewardCard(type == ChestItemTypeEnum::CURRENCY, row, RewardSize::Normal64);
    m_rewardViews.emplace_back(&card);
    card.SetChance(line.Of->Chance());
    card.SetRewardIcon(data.Sprite);
    card.SetCount(IntUtils::GetRangeString(line.Of->ValueMin, line.Of->ValueMax));
    card.SetTalentBonusVisible(line.Of->IsTalentSlot);
    card.SetRewardRarityAndAlignment(data.Rarity,
                                     data.Rarity ? CountAlignment::Right : CountAlignment::Center);
    if (type == ChestItemTypeEnum::AVATAR_ELEMENT) card.SetForAvatarElement(data.IsAvatarImage);
    card.SetIconPanel(data.IsRequiresFillingRewardWindow);
    WhileOpen += card.OnSinglePressEvent().Subscribe([this, data] { ShowHint(data); });
}

void UniversalChestPreviewWindowUILayer::ShowChest(const UniversalChestPreviewWindowView& view,
                                                   const ChestType& chest, int hiddenCount) const {
    SetLocalizedText(*view.TitleText, chest.NameStringId);
    SetLocalizedText(*view.ChestDescriptionText,
                     [id = chest.FeatureStringId] { return id == 0 ? "" : Localized(id); });
    view.ChestIcon->Sprite = m.Sprites->GetCommonChestIcon(chest.Icon.Str());
    view.FeatureIcon->Object().SetActive(!chest.FeatureIcon.IsEmpty());
    if (!chest.FeatureIcon.IsEmpty())
        view.FeatureIcon->Sprite = m.Sprites->GetSprite(chest.FeatureIcon.Str());

    const int most = chest.PrizeMax - hiddenCount, least = std::max(chest.PrizeMin - hiddenCount, 0);
    SetLocalizedText(*view.RewardsCountText, [=] {
        return most < 1 ? "" : Localized(Ids::CHEST_REWARDS_COUNT_0, IntUtils::GetRangeString(least, most));
    });
    if (view.DebugText) {
        const bool isTester = m.Features->IsFeatureEnabled(CommonFeature::CHEATS);
        view.DebugText->SetText(isTester ? fmt::format("ChestID: {}", chest.Id) : "");
    }
}

void UniversalChestPreviewWindowUILayer::ShowLeague(const UniversalChestPreviewWindowView& view,
                                                    const ChestType& chest,
                                                    const UniversalRewardInfo& reward) const {
    const League* league =
        chest.Category == ChestCategoryEnum::EQUIPMENT ? nullptr : reward.CurrentRewardLeague.get();
    view.LeagueInfo->SetActive(league != nullptr);
    if (league) {
        view.LeagueIcon->Sprite = m.LeagueSprites->GetSprite(league->IconSmall.Str());
        SetLocalizedText(*view.LeagueInfoText,
                         [state = reward.LeagueDefinitionState, league = reward.CurrentRewardLeague] {
                             return LeagueInfoOf(state, *league);
                         });
    }
    RecalculateLayoutsAround(*view.LeagueInfo);
}

void UniversalChestPreviewWindowUILayer::ShowPrice(const UniversalChestPreviewWindowView& view,
                                                   const std::optional<CostButtonArgs>& price) {
    const bool isForSale =
        price && (price->EnableShopBehavior || price->Options != CostButtonOptions::AlwaysEnabled);
    view.SetCostButtonActive(isForSale);
    const bool costsGems =
        isForSale && !price->Prices.empty() && price->Prices[0].CurrencyType == CostCurrencyType::Crystals;
    view.CurrencyView->Object().SetActive(costsGems);
    if (!isForSale) return;
    view.CostButton->SetCost(*price);
    WhileOpen += view.CostButton->OnClick().Subscribe([this] { Accept(); });
    WhileOpen += m.Currencies->HardCurrency().Subscribe(
        [balance = Live(&*view.CurrencyView)](int amount) { balance->SetValue(amount); });
    WhileOpen += view.CurrencyView->OnButtonSinglePress.Subscribe([this] {
        m.Hints->ShowHint({.TitleText = Localized(Ids::HINT_CRYSTALS),
                           .DescriptionText = Localized(Ids::SPECIAL_CURRENCY)});
    });
}

void UniversalChestPreviewWindowUILayer::ShowHint(const RewardItemData& data) const {
    m.Hints->ShowHint({.TitleText = data.TextTitle,
                       .SubtitleText = data.EntityRarityDescription,
                       .DescriptionText = data.EntityRarityDescription.empty() ? data.TextDescription : "",
                       .Rarity = data.Rarity});
}

Task<UIDialogWindowResult> UniversalChestPreviewUIService::RequestWindowShow(
    UniversalChestPreviewWindowArgs args, CancellationToken token) {
    Lines lines =
        co_await m.Contents->TryGetCachedChestInfoAsync(args.Chest.ProductItem->TypeId, args.Source, token);
    if (lines.empty()) {
        m.Dialogs->ShowMessage(Ids::SOMETHING_WENT_WRONG_TRY_AGAIN);
        co_return UIDialogWindowResult::Cancel;
    }
    co_return co_await m.Window->ShowAsync({std::move(args), std::move(lines)}, std::move(token));
}

void UniversalChestPreviewUIService::ShowChest(const UniversalRewardInfo& chest, CommonRewardSource source) {
    TaskUtils::HVForgetWithCancelling(RequestWindowShow({.Chest = chest, .Source = source}));
}

void UseUniversalWindows(Container& scene) {
    BindWindow<UniversalRewardsWindow>(scene, "Rewards/Received");
    scene.BindInterfacesAndSelfTo<UniversalChestPreviewCacheRepository>();
    BindWindow<UniversalChestPreviewWindowUILayer>(scene, "Rewards/Chest");
    scene.BindInterfacesAndSelfTo<UniversalChestPreviewUIService>();
}

}  // namespace zarn::rewards
