#pragma once
#include "server/content/missions/ScriptReader.h"

namespace zarn::server {

/// Whom the steps are for, and what their routine was given.
struct ScriptReader::Context {
    int SideId = 1;
    std::optional<Source> Call;       // the step that uses the routine; its members are the arguments
    const Context* Caller = nullptr;  // in which they are written
    int Depth = 0;
};

/// What "$Name" stands for, and where that is written; any other value stands for itself.
struct ScriptReader::Argument {
    Argument(const Source& value, const Context& context) : Value(value), Where(&context) {
        while (Value.Json().is_string() && Value.String().starts_with('$')) {
            if (!Where->Call) Value.Fail("only a routine has arguments");
            Value = (*Where->Call)[Value.String().substr(1)];
            Where = Where->Caller;
        }
    }

    Source Value;
    const Context* Where;
};

template <class Command>
Ref<Command> NewCommand(int sideId) {
    const Ref<Command> command = New<Command>();
    command->SideId = sideId;
    return command;
}

}  // namespace zarn::server
