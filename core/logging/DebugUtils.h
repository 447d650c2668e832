#pragma once
#include <optional>
#include <thread>

/// Which threads have a part to play, and checks that code runs on the right one.
namespace zarn::DebugUtils {

using ThreadId = std::optional<std::thread::id>;

/// Set once at the start of the program.
void SetMainThread(ThreadId thread);
/// Set while a battle's state is restored.
void SetLogicThread(ThreadId thread);

bool IsMainThread();
bool IsLogicThread();

/// Throw AssertException on any other thread.
void AssertMainThread();
void AssertLogicThread();

}  // namespace zarn::DebugUtils
