#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct Battle;
struct BattleSide;
}  // namespace zarn::inline battle

namespace zarn::inline script {

/// One step of a mission script. The script's commands run one after the other, each for one side.
///
/// The TEXT of a command's table is its own part of the text, without the closing brace. It is not needed
/// where it shows no fields.
struct GAICommand : IObject {
    /// What checkBase says of a command that belongs to no bot base.
    static constexpr std::int8_t NO_BASE = 10;

    std::int8_t Enabled = 1;  // 0 when the battle lacks its side; the script runs it all the same
    int SideId{};
    int Delay{};  // ticks until the next command; -1: until a jump

    // Who does without the command
    std::int8_t Difficulty{};   // a bit for each league
    std::int8_t FractSwitch{};  // a bit for each faction

    Text Comment;  // for the author: where it was written; it does not travel

    bool IsExcludedInLeague(int league) const;
    bool IsExcludedFor(const BattleSide& side) const;

    /// What goes wrong here is a line in the log, and the script goes on.
    virtual void execute(Battle& battle) = 0;
    /// Whether its side is the one whose view this program shows.
    bool IsForOwnSide(const Battle& battle) const;

    // What the check of a script asks. It passes over a command whose side the battle lacks, so a command
    // that runs all the same cannot count on its fields.

    /// Throws HolmvikGAIException for the first field that is wrong: the side, then the checks without it.
    virtual void verifyVariables(Battle& battle);
    /// Enabled and Delay.
    virtual void verifyVariablesSideless(Battle& battle);
    virtual bool Markup() const { return false; }
    virtual bool Markupend() const { return false; }
    virtual bool TutorialBegin() const { return false; }
    virtual int LoopValue() const { return 0; }  // 1 opens a loop, -1 closes it
    /// The number of the bot base that the command belongs to.
    virtual std::int8_t checkBase() const { return NO_BASE; }
    /// Adds 1 for each side that the command concerns.
    virtual void incrementSideMap(Map<int, int>& sidesMap) const;

    /// A copy that shares nothing with this command.
    Ref<GAICommand> cloneMe() const;
    std::string ToString() const override;
};

/// A command that needs its side. In a battle without that side it is neither checked nor does it anything.
struct SideCommand : GAICommand {
    void execute(Battle& battle) final;
    void verifyVariables(Battle& battle) override;

    virtual void ExecuteFor(Battle& battle, BattleSide& side) = 0;
    /// Checks the fields that not every command has.
    virtual void VerifyFor(Battle&, BattleSide&) {}
};

/// The rows of the four fields that stand together in most commands.
#define GAI_FIELDS(First)                                                         \
    FIELD(First, Delay), FIELD(First + 1, Difficulty), FIELD(First + 2, Enabled), \
        FIELD(First + 3, FractSwitch)

}  // namespace zarn::inline script
