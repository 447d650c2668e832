#include "shared/script/commands/view/DialogCommands.h"

#include "shared/battle/tick/Battle.h"
#include "shared/battle/tick/CommandAdd.h"
#include "shared/script/ScriptValues.h"
#include "shared/script/commands/Check.h"

namespace zarn::inline script {

namespace {

constexpr int kDialogThatHoldsTheBattle = 0;

}  // namespace

void GAICommandDialog::verifyFor(Battle&, BattleSide&) {
    Check::notTooFew("type", Type);
    Check::notTooFew("face", Face);
    Check::notTooFew("stringId", StringId);
    Check::notTooFew("headerId", HeaderId);
    Check::notTooFew("durationTicks", DurationTicks);
    Check::notTooFew("verticalAlignment", VerticalAlignment);
}

void GAICommandDialog::executeFor(Battle& battle, BattleSide&) {
    CommandAdd& view = *battle.CommandAdd;
    view.addCommandDialog(Type, Face, StringId, HeaderId, Color, Icon, Flags);
    view.addCommandDialog(Type, Face, StringId, HeaderId, Color, Icon, Flags, DurationTicks, PositionY,
                          VerticalAlignment);
    if (Type == kDialogThatHoldsTheBattle) view.addCommandBattlePause();
}

void GAICommandTalkingHead::verifyFor(Battle&, BattleSide&) {
    Check::notTooFew("senderNameStringId", SenderNameStringId);
    Check::notTooFew("messageStringId", MessageStringId);
    Check::notTooFew("faction", Faction);
    if (!AvatarSpriteName) Check::refuse("Invalid avatarSpriteName");
    if (!AvatarFrameSpriteName) Check::refuse("Invalid avatarFrameSpriteName");
    if (TalkingHeadStyle < 0) Check::refuse("TalkingHeadStyle is less than zero");
}

void GAICommandTalkingHead::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandTalkingHead(SenderNameStringId, MessageStringId, Faction, AvatarSpriteName,
                                             AvatarFrameSpriteName, TalkingHeadStyle);
    if (PauseLogic) battle.CommandAdd->addCommandBattlePause();
}

void GAICommandChainedDialog::verifyFor(Battle&, BattleSide&) {
    Check::filled("dialogs", Dialogs);
    for (const Ref<GAIDialogueSet>& line : Dialogs) line->verifyVariables();
}

void GAICommandChainedDialog::executeFor(Battle& battle, BattleSide&) {
    battle.CommandAdd->addCommandChainedDialog(Dialogs);
    battle.CommandAdd->addCommandChainedDialog(Dialogs, DoNotDeactivateLayout);
}

RECORD(GAICommandDialog, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1119,
       {
           FIELD(1, Color),
           FIELD(2, Delay),
           FIELD(3, Difficulty),
           FIELD(4, Enabled),
           FIELD(5, Face),
           FIELD(6, Flags),
           FIELD(7, FractSwitch),
           FIELD(8, HeaderId),
           FIELD(9, Icon),
           FIELD(10, SideId),
           FIELD(11, StringId),
           FIELD(12, Type),
           FIELD(13, DurationTicks),
           FIELD(14, PositionY),
           FIELD(15, VerticalAlignment),
           TEXT("GAICommandDialog{type=<Type>, face=<Face>, stringId=<StringId>, headerId=<HeaderId>, "
                "color=<Color>, icon=<Icon>, flags=<Flags>, durationTicks=<DurationTicks>, "
                "positionY=<PositionY>, verticalAlignment=<VerticalAlignment>"),
       })

RECORD(GAICommandTalkingHead, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1185,
       {
           FIELD(1, AvatarFrameSpriteName),
           FIELD(2, AvatarSpriteName),
           GAI_FIELDS(4),
           FIELD(8, MessageStringId),
           FIELD(9, SenderNameStringId),
           FIELD(10, SideId),
           FIELD(11, Faction),
           FIELD(12, PauseLogic),
           FIELD(13, TalkingHeadStyle),
           TEXT("GAICommandTalkingHead{senderNameStringId=<SenderNameStringId>, "
                "messageStringId=<MessageStringId>, faction=<Faction>, "
                "avatarSpriteName=<AvatarSpriteName>, avatarFrameSpriteName=<AvatarFrameSpriteName>, "
                "pauseLogic=<PauseLogic>, talkingHeadStyle=<TalkingHeadStyle>"),
       })

RECORD(GAICommandChainedDialog, BattleLogic, "com.holmvik.zarn.entities.gai.gaicomm", 1382,
       {
           FIELD(1, Delay),
           FIELD(2, Dialogs),
           FIELD(3, Difficulty),
           FIELD(4, Enabled),
           FIELD(5, FractSwitch),
           FIELD(6, SideId),
           FIELD(7, DoNotDeactivateLayout),
           TEXT("GAICommandChainedDialog{dialogs=<Dialogs>, doNotDeactivateLayout=<DoNotDeactivateLayout>"),
       })

}  // namespace zarn::inline script
