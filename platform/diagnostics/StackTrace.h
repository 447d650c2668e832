#pragma once
#include <cstddef>
#include <span>
#include <string>
#include <vector>

namespace zarn {

/// The calls that led to a place, innermost first. Taking one costs a few microseconds; names are looked up
/// when they are asked for.
class StackTrace {
 public:
    /// No calls.
    StackTrace() = default;
    static StackTrace Here();
    /// What another thread of this process is doing. It is interrupted for a moment; no calls when it does
    /// not answer. `thread` is the system's number of it.
    static StackTrace OfThread(int thread);

    bool IsEmpty() const { return m_addresses.empty(); }
    /// "zarn::Shop::Buy(int)" for each call, or "zarn+0x1f20" where the function has no name in the program.
    std::vector<std::string> Calls() const;

    /// Fills in the addresses of the calls and says how many there are. Allocates nothing.
    static std::size_t Capture(std::span<const void*> addresses);

 private:
    std::vector<const void*> m_addresses;
};

}  // namespace zarn
