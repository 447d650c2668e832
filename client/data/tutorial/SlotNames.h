#pragma once

// The names of what the tutorial can point at. A screen gives them to its CommonTutorialSlotViews, and the
// chains of the tutorial ask for them. Those with placeholders are filled by fmt::format.
namespace zarn::SlotNames {

inline constexpr char
    // The main screen and its bars
    MAIN_SCREEN_CAMPAIGN[] = "MainScreen_ButtonCampaign",
    MAIN_SCREEN_GO_TO_BATTLE[] = "MainScreen_GoToBattle",
    MAIN_SCREEN_ENERGY_INDICATOR[] = "MainScreen_EnergyIndicator",
    MAIN_SCREEN_ARMY[] = "MainScreen_ButtonArmy", MAIN_SCREEN_ARENA[] = "MainScreen_Arena",
    MAIN_SCREEN_BATTLE_PASS[] = "MainScreen_ButtonBattlePass",
    MAIN_SCREEN_FACTION_SWITCHER[] = "MainScreen_FactionSwitcher", MAIN_SCREEN_SHOP[] = "MainScreen_Shop",
    MAIN_SCREEN_TALENTS[] = "MainScreen_ButtonTalents",
    MAIN_SCREEN_QUEST_SLOT_NAME[] = "MainScreen_MainScreenQuest_{0}",  // by its id
    MAIN_SCREEN_QUEST_RECEIVE_REWARD[] = "MainScreenQuest_ReceiveReward",
    TOP_BAR_BACK[] = "TopBar_ButtonBack", CHESTS[] = "Chests", CHEST_PREVIEW_ARROW[] = "ChestPreview_Arrow",
    // The army; an entity by the numbers of its type and its own, equipment by its wearer and itself
    ARMY_LIST_SLOT_NAME[] = "ArmyList_Entity_{0}_{1}", ARMY_UNIT_TAB_SLOT_NAME[] = "ArmyList_GoToUnit",
    ARMY_HERO_TAB_SLOT_NAME[] = "ArmyList_GoToHero", ARMY_SCROLL_TAB_SLOT_NAME[] = "ArmyList_GoToScrolls",
    EQUIPMENT_SLOT_NAME[] = "Entity_{0}_Equipment_{1}", SLAVE_SLOT_NAME[] = "Entity_Slave_Button",
    ENTITY_UPGRADE[] = "Entity_Upgrade", ENTITY_CONTINUE[] = "Entity_Continue",
    ENTITY_PUT_ON[] = "Entity_PutOn", ENTITY_INVENTORY_TAB[] = "Entity_InventoryTab",
    ENTITY_EXPERIENCE[] = "Entity_Experience", NEW_LEVEL_CONTINUE[] = "Button_New_Lvl_Continue",
    // Modes of play; a mission by the first letter of its faction, its chapter and its id
    MISSION_SLOT_NAME[] = "CampaignScreen_Mission_{0}_{1}_{2}",
    CAMPAIGN_START_MISSION[] = "CampaignScreen_StartMission", ARENA_START_BATTLE[] = "Arena_StartBattle",
    ARENA_REWARD[] = "Arena_Reward", LOBBY_MAIN_MODE_SELECTION[] = "Lobby_MainModeSelection",
    LOBBY_MAP_SELECTION[] = "Lobby_MapSelection",
    // Rewards and goods; of the battle pass by the kind of the product and its id
    BATTLE_PASS_SLOT_NAME[] = "BattlePass_{0}_{1}", BATTLE_PASS_TASKS[] = "BattlePass_Tasks",
    SHOP_SLOT_NAME[] = "Shop_BuyGoods_{0}", PROFILE_CHANGE_NAME[] = "Profile_ChangeName",
    // Talents
    TALENTS_LOCKED_MILESTONE_SLOT_NAME[] = "Talents_Milestone_Locked_{0}",
    TALENTS_UNLOCKED_MILESTONE_SLOT_NAME[] = "Talents_Milestone_Unlocked_{0}",
    TALENTS_ELEMENT_SLOT_NAME[] = "Talents_Element_{0}", TALENTS_CURRENT_LEAGUE[] = "Talents_CurrentLeague",
    TALENTS_RUNES[] = "Talents_Runes", TALENTS_RESEARCH_ELEMENT[] = "Talents_ButtonResearchElement",
    TALENTS_CLOSE_RESEARCH_WINDOW[] = "Talents_CloseResearchWindow", TALENTS_TAB_TREE[] = "Talents_TabTree",
    TALENTS_TAB_LIST[] = "Talents_TabList";

}  // namespace zarn::SlotNames
