#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

/// Begins a block that jumps and events call by its id. The script passes over it otherwise.
struct GAICommandMarkup : GAICommand {
    RECORD_CLASS(GAICommandMarkup)
    int Id{};
    std::int8_t Multiple{};  // not 0: it can be called while it runs
    bool Markup() const override { return true; }
};

struct GAICommandMarkupEnd : GAICommand {
    RECORD_CLASS(GAICommandMarkupEnd)
    int Id{};
    // Known to peers, used by nothing
    int GoBack{};
    int DelayBack{};
    bool Frozen{};
    bool Markupend() const override { return true; }
};

struct GAICommandLoopStart : GAICommand {
    RECORD_CLASS(GAICommandLoopStart)
    int LoopValue() const override { return 1; }
};

struct GAICommandLoopEnd : GAICommand {
    RECORD_CLASS(GAICommandLoopEnd)
    int Count{};  // how often it goes back; 0: forever
    int LoopValue() const override { return -1; }
};

/// Begins a group that only the editor knows.
struct GAICommandGroupSetBegin : GAICommand {
    RECORD_CLASS(GAICommandGroupSetBegin)
    bool Collapsed{};
};

struct GAICommandGroupSetEnd : GAICommand {
    RECORD_CLASS(GAICommandGroupSetEnd)
};

}  // namespace zarn::inline script
