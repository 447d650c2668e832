#pragma once

namespace zarn {
class Container;
namespace frame {
struct UIMainContext;
}
}  // namespace zarn

namespace zarn::campaign {

/// The chapters, the server's news of missions that have opened, and the screen with the map.
void UseCampaignMap(Container& scene, const frame::UIMainContext& context);

}  // namespace zarn::campaign
