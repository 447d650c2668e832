#pragma once
#include "core/time/TimeUtils.h"

namespace zarn {

/// The clock of services that depend on dates.
class ITimeSource {
 public:
    virtual ~ITimeSource() = default;
    virtual DateTime GetDateTimeNow() const = 0;
};

class ServerTimeSource : public ITimeSource {
 public:
    DateTime GetDateTimeNow() const override { return TimeUtils::ServerDateTimeNow(); }
};

}  // namespace zarn
