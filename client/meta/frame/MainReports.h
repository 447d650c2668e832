#pragma once

namespace zarn {
class Container;
}

namespace zarn::frame {

/// Tells the analytics which screens are opened, and every error report where the player was.
void UseMainReports(Container& scene);

}  // namespace zarn::frame
