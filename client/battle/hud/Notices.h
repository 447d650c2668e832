#pragma once

#include "client/battle/entities/Neighbours.h"
#include "client/texts/Localization.h"

namespace zarn {
enum class GUIInfoFeedOptions : int;
enum class InfoFeedColor : int;
enum class InfoFeedIcon : int;
}  // namespace zarn

namespace zarn::inline battle {
struct BuildingLevelType;
}

namespace zarn::view {

enum class InputNotice : int;
enum class Refusal : int;

/// Opens at the pointer.
void ShowHint(std::string text);
inline void ShowHint(StringId id) { ShowHint(Localized(id)); }

/// Tells the player what has happened: in the feed, by the announcer and on the minimap. It is silent in a
/// replay, while the logic hurries, in the first two ticks and where the mission has switched it off.
class BattleUIEventHelper final : public IInfoFeed {
 public:
    static void EnemyDetected();
    static void OurUnitIsUnderAttack(const ClientUnit& unit);
    static void OurBaseIsUnderAttack();
    static void AlliedUnitIsUnderAttack();
    static void AlliedBaseIsUnderAttack();

    static void Notify(InputNotice notice, Vector3 place);
    static void Notify(Refusal refusal);
    static void BuildingContributionRequires(const BuildingLevelType& level);

    static void PlayerControlsFlags();
    static void EnemyControlsFlags();
    static void ShowInfoMessage(StringId stringId, InfoFeedIcon icon, InfoFeedColor color,
                                GUIInfoFeedOptions options);

    static void PlayerIsAway(int sideId);
    static void PlayerIsBack(int sideId);
    /// Never silent.
    static void OtherSideIsLost(int sideId, bool hasSurrendered);

    void BuildingComplete(ClientBuilding& building) override;
    void BuildingUpgradeComplete(ClientBuilding& building) override;
    void OurBuildingIsDestroyed(ClientBuilding& building) override;
    void BuildingPlaceOccupied() override;
    void GoldMineDepleting(ClientGoldMine& goldMine) override;
    void GoldMineDepleted(ClientGoldMine& goldMine) override;
    void HeroDied(ClientUnit& hero) override;
    void FlagIsCaptured(ClientFlag& flag) override;
    void FlagIsLost(ClientFlag& flag) override;
    void ResourceContainerIsDetected(ClientBonusBox& box) override;
    void ResourceReceived(ClientBonusBox& box, int gold, int lumber, int mana) override;
    /// Never silent.
    void AdventuresNextStage(int stage, int nextStageStartTick) override;
    void FoodExhausted() override;
    void DeployModeChanged(bool isOn, int finishTick) override;

 private:
    bool m_knowsStage = false;  // of the arena
};

}  // namespace zarn::view
