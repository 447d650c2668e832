#include "client/meta/rewards/windows/ChestContents.h"

#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/talents/Talents.h"
#include "shared/utils/CalcCommon.h"

namespace zarn::rewards {
namespace {

using Line = UniversalChestPreviewItemData;
using Lines = std::vector<Line>;

/// The last two digits of the ids of random cards say how rare they are; each rarity has several such ids.
int GroupOf(int typeId) {
    switch (typeId % 100) {
        case 91:
        case 92:
        case 97:
            return typeId - typeId % 100 + 91;
        case 93:
        case 94:
        case 98:
            return typeId - typeId % 100 + 93;
        case 95:
        case 96:
        case 99:
            return typeId - typeId % 100 + 95;
        default:
            return typeId;
    }
}

bool IsCurrency(const ChestItem& item, int currencyId) {
    return item.Type == ChestItemTypeEnum::CURRENCY && item.TypeId == currencyId;
}

}  // namespace

Lines ChestPreviewCardsMerger::MergeNonUniqueChestItems(const Lines& lines) {
    Lines merged;
    std::vector<std::set<int>> slots;  // in which each of them can be
    for (const Line& line : lines) {
        const auto isSame = [&line](const Line& other) {
            return !line.IsTalentSlot && !other.IsTalentSlot &&
                   line.ChestItem->Type == other.ChestItem->Type &&
                   GroupOf(line.ChestItem->TypeId) == GroupOf(other.ChestItem->TypeId);
        };
        const auto first = std::ranges::find_if(merged, isSame);
        if (first == merged.end()) {
            merged.push_back(line);
            slots.push_back({line.ChestItem->Slot});
            continue;
        }
        first->Prob += line.Prob;
        first->ValueMin = std::min(first->ValueMin, line.ValueMin);
        first->ValueMax = std::max(first->ValueMax, line.ValueMax);
        slots[first - merged.begin()].insert(line.ChestItem->Slot);
    }
    // The player is told the chance in one of them.
    for (std::size_t i = 0; i < merged.size(); ++i) merged[i].Prob /= static_cast<int>(slots[i].size());
    return merged;
}

Task<Lines> UniversalChestPreviewCacheRepository::TryGetCachedChestInfoAsync(int chestId,
                                                                             CommonRewardSource source,
                                                                             CancellationToken token) {
    if (!m_chests.contains(chestId)) {
        const CancellationTokenSource end = CancellationTokenSource::LinkedTo({Cts.Token(), token});
        const auto answer = co_await m.Messages->Ask(New<ChestRewardInfoRequest>(chestId), end.Token());
        if (!MessageHelper::CheckConfirmationMessage(*answer)) co_return Lines();
        m_chests[chestId] = answer->ChestItems;
    }
    co_return GetPreviewDatasList(chestId, source);
}

Lines UniversalChestPreviewCacheRepository::GetPreviewDatasList(int chestId,
                                                                CommonRewardSource source) const {
    const bool hasTalents =
        m.Features->IsFeatureEnabled(CommonFeature::TALENT_SYSTEM) && m.Talents->IsReady();
    const bool hasGoldTalent = hasTalents && source != CommonRewardSource::Shop,
               hasCrystalTalent = hasTalents && source == CommonRewardSource::Other;
    const FactionEnum faction = m.Chests->ChestTypes()[chestId]->Faction;

    Lines lines;
    const auto add = [&lines](const Ref<ChestItem>& item) -> Line& { return lines.emplace_back(item); };
    for (const Ref<ChestItem>& item : m_chests.at(chestId)) {
        if (hasGoldTalent && IsCurrency(*item, Currency::ID_SOFT)) {
            add(item);
            const int bonus = m.Talents->GetCurrentRealTalentEffect(TalentType::MORE_GOLD_IN_CHEST, faction);
            if (bonus == 0) continue;
            Line& more = add(item);
            more.IsTalentSlot = true;
            more.ValueMin = CalcCommon::calculateBonus(item->ValueMin, bonus);
            more.ValueMax = CalcCommon::calculateBonus(item->ValueMax, bonus);
        } else if (hasCrystalTalent && item->Prob == 0 && IsCurrency(*item, Currency::ID_HARD)) {
            const int chance =
                m.Talents->GetCurrentVisualTalentEffect(TalentType::SLOT_WITH_CRYSTALS_FOR_CHEST, faction);
            if (chance == 0) continue;
            Line& more = add(item);
            more.IsTalentSlot = true;
            more.Prob = chance * 10;
        } else if (item->Prob > 0) {
            add(item);
        }
    }
    return ChestPreviewCardsMerger::MergeNonUniqueChestItems(lines);
}

}  // namespace zarn::rewards
