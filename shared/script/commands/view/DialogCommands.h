#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAIDialogueSet;

/// Shows a text.
struct GAICommandDialog : SideCommand {
    RECORD_CLASS(GAICommandDialog)
    std::int8_t Type{};  // 0: a dialog that holds the battle, 1: a popup, 2: an entry in the feed, 3: a
                         // tutorial's hint
    std::int8_t Face{};  // who says it
    int StringId{};
    int HeaderId{};
    std::int8_t Color{};
    std::int8_t Icon{};
    int Flags{};
    int DurationTicks{};
    int PositionY{};
    int VerticalAlignment = 3;

    void verifyFor(Battle& battle, BattleSide& side) override;
    void executeFor(Battle& battle, BattleSide& side) override;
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

    void verifyFor(Battle& battle, BattleSide& side) override;
    void executeFor(Battle& battle, BattleSide& side) override;
};

/// Lets several speak, one after the other.
struct GAICommandChainedDialog : SideCommand {
    RECORD_CLASS(GAICommandChainedDialog)
    Array<Ref<GAIDialogueSet>> Dialogs;
    bool DoNotDeactivateLayout{};  // the screen stays as it is after the last one

    void verifyFor(Battle& battle, BattleSide& side) override;
    void executeFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script
