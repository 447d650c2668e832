#include "platform/values/Ref.h"

#include <boost/assert.hpp>

#include "platform/values/Exception.h"

// boost calls this where a reference that is used turns out to be absent.
void boost::assertion_failed(const char*, const char*, const char*, long) {
    throw zarn::NullReferenceException("The reference is absent");
}
