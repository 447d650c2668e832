#pragma once

namespace zarn {
class Container;
}

namespace zarn::net {

/// Makes the logon scene known, and binds what it keeps from one logon to the next.
void InstallLogonScene(Container& project);

}  // namespace zarn::net
