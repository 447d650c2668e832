#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Begins a block that jumps and events call by its id. The script must not run into it: it has to stand
/// still or go round in a loop before.
struct GAICommandMarkup : GAICommand {
    RECORD_CLASS(GAICommandMarkup)
    int Id{};
    std::int8_t Multiple{};  // not 0: it can be called while it runs

    bool Markup() const override { return true; }
    void verifyVariables(Battle& battle) override;
    void execute(Battle&) override {}
};

struct GAICommandMarkupEnd : GAICommand {
    RECORD_CLASS(GAICommandMarkupEnd)
    int Id{};
    // Known to peers, used by nothing
    int GoBack{};
    int DelayBack{};
    bool Frozen{};

    bool Markupend() const override { return true; }
    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

struct GAICommandLoopStart : GAICommand {
    RECORD_CLASS(GAICommandLoopStart)
    int LoopValue() const override { return 1; }
    void execute(Battle& battle) override;
};

struct GAICommandLoopEnd : GAICommand {
    RECORD_CLASS(GAICommandLoopEnd)
    int Count{};  // how often it goes back; 0: forever

    int LoopValue() const override { return -1; }
    void verifyVariables(Battle& battle) override;
    void execute(Battle& battle) override;
};

/// Begins a group that only the editor knows.
struct GAICommandGroupSetBegin : GAICommand {
    RECORD_CLASS(GAICommandGroupSetBegin)
    bool Collapsed{};

    void execute(Battle&) override {}
};

struct GAICommandGroupSetEnd : GAICommand {
    RECORD_CLASS(GAICommandGroupSetEnd)
    void execute(Battle&) override {}
};

}  // namespace zarn::inline script
