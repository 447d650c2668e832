#pragma once
#include <string>
#include <string_view>

#include "core/analytics/ClientEvents.h"

/// Events as the event service gets them.
namespace zarn::EventSerializer {

std::string Serialize(const EventData& event);
/// Throws ErrorSerializerIgnoreException for what is no event.
EventData Deserialize(std::string_view bytes);

}  // namespace zarn::EventSerializer
