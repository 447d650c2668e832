#pragma once

namespace zarn {
class Container;
}

namespace zarn::leagues {

void UseLeagues(Container& scene);

}  // namespace zarn::leagues
