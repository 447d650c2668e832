#include "server/game/Features.h"

#include "server/game/Registry.h"

namespace zarn::server {
namespace {

Registry<FeatureParts>& Known() {
    static Registry<FeatureParts> features;
    return features;
}

}  // namespace

Feature::Feature(FeatureParts parts, std::source_location place) {
    parts.Place = place;
    Known().Add(std::move(parts), place);
}

const std::vector<FeatureParts>& Feature::All() { return Known().All(); }

}  // namespace zarn::server
