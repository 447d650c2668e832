/*
 * Keeps a name for each thread in thread-local storage, so no lock is needed, and passes it on to
 * the system.
 */
#include "platform/threads/CurrentThread.h"

#include <fmt/format.h>
#include <pthread.h>
#include <unistd.h>

namespace zarn::CurrentThread {
namespace {

std::string& StoredName() {
    thread_local std::string name = "NotSpecified";
    return name;
}

}  // namespace

void SetName(const std::string& name) {
    StoredName() = name;
    constexpr std::size_t kSystemLimit = 15;
    // Linux refuses names of more than 15 characters, so only the system's copy is cut.
    pthread_setname_np(pthread_self(), name.substr(0, kSystemLimit).c_str());
}

const std::string& Name() { return StoredName(); }

std::string FullName() { return fmt::format("{}@{:X}", Name(), gettid()); }

}  // namespace zarn::CurrentThread
