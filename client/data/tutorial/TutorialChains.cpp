/*
 * Reads the chains of the tutorial from JSON, keeps them by id, and turns the patterns of slots
 * into full names. Initialize sets the reader and starts the load; each loaded chain goes to Add,
 * which drops those without tasks and groups the rest by id. The DataParts methods map the fields
 * of the file to members, from a chain down through its tasks and states to heads and slots. The
 * source is marked ready after the load has ended, and only when at least one chain was kept.
 */
#include "client/data/tutorial/TutorialChains.h"

#include <nlohmann/json.hpp>

#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/data/ParamNames.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/ui/graphics/Sprite.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

// Counts occurrences, not different numbers: "Entity_{0}_Equipment_{1}" gives 2, and a pattern
// with {0} twice gives 2 as well.
int CountPlaceholders(std::string_view pattern) {
    int count = 0;
    for (const std::string_view placeholder : {"{0}", "{1}", "{2}"}) {
        for (auto at = pattern.find(placeholder); at != pattern.npos; at = pattern.find(placeholder, at + 1))
            ++count;
    }
    return count;
}

}  // namespace

// A pattern without placeholders is already the full name. Otherwise the pattern itself decides
// which fields fill it, so a new pattern with placeholders needs a branch in here, or it ends in
// an exception.
std::string SlotNameData::SlotName() const {
    using namespace SlotNames;
    const int count = CountPlaceholders(Pattern);
    if (count == 0) return Pattern;

    // The pattern is known only at run time, so fmt::runtime is needed to take it past the
    // compile-time check of format strings.
    const auto fill = [this](const auto&... values) { return fmt::format(fmt::runtime(Pattern), values...); };
    const std::pair<const char*, int> single[] = {
        {MAIN_SCREEN_QUEST_SLOT_NAME, QuestId},
        {SHOP_SLOT_NAME, ShopGoodsId},
        {TALENTS_LOCKED_MILESTONE_SLOT_NAME, MilestoneId},
        {TALENTS_UNLOCKED_MILESTONE_SLOT_NAME, MilestoneId},
        {TALENTS_ELEMENT_SLOT_NAME, MilestoneElementId},
    };
    // Texts are compared here, not addresses, as Pattern is a std::string. With ShopGoodsId 12 the
    // pattern of the shop becomes "Shop_BuyGoods_12".
    for (const auto& [pattern, value] : single) {
        if (Pattern == pattern) return fill(value);
    }
    // The type goes in as its number: a Unit with EntityId 5 gives "ArmyList_Entity_11_5".
    if (Pattern == ARMY_LIST_SLOT_NAME) return fill(static_cast<int>(EntityType), EntityId);
    if (Pattern == EQUIPMENT_SLOT_NAME) return fill(EntityId, EquipmentLevelTypeId);
    // Only a chest has its id filled in; any other kind of product falls through to the exception
    // at the end.
    if (Pattern == BATTLE_PASS_SLOT_NAME && ProductItemType == ProductItemTypeEnum::CHEST)
        return fill(EnumText(ProductItemType), ChestId);
    // Chapter 2 and mission 7 make a name that ends in "_2_7", after the first letter of the
    // faction's text.
    if (Pattern == MISSION_SLOT_NAME) return fill(EnumText(Faction).front(), ChapterId, MissionId);
    if (count > 3)
        throw HVException("TutorialState.GetFullSlotName:: No handler for string format arguments amount: ",
                          {{CEParamNameS::ArgumentName, Pattern}, {CEParamNameI::Amount, count}});
    // Here count is 1, 2 or 3 and picks the wording. The pattern of the battle pass comes this far
    // when its product is not a chest.
    const char* const argument =
        count == 1                         ? "OneArgumentString:: No handler for string format argument: "
        : count == 3                       ? "ThreeArgumentsString:: No handler for string format arguments: "
        : Pattern == BATTLE_PASS_SLOT_NAME ? "TwoArgumentsString:: No handler for string format argument: "
                                           : "TwoArgumentsString:: No handler for string format arguments: ";
    throw HVException(std::string("TutorialState.Get") + argument, {{CEParamNameS::Text, Pattern}});
}

void SlotNameData::DataParts(DataFields& data) {
    data("Slot", Pattern);
    data("EntityType", EntityType);
    data("EntityId", EntityId);
    data("EquipmentLevelTypeId", EquipmentLevelTypeId);
    data("QuestId", QuestId);
    data("ShopGoodsId", ShopGoodsId);
    data("ProductItemType", ProductItemType);
    data("ChestId", ChestId);
    data("Faction", Faction);
    data("ChapterId", ChapterId);
    data("MissionId", MissionId);
    data("MilestoneId", MilestoneId);
    data("MilestoneElementId", MilestoneElementId);
}

void TutorialHead::DataParts(DataFields& data) {
    data("Messages", MessageStringIds);
    data("ManualMessages", ManualMessageStrings);
    data("Name", NameStringId);
    data("Faction", Faction);
    data("Sprite", Sprite);
}

// Replaces what fills the pattern but not the pattern, so the next call of SlotName gives the new
// target. entityType is the number behind the enum, such as 11 for Unit.
void TutorialState::SetSlotEquipmentData(int entityType, int entityId, int equipmentLevelTypeId) {
    ArrowSlot.EntityType = static_cast<TutorialArrowSlotEntityTypes>(entityType);
    ArrowSlot.EntityId = entityId;
    ArrowSlot.EquipmentLevelTypeId = equipmentLevelTypeId;
}

void TutorialState::DataParts(DataFields& data) {
    data("Location", Location);
    // The file holds an object of types and ids. Its pairs are appended, and what the list already
    // holds stays.
    if (const auto places = data.Get<Map<std::string, int>>("SubLocations")) {
        for (const auto& [type, id] : *places) SubLocationDatas.push_back({type, id});
    }
    data("Arrow", ArrowSlot);
    data("Frame", FramePlace);
    data("BlocksUI", IsBlocksUI);
    // The type is qualified because the member of the same name hides it in here. Without this
    // field the pointer stays null.
    if (const auto head = data.Get<zarn::TutorialHead>("Head"))
        TutorialHead = std::make_shared<zarn::TutorialHead>(*head);
    data("Hint", HintStringId);
    data("HintPointer", HintPointerType);
    data("HintBlocks", NeedBlockByHint);
    data("DynamicData", DynamicStateData);
}

// Goes through the states in order with AnyTutorialState last, so a message for a certain screen
// wins. Heads that have only manual messages are passed over, and the result is the value 0 when
// nothing is found. The vector is a copy, so pushing to it leaves the task as it was.
LocalizationStringIds TutorialTask::LocalizationStringId() const {
    std::vector<std::shared_ptr<TutorialState>> states = TutorialStates;
    states.push_back(AnyTutorialState);
    for (const auto& state : states) {
        if (state->TutorialHead && !state->TutorialHead->MessageStringIds.empty())
            return state->TutorialHead->MessageStringIds.front();
    }
    return {};
}

void TutorialTask::DataParts(DataFields& data) {
    data("Name", Name);
    data("FinishCondition", FinishCondition);
    data("EquipmentLevelTypeIds", EquipmentLevelTypeIds);
    data("ChestId", ChestId);
    data("QuestId", QuestId);
    data("MissionId", MissionId);
    data("MilestoneElementId", MilestoneElementId);
    data("UpgradeLevel", UpgradeLevel);
    data("EntityType", EntityType);
    data("EntityId", EntityId);
    data("Location", Location);
    if (const auto places = data.Get<Map<std::string, int>>("SubLocations")) {
        for (const auto& [type, id] : *places) SubLocationDatas.push_back({type, id});
    }
    // Each state gets an object of its own. Copies of the task share it, since copying a task
    // copies just the pointers.
    if (const auto states = data.Get<std::vector<TutorialState>>("States")) {
        for (const TutorialState& state : *states)
            TutorialStates.push_back(std::make_shared<TutorialState>(state));
    }
    // Filled in place, in the object that the member's initializer has made.
    data("Anywhere", *AnyTutorialState);
}

void TutorialChainData::DataParts(DataFields& data) {
    data("Name", Name);
    data("Id", Id);
    data("Version", Version);
    data("Priority", Priority);
    data("Trigger", Trigger);
    data("RequiredChainId", RequiredChainId);
    data("TargetLocation", TargetLocationType);
    data("MilestoneId", MilestoneId);
    // The chain holds its tasks as const, yet their states can still be changed through the
    // pointers inside them.
    if (const auto tasks = data.Get<std::vector<TutorialTask>>("Tasks")) {
        for (const TutorialTask& task : *tasks) TutorialTasks.push_back(std::make_shared<TutorialTask>(task));
    }
}

TutorialClientDataSource::TutorialClientDataSource(std::shared_ptr<ResourcesLoader> resources)
    : IAsyncDataSource({.Resettable = false}), m_resources(std::move(resources)) {}

void TutorialClientDataSource::Initialize() {
    // This has to come before the load, as the reader is what turns the bytes of a file into a
    // chain.
    Assets::Current().SetReader<TutorialChainData>([](const AssetLocation&, const std::string& bytes) {
        const auto chain = std::make_shared<TutorialChainData>();
        DataFields::Convert(DataFields::Json::parse(bytes), *chain);
        return chain;
    });
    // Initialize returns without waiting for the load, so whoever reads the chains has to wait
    // until the source is ready.
    TaskUtils::HVForgetWithCancelling(TryLoadAsync(Cts.Token()));
}

// A load that throws and a load that keeps no chain are both logged, and neither marks the source
// as ready.
Task<> TutorialClientDataSource::TryLoadAsync(CancellationToken token) {
    try {
        co_await m_resources->LoadResourcesAsync<TutorialChainData>(
            CHAIN_ASSETS_LABEL, [this](const TutorialChainData& chain) { Add(chain); }, token);
    } catch (const std::exception&) {
        co_return HVLogger::Exception(
            "TutorialClientDataSource.TryLoadSOAsync:: Failed to load client tutorial chains data",
            std::current_exception());
    }
    if (!m_chains.IsEmpty()) co_return SetDataReady();
    HVLogger::Error("TutorialClientDataSource.Initialize:: There are no tutorial SO data");
}

// A chain without tasks is logged and left out, and the load goes on with the next one.
void TutorialClientDataSource::Add(const TutorialChainData& chain) {
    if (chain.TutorialTasks.empty()) {
        return HVLogger::Error("TutorialClientDataSource.LoadResourceHandler:: Chain has not tasks",
                               {{CEParamNameS::TutorialChainName, chain.Name}});
    }
    // Versions of a chain have the same id: versions 1 and 2 of id 4 end up in one vector, in the
    // order in which they were loaded, not sorted by version.
    if (!m_chains.Contains(chain.Id)) m_chains.Add(chain.Id, {});
    m_chains[chain.Id].push_back(std::make_shared<TutorialChainData>(chain));
}

}  // namespace zarn
