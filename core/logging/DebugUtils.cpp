/*
 * Remembers which threads are the main and the logic thread, and lets code check that it runs on
 * the right one. The ids are atomic, as they can be set on one thread while others ask.
 */
#include "core/logging/DebugUtils.h"

#include <atomic>

#include "core/logging/HVAsserter.h"
#include "platform/threads/CurrentThread.h"

namespace zarn::DebugUtils {
namespace {

std::atomic<std::thread::id> g_mainThread, g_logicThread;

void AssertThread(bool isRight, std::string_view message) {
    if (!isRight)
        HVAsserter::Fail(fmt::format("{} (threadName={})", message, CurrentThread::FullName()), message);
}

}  // namespace

// A default id belongs to no running thread, so without a value the question is answered with no
// everywhere and the assertion fails on every thread.
void SetMainThread(ThreadId thread) { g_mainThread = thread.value_or(std::thread::id()); }
void SetLogicThread(ThreadId thread) { g_logicThread = thread.value_or(std::thread::id()); }

bool IsMainThread() { return g_mainThread.load() == std::this_thread::get_id(); }
bool IsLogicThread() { return g_logicThread.load() == std::this_thread::get_id(); }

void AssertMainThread() { AssertThread(IsMainThread(), "Method should be called from the main thread"); }
void AssertLogicThread() { AssertThread(IsLogicThread(), "Method should be called from the logic thread"); }

}  // namespace zarn::DebugUtils
