#pragma once
#include "platform/values/Enum.h"

namespace zarn {

// clang-format off
/// The services get the names; the number in each is the one that it has in the analytics plan.
ENUM(AnalyticsEventType,
    Event_1_Money_In_App_Purchase_Start, Event_2_Money_In_App_Purchase_Success,
    Event_6_BattlePass_In_App_Purchase_Start, Event_7_BattlePass_In_App_Purchase_Success,
    Event_11_Crystals_In_App_Purchase_Start, Event_12_Crystals_In_App_Purchase_Success,
    Event_16_Gold_In_App_Purchase_Start, Event_17_Gold_In_App_Purchase_Success,
    Event_21_Quests_Daily_Quest_Complete_Success, Event_22_Quests_Daily_All_Complete_Success,
    Event_23_Quests_Weekly_Quest_Complete_Success, Event_24_Quests_Weekly_All_Complete_Success,
    Click_1_Menu_Battle_Pass, Click_2_Menu_Shop, Click_5_Menu_Campaign, Click_6_Menu_Battle,
    Click_7_Menu_Academy, Click_8_Menu_PvP_2x2_3x3, Click_9_Menu_Training, Click_10_Menu_Arena,
    Click_11_Menu_Army, Click_12_Menu_Talents, Click_13_Menu_Clans, Click_14_Menu_Leaders,
    Click_15_Menu_Faction_Choose_Dark, Click_16_Menu_Faction_Choose_Light, Click_17_Menu_Settings,
    Click_18_Menu_Chat, Click_19_Menu_Player_Icon, System_0_Initialization_Ping_Error,
    System_1_Initialization_Ping_Complete, System_2_Initialization_Open_Main,
    System_3_Initialization_Registration_Error, System_4_Initialization_Registration_Complete,
    System_5_Initialization_Online_Profile, System_6_Initialization_Division_Up,
    System_8_Initialization_Upgrade_Finish, System_9_Initialization_Account_Name_Change_Success,
    System_10_Initialization_Account_Name_Change_Error, Tutor_1_Tutorial_Mission_Start_1,
    Tutor_2_Tutorial_Mission_Finished_1, Tutor_3_Tutorial_Mission_Start_2,
    Tutor_4_Tutorial_Mission_Finished_2, Tutor_5_Tutorial_Mission_Start_3,
    Tutor_6_Tutorial_Mission_Finished_3, Tutor_7_Tutorial_Mission_Start_4,
    Tutor_8_Tutorial_Mission_Finished_4, Tutor_9_Tutorial_Mission_Start_5,
    Tutor_10_Tutorial_Mission_Finished_5, Tutor_11_Tutorial_Mission_Start_6,
    Tutor_12_Tutorial_Mission_Finished_6)
// clang-format on

}  // namespace zarn
