#pragma once

namespace zarn {
class Container;
}

namespace zarn::campaign {

/// The chapters, and the server's news of missions that have opened.
void UseCampaignMap(Container& scene);

}  // namespace zarn::campaign
