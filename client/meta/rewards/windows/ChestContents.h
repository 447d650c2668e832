#pragma once
#include <map>
#include <vector>

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/talents/TalentsRepository.h"
#include "client/meta/rewards/UniversalRewardInfoShowUtil.h"
#include "client/net/messages/IServerMessagesService.h"
#include "shared/protocol/rewards/Chests.h"

namespace zarn::rewards {

/// Something that can be in a chest, as the player is told. It may stand for several of the server's lines.
struct UniversalChestPreviewItemData {
    explicit UniversalChestPreviewItemData(Ref<zarn::ChestItem> item)
        : ChestItem(std::move(item)),
          Prob(ChestItem->Prob),
          ValueMin(ChestItem->ValueMin),
          ValueMax(ChestItem->ValueMax) {}

    Ref<zarn::ChestItem> ChestItem;
    int Prob;  // in tenths of a per cent
    int ValueMin, ValueMax;
    /// It is there thanks to a talent.
    bool IsTalentSlot = false;

    /// In per cent, halves to the even number.
    int Chance() const { return static_cast<int>(std::nearbyint(static_cast<float>(Prob) / 10)); }
};

/// A chest is filled from several slots. What stands in more than one of them becomes one line, and so do the
/// random cards of one rarity.
class ChestPreviewCardsMerger {
 public:
    using Lines = std::vector<UniversalChestPreviewItemData>;
    static Lines MergeNonUniqueChestItems(const Lines& lines);
};

/// Knows what can be in each chest. The server is asked once for each, and anew when the army has changed:
/// chests hold what the player can use.
class UniversalChestPreviewCacheRepository : public DisposableWithCts {
 public:
    using Lines = ChestPreviewCardsMerger::Lines;
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<TalentsRepository> Talents;
        std::shared_ptr<MetaDictionaryDataSource> Chests;
        std::shared_ptr<PersistentEntityStatesModel> Army;
    };

    explicit UniversalChestPreviewCacheRepository(Needs needs)
        : m(std::move(needs)),
          m_openings(m.Army->EntityStateUpdated.Subscribe([this](const EntityKey&) { m_chests.clear(); })) {}

    /// Empty where the server refuses to tell.
    Task<Lines> TryGetCachedChestInfoAsync(int chestId, CommonRewardSource source, CancellationToken token);

 private:
    Lines GetPreviewDatasList(int chestId, CommonRewardSource source) const;

    const Needs m;
    std::map<int, List<Ref<ChestItem>>> m_chests;
    const Subscription m_openings;
};

}  // namespace zarn::rewards
