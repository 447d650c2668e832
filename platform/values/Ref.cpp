#include "platform/values/Ref.h"

#include <boost/assert.hpp>
#include <vector>

#include "platform/values/Exception.h"

// boost calls this where a reference that is used turns out to be absent.
void boost::assertion_failed(const char*, const char*, const char*, long) {
    throw zarn::NullReferenceException("The reference is absent");
}

void boost::assertion_failed_msg(const char*, const char* message, const char*, const char*, long) {
    throw zarn::InvalidOperationException(message);
}

namespace zarn {

namespace {

/// Objects that end inside more destructors than this wait until the outermost has returned.
constexpr int kDeepestEnding = 64;

thread_local int t_endingDepth = 0;
thread_local std::vector<const RefCounted*>* t_waiting = nullptr;

}  // namespace

void RefCounted::Destroy() const noexcept {
    if (t_endingDepth == kDeepestEnding) return t_waiting->push_back(this);
    if (t_endingDepth++ > 0) {
        delete this;
    } else {
        std::vector<const RefCounted*> waiting;
        t_waiting = &waiting;
        delete this;
        while (!waiting.empty()) {
            const RefCounted* const next = waiting.back();
            waiting.pop_back();
            delete next;
        }
        t_waiting = nullptr;
    }
    --t_endingDepth;
}

void detail::RefuseMisplacedCount(const RefCounted* object) {
    delete object;
    throw InvalidOperationException("A counted class must derive from RefCounted through its first base");
}

}  // namespace zarn
