#pragma once
#include <memory>
#include <string>
#include <vector>

#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ScreenLocationData.h"
#include "core/tasks/Disposable.h"
#include "platform/scene/DataFields.h"
#include "shared/wire/types/CommonEnums.h"

// The tutorial between battles is made of chains of tasks. They come with the client, one file for each chain
// in client/assets/tutorial; the servers only keep how far an account is on them.

namespace zarn {

class ResourcesLoader;
class Sprite;
enum class LocalizationStringIds : int;
enum class ProductItemTypeEnum : int;

ENUM(TutorialChainState, NotStarted, Activated, Completed)
/// What lets a chain begin.
ENUM(TutorialChainTrigger, FirstRunOfGame, TutorialChainFinished, OpenedSectionAfterMainTutorial,
     FeaturePackArena, FeaturePackPvPTeam, GetEquipmentSet, LobbyCreated, FeaturePackTalents,
     TalentsMilestoneReached)
/// What ends a task.
ENUM(TutorialTaskFinishCondition, ReceivedChest, TalkingHeadShown, MainScreenQuestCompleted, HasUpgrade,
     ItemEquipped, PvPFinished, PvEFinished, ArenaFinished, ItemsSetEquipped, HintClicked, LocationEntered,
     MilestoneElementResearched)
ENUM(TutorialHintPointerType, Any, Arrow, Frame)
/// What a state gets only while the game runs.
ENUM(DynamicStateData, None, Faction)
/// The numbers of the classes of rules.
ENUM(TutorialArrowSlotEntityTypes, Unit = 11, Building = 8, Scroll = 163)

/// Names a CommonTutorialSlotView, by a pattern of SlotNames.h and what fills it.
struct SlotNameData {
    std::string Pattern;
    TutorialArrowSlotEntityTypes EntityType{};
    int EntityId = 0, EquipmentLevelTypeId = 0;
    int QuestId = 0, ShopGoodsId = 0, ChestId = 0;
    ProductItemTypeEnum ProductItemType{};
    FactionEnum Faction{};
    int ChapterId = 0, MissionId = 0;
    int MilestoneId = 0, MilestoneElementId = 0;

    /// Throws HVException for a pattern that no screen uses.
    std::string SlotName() const;
    void DataParts(DataFields& data);
};

/// Somebody who speaks to the player.
struct TutorialHead {
    std::vector<LocalizationStringIds> MessageStringIds;
    std::vector<std::string> ManualMessageStrings;  // where there are any, they are said instead
    LocalizationStringIds NameStringId{};
    FactionEnum Faction{};
    std::shared_ptr<const zarn::Sprite> Sprite;

    void DataParts(DataFields& data);
};

/// What is shown on one of the screens while a task is open.
struct TutorialState {
    LocationType Location{};
    std::vector<SubLocationData> SubLocationDatas;  // where within it
    /// Where the hand points, and what the frame is around. No pattern for neither.
    SlotNameData ArrowSlot, FramePlace;
    /// Only what the hand points at can be tapped.
    bool IsBlocksUI = false;
    std::shared_ptr<const zarn::TutorialHead> TutorialHead;  // null for none
    std::optional<LocalizationStringIds> HintStringId;
    TutorialHintPointerType HintPointerType{};
    /// The hint covers the screen until it is tapped.
    bool NeedBlockByHint = false;
    zarn::DynamicStateData DynamicStateData{};

    void SetSlotEquipmentData(int entityType, int entityId, int equipmentLevelTypeId);
    void DataParts(DataFields& data);
};

struct TutorialTask {
    std::string Name;
    TutorialTaskFinishCondition FinishCondition{};
    // What the condition is about
    std::vector<int> EquipmentLevelTypeIds;
    int ChestId = 0, QuestId = 0, MissionId = 0, MilestoneElementId = 0;
    int UpgradeLevel = 0, EntityId = 0;
    TutorialArrowSlotEntityTypes EntityType{};
    LocationType Location{};
    std::vector<SubLocationData> SubLocationDatas;

    /// Some are changed while the chain runs, for all who read them.
    std::vector<std::shared_ptr<TutorialState>> TutorialStates;
    /// For all other screens.
    std::shared_ptr<TutorialState> AnyTutorialState = std::make_shared<TutorialState>();

    /// For a task that a head ends: the first message of it.
    LocalizationStringIds LocalizationStringId() const;
    void DataParts(DataFields& data);
};
using TutorialTaskPtr = std::shared_ptr<const TutorialTask>;

struct TutorialChainData {
    std::string Name;
    int Id = 0;
    /// Accounts go on with the one that they have begun, so old versions stay.
    int Version = 0;
    /// Of those that have begun, the chain with the highest leads.
    int Priority = 0;
    TutorialChainTrigger Trigger{};
    int RequiredChainId = 0;
    LocationType TargetLocationType{};
    int MilestoneId = 0;
    std::vector<TutorialTaskPtr> TutorialTasks;

    void DataParts(DataFields& data);
};
using TutorialChainPtr = std::shared_ptr<const TutorialChainData>;

/// All chains that the client has.
class TutorialClientDataSource final : public IAsyncDataSource,
                                       public IInitializable,
                                       public DisposableWithCts {
 public:
    static constexpr const char* CHAIN_ASSETS_LABEL = "chain_so";

    explicit TutorialClientDataSource(std::shared_ptr<ResourcesLoader> resources);
    void Initialize() override;

    /// The versions of each chain, by its id.
    const Map<int, std::vector<TutorialChainPtr>>& TutorialChainsDataById() const { return m_chains; }

 private:
    Task<> TryLoadAsync(CancellationToken token);
    void Add(const TutorialChainData& chain);

    const std::shared_ptr<ResourcesLoader> m_resources;
    Map<int, std::vector<TutorialChainPtr>> m_chains{Present};
};

}  // namespace zarn
