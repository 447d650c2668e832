#include "server/game/Features.h"

namespace zarn::server {
namespace {

/// It is filled while the program's static objects are made.
std::vector<FeatureParts>& Known() {
    static std::vector<FeatureParts> features;
    return features;
}

}  // namespace

Feature::Feature(FeatureParts parts) { Known().push_back(std::move(parts)); }

const std::vector<FeatureParts>& Feature::All() { return Known(); }

}  // namespace zarn::server
