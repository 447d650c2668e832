#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAIDialogueSet;

/// A dialog that holds the battle, a popup, an entry in the feed, or a tutorial's hint.
ENUM(GUIBattleDialogType, GeneralDialog, PopupDialog, InformationFeed, TutorialHint)
FLAGS(GUIBattleDialogFlags, Blink = 1, LongTime = 2)

/// Shows a text.
struct GAICommandDialog : SideCommand {
    RECORD_CLASS(GAICommandDialog)
    std::int8_t Type{};  // of GUIBattleDialogType
    std::int8_t Face{};  // who says it
    int StringId{};
    int HeaderId{};
    std::int8_t Color{};
    std::int8_t Icon{};
    int Flags{};
    int DurationTicks{};
    int PositionY{};
    int VerticalAlignment = 3;

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Lets someone speak.
struct GAICommandTalkingHead : SideCommand {
    RECORD_CLASS(GAICommandTalkingHead)
    int SenderNameStringId{};
    int MessageStringId{};
    int Faction{};
    Text AvatarSpriteName;
    Text AvatarFrameSpriteName;
    bool PauseLogic = true;  // holds the battle
    int TalkingHeadStyle{};

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Lets several speak, one after the other.
struct GAICommandChainedDialog : SideCommand {
    RECORD_CLASS(GAICommandChainedDialog)
    Array<Ref<GAIDialogueSet>> Dialogs;
    bool DoNotDeactivateLayout{};  // the screen stays as it is after the last one

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
