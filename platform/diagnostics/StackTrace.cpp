#include "platform/diagnostics/StackTrace.h"

#include <dlfcn.h>
#include <fmt/format.h>
#include <unwind.h>

#include <array>
#include <mutex>
#include <string_view>
#include <unordered_map>

#include "platform/diagnostics/Demangled.h"

namespace zarn {
namespace {

struct Walk {
    std::span<const void*> Addresses;
    std::size_t Count = 0;
};

_Unwind_Reason_Code Visit(_Unwind_Context* context, void* argument) {
    Walk& walk = *static_cast<Walk*>(argument);
    const auto address = _Unwind_GetIP(context);
    if (address == 0 || walk.Count == walk.Addresses.size()) return _URC_END_OF_STACK;
    // A return address may already belong to the next function; the call stands before it.
    walk.Addresses[walk.Count++] = reinterpret_cast<const void*>(address - 1);
    return _URC_NO_REASON;
}

std::string FindName(const void* address) {
    Dl_info info{};
    if (!dladdr(address, &info) || !info.dli_fname) return fmt::format("{}", address);
    if (!info.dli_sname) {
        // What tools need to find the name and the line later.
        const std::string_view file = info.dli_fname;
        return fmt::format("{}+0x{:x}", file.substr(file.rfind('/') + 1),
                           static_cast<const char*>(address) - static_cast<const char*>(info.dli_fbase));
    }
    return Demangled(info.dli_sname);
}

/// The look-up is slow in a large program, and the same calls come again and again.
std::string NameOf(const void* address) {
    static std::mutex lock;
    static auto& names = *new std::unordered_map<const void*, std::string>;
    const std::lock_guard guard(lock);
    const auto [name, isNew] = names.try_emplace(address);
    if (isNew) name->second = FindName(address);
    return name->second;
}

}  // namespace

std::size_t StackTrace::Capture(std::span<const void*> addresses) {
    Walk walk{addresses};
    _Unwind_Backtrace(&Visit, &walk);
    return walk.Count;
}

StackTrace StackTrace::Here() {
    std::array<const void*, 48> addresses;
    const std::size_t count = Capture(addresses);
    StackTrace trace;
    trace.m_addresses.assign(addresses.begin(), addresses.begin() + count);
    return trace;
}

std::vector<std::string> StackTrace::Calls() const {
    std::vector<std::string> calls;
    for (const void* address : m_addresses) calls.push_back(NameOf(address));
    return calls;
}

}  // namespace zarn
