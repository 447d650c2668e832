/*
 * Fills a list row with one battle, in either of two looks that share the BattleRowView interface.
 * Both take the map, date, duration and mode from the battle and look up its players by account id
 * in the repository, which may not know them. BattleHistoryItemView uses the left and right sides
 * that the model has prepared, while ReplayItemView groups the battle's sides by alliance itself.
 * Since the list uses a row again for other battles, an update has to set marks both on and off.
 */
#include "client/app/utils/EntityUtils.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Panels.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/history/BattleHistoryView.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"

// The two looks of a battle in a list.

namespace zarn::history {
namespace {

using Ids = LocalizationStringIds;
using Side = BattleHistoryItemModel::Side;

// The battle holds its duration in ticks, which become seconds before they are formatted.
std::string DurationText(const PublicBattleHistory& battle) {
    return GUIUtils::FormatLocalizedTime(TimeUtils::ConvertTicksToSeconds(battle.Duration));
}

bool HasWon(const Side& side) { return side->AliveState == AliveEnum::WIN; }
/// The battle may still run: who has left it early sees it in the list at once.
bool HasLost(const Side& side) { return side->AliveState < AliveEnum::UNKNOWN; }

// On the screen of the profile

/// Templates "History/LeftPlayer" and "History/RightPlayer", which mirror each other.
class BattleHistoryPlayerItem final : public UIElement {
 public:
    // The player may be null, when the repository does not know the account. The name is then a
    // placeholder without the premium look, the clan is empty, and the frame that marks our own
    // account is off.
    void Fill(const PublicBattleSideHistory& side, const UIAccountItemData* player) const {
        m_selectedFrame->SetActive(player && EntityUtils::IsOurAccount(*player->PublicAccount));
        m_nicknameView->SetNickname(player ? player->Nickname().Str() : "Invalid name",
                                    player && player->IsPremium());
        m_clanNameView->SetClanName(player ? player->ClanName().Str() : "");
        if (player) m_avatarView->SetAvatarAndFrame(player->AvatarData);
        // Index 0 is for LIGHT, and whatever else the side has gets index 1.
        m_faction->UpdateIndex(side.Faction == FactionEnum::LIGHT ? 0 : 1);
    }

 private:
    Part<SceneObject> m_selectedFrame{this, "SelectedFrame"};
    Part<UIAvatarView> m_avatarView{this, "Avatar"};
    Part<UINicknameView> m_nicknameView{this, "Nickname"};
    Part<UIClanNameView> m_clanNameView{this, "ClanName"};
    Part<SwitchableImage> m_faction{this, "Faction"};
};

/// What a battle has come to for those on its side of the row. In the arena each has a mark of their own.
class BattleHistoryItemResult final : public UIElement {
 public:
    // Outside the arena one winner is enough for the win mark, but the lose mark needs the whole
    // side to have lost. While a battle still runs for one of two allies, neither is shown. The
    // list should not be empty, because all_of is true for no sides and would show a loss.
    void SetResult(const std::vector<Side>& sides, bool isArena) const {
        constexpr int kPlacesWithMark = 2;
        // In the arena a place counts only for those who have not left: a side at position 2 that
        // has left is beaten and gets no mark for second place.
        const auto isBeaten = [](const Side& side) {
            return HasLeft(side->AliveState) || side->Position > kPlacesWithMark;
        };
        const auto hasPlace = [&](int place) {
            return std::ranges::any_of(
                sides, [&](const Side& side) { return side->Position == place && !isBeaten(side); });
        };
        m_itemWin->SetActive(!isArena && std::ranges::any_of(sides, HasWon));
        // An arena's left side can hold two players, so a place and the lose mark may stand
        // together, for instance when the first is at position 1 and the other has left.
        m_itemLose->SetActive(isArena ? std::ranges::any_of(sides, isBeaten)
                                      : std::ranges::all_of(sides, HasLost));
        m_firstPlace->SetActive(isArena && hasPlace(1));
        m_secondPlace->SetActive(isArena && hasPlace(2));
        // Marks have been switched on and off, so the layout that holds them has to be worked out
        // again.
        RecalculateLayoutsAround(*m_itemWin);
    }

 private:
    Part<SceneObject> m_itemWin{this, "Win"}, m_itemLose{this, "Lose"}, m_firstPlace{this, "Place1"},
        m_secondPlace{this, "Place2"};
};

// The kind of mission decides first. Only PVP goes on to the second switch, where the number of
// sides gives the name: 2 is 1x1, 4 is 2x2 and 6 is 3x3. Another count, such as 3, falls back to
// the general PVP name, as does a kind that is not listed.
Ids ModeNameOf(const PublicBattleHistory& battle) {
    switch (battle.Description->BattleType->MultiplayerMissionType) {
        case MultiplayerMissionTypeEnum::NONE:
            return Ids::MISSION_TYPE_ALL;
        case MultiplayerMissionTypeEnum::ADVENTURE:
            return Ids::ARENA;
        case MultiplayerMissionTypeEnum::PVP:
            break;
        default:
            return Ids::PVP;
    }
    switch (battle.Sides.Count()) {
        case 2:
            return Ids::MISSION_PLAYERS_1x1;
        case 4:
            return Ids::MISSION_PLAYERS_2x2;
        case 6:
            return Ids::MISSION_PLAYERS_3x3;
        default:
            return Ids::PVP;
    }
}

class BattleHistoryItemView final : public BattleRowView {
 public:
    void UpdateView(const BattleHistoryItemModel& model, const BattleHistoryRepository& players) override {
        const PublicBattleHistory& battle = *model.BattleHistory;
        m_minimapImage->Sprite = model.Minimap;
        m_mapNameText->SetText(
            Localization::Instance().ParseLocalizationString(battle.Description->Map->Name.Str()));
        m_gameModeText->SetText(Localized(ModeNameOf(battle)));
        m_dateText->SetText(ShortDateText(battle.Date));
        m_durationText->SetText(Localized(Ids::BATTLE_TIME_0) + " " + DurationText(battle));
        // FindPlayer gives null for an unknown account, and Fill then shows its placeholder.
        const auto fill = [&players](const Side& side, const BattleHistoryPlayerItem& item) {
            item.Fill(*side, players.FindPlayer(side->AccountId));
        };
        FillRow("History/LeftPlayer", model.LeftSideHistory, m_leftPlayers, *m_leftPlayerGroup, fill);
        FillRow("History/RightPlayer", model.RightSideHistory, m_rightPlayers, *m_rightPlayerGroup, fill);
        m_leftBattleResult->SetResult(model.LeftSideHistory, model.IsArena);
        m_rightBattleResult->SetResult(model.RightSideHistory, model.IsArena);
    }

 private:
    using Items = NotCopied<std::vector<Live<BattleHistoryPlayerItem>>>;
    Part<TextLabel> m_mapNameText{this, "MapName"}, m_gameModeText{this, "Mode"}, m_dateText{this, "Date"},
        m_durationText{this, "Duration"};
    Part<Image> m_minimapImage{this, "Map"};
    Part<RectTransform> m_leftPlayerGroup{this, "LeftPlayers"}, m_rightPlayerGroup{this, "RightPlayers"};
    Part<BattleHistoryItemResult> m_leftBattleResult{this, "LeftResult"},
        m_rightBattleResult{this, "RightResult"};
    // The players' views stay with the row between updates, and FillRow gets them again for the
    // next battle.
    Items m_leftPlayers, m_rightPlayers;
};

// In the window of the earlier look

/// Template "History/Player".
class UIMainProfileReplayPlayerItem final : public UIElement {
 public:
    /// With more than two alliances each player has a badge and a mark of their own.
    void Fill(const PublicBattleSideHistory& side, const UIAccountItemData* player,
              bool isMoreThanTwoSides) const {
        m_allianceView->SetAllianceItem(isMoreThanTwoSides, side.Side);
        m_allianceView->Object().SetActive(isMoreThanTwoSides);
        // The badge has just been shown or hidden, which changes the room beside the nickname.
        RecalculateLayoutsAround(m_nicknameView->Object());
        // With two alliances or fewer this icon stays off, because the row then has one win icon
        // for a whole column.
        m_winIcon->SetActive(isMoreThanTwoSides && side.AliveState == AliveEnum::WIN);
        m_frameSelectMyself->SetActive(player && EntityUtils::IsOurAccount(*player->PublicAccount));
        m_playerLeague->Object().SetActive(player != nullptr);
        // The return comes before the avatar and the league, both of which need the account's
        // data. The league has been hidden above, so it shows no rating of somebody else.
        if (!player) {
            HVLogger::Error("Can not get account!", {{CEParamNameI::AccountId, side.AccountId}});
            return m_nicknameView->SetNickname("InvalidName", false);
        }
        m_nicknameView->SetNickname(player->Nickname().Str(), player->IsPremium());
        m_avatarView->SetAvatarAndFrame(player->AvatarData);
        // An account has data for both factions, and the one it played in this battle is shown.
        // What is not DARK counts as light here.
        const FactionViewData& faction =
            side.Faction == FactionEnum::DARK ? player->DarkFactionData : player->LightFactionData;
        m_playerLeague->SetDivision(faction);
        // A faction without a rating shows 0.
        m_playerLeague->SetRatingWithSelfDelta(faction.Rating.value_or(0), false, 0);
    }

 private:
    Part<SceneObject> m_frameSelectMyself{this, "SelectedFrame"}, m_winIcon{this, "Win"};
    Part<UINicknameView> m_nicknameView{this, "Nickname"};
    Part<UIAccountFactionInfoView> m_playerLeague{this, "League"};
    Part<UIAvatarView> m_avatarView{this, "Avatar"};
    Part<UIAllianceView> m_allianceView{this, "Team"};
};

class ReplayItemView final : public BattleRowView {
 public:
    void UpdateView(const BattleHistoryItemModel& model, const BattleHistoryRepository& players) override {
        const PublicBattleHistory& battle = *model.BattleHistory;
        m_nameText->SetText(GetLocalizedModeName(battle.Description->BattleType->MultiplayerMissionType));
        m_dateText->SetText(LongDateText(battle.Date));
        m_durationText->SetText(DurationText(battle));
        m_minimapImage->Sprite = model.Minimap;
        // The picture is turned about the z axis against the sign of the map's rotation: 90
        // becomes -90.
        m_minimapImage->GetTransform().SetLocalEulerAngles(
            {0, 0, static_cast<float>(-battle.Description->MapRotation)});

        // A std::map keeps the alliances in order of their number, and so the right column goes by
        // alliance, with the battle's order inside each.
        std::map<int, std::vector<Side>> alliances;
        for (const Side& side : battle.Sides) alliances[side->Alliance].push_back(side);
        // Counted before alliances[0] is read, since that access adds an empty entry where
        // alliance 0 is missing. With alliances 1 and 2 the size is 2 here, but would be 3 one
        // line later.
        const bool isMoreThanTwoSides = alliances.size() > 2;
        const std::vector<Side> left = alliances[0];
        std::vector<Side> right;
        for (const auto& [alliance, sides] : alliances) {
            // The right column takes whatever is above 0. With alliances 0, 1 and 2 of one player
            // each, one stands on the left and two on the right, unlike in the other look, where
            // the two best are on the left.
            if (alliance > 0) right.insert(right.end(), sides.begin(), sides.end());
        }
        const auto fill = [&](const Side& side, const UIMainProfileReplayPlayerItem& item) {
            item.Fill(*side, players.FindPlayer(side->AccountId), isMoreThanTwoSides);
        };
        FillRow("History/Player", left, m_leftPlayers, *m_leftContent, fill);
        FillRow("History/Player", right, m_rightPlayers, *m_rightContent, fill);
        // Of an alliance the first one tells how it went.
        const auto hasWon = [&](const std::vector<Side>& sides) {
            // The check for an empty column must precede front(), as the left one is empty when
            // nobody is in alliance 0. With more than two alliances the players carry their own
            // icons, so the columns show none.
            return !isMoreThanTwoSides && !sides.empty() && HasWon(sides.front());
        };
        m_leftWinIcon->SetActive(hasWon(left));
        m_rightWinIcon->SetActive(hasWon(right));
    }

 private:
    using Items = NotCopied<std::vector<Live<UIMainProfileReplayPlayerItem>>>;
    Part<TextLabel> m_nameText{this, "Mode"}, m_dateText{this, "Date"}, m_durationText{this, "Duration"};
    Part<Image> m_minimapImage{this, "Map"};
    Part<RectTransform> m_leftContent{this, "LeftPlayers"}, m_rightContent{this, "RightPlayers"};
    Part<SceneObject> m_leftWinIcon{this, "LeftWin"}, m_rightWinIcon{this, "RightWin"};
    Items m_leftPlayers, m_rightPlayers;
};

// The classes are in an unnamed namespace and cannot be named from elsewhere, so these objects
// have to stand in the same source file. The adapter knows a row just as a BattleRowView, and its
// row template decides which look is used.
const TemplateClass<BattleHistoryPlayerItem> kBattleHistoryPlayerItem;
const TemplateClass<BattleHistoryItemResult> kBattleHistoryItemResult;
const TemplateClass<BattleHistoryItemView> kBattleHistoryItemView;
const TemplateClass<UIMainProfileReplayPlayerItem> kReplayPlayerItem;
const TemplateClass<ReplayItemView> kReplayItemView;

}  // namespace
}  // namespace zarn::history
