#include "client/data/pass/BPProgressRepository.h"

#include "client/data/ParamNames.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
namespace {

Ref<Goods> FindPointGood(const List<Ref<Goods>>& goods) {
    constexpr int kId = BPProgressRepository::BUY_BPP_GOOD_ID;
    try {
        const auto found = std::ranges::find(goods, kId, [](const Ref<Goods>& one) { return one->Id; });
        HVLogger::Assert(found != goods.end(), "good is missing");
        const Goods& good = **found;
        HVLogger::Assert(good.Products && good.Products->ProductItems.Count() == 1,
                         "good contains many rewards");
        const ProductItem& item = *good.Products->ProductItems[0];
        HVLogger::Assert(item.Type == ProductItemTypeEnum::CURRENCY, "good product isn't currency");
        HVLogger::Assert(item.TypeId == Currency::ID_BATTLE_PASS_POINT,
                         "good product isn't battle pass point");
        HVLogger::Assert(!good.Visible, "good is visible");
        return *found;
    } catch (const std::exception&) {
        // Reports are grouped by this text, which begins with a Cyrillic letter.
        HVLogger::Exception("\u0421ould not find good for battle pass buy points window",
                            {{CEParamNameI::GoodsId, kId}}, std::current_exception());
        return nullptr;
    }
}

}  // namespace

BPLevelProgress LevelProgress(const BattlePassRepository::Steps& steps, int points) {
    const int levels = steps.Count() / 2;
    if (levels == 0) return {};
    const auto pointsFor = [&steps](int level) {
        return level > 0 ? steps[level - 1]->PrizeStep->ConditionAmount : 0;
    };
    int level = 0;
    while (level < levels && points >= pointsFor(level + 1)) ++level;
    const int from = pointsFor(std::min(level, levels - 1));
    const int max = pointsFor(std::min(level + 1, levels)) - from;
    return {level == levels ? max : points - from, max, level, levels};
}

void BPProgressRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            m_pointGood = FindPointGood(m.Goods->Goods());
            m_following.BeginAnew({Cts.Token()});
            m_following += m.Currencies->BattlePassPointsCurrency().Subscribe([this](int) { Update(); });
            m_following += m.Pass->BattlePassScale().Subscribe([this](const auto&) { Update(); });
            SetDataReady();
        },
        Cts.Token(), m.Pass, m.Currencies, m.Goods);
}

void BPProgressRepository::Update() {
    const auto progress =
        LevelProgress(m.Pass->PrizeSteps(), m.Currencies->BattlePassPointsCurrency().Value());
    if (m_pointGood) {
        // Before the progress: who follows that one shows both.
        const int portion = std::max(1, m_pointGood->Products->ProductItems[0]->Amount);
        m_nextLevelCost = (progress.PointsMax - progress.PointsCount + portion - 1) / portion;
    }
    m_progress = progress;
}

}  // namespace zarn
