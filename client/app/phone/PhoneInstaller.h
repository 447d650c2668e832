#pragma once

namespace zarn {

class Container;

/// Binds the client's side of the phone's services.
void InstallPhone(Container& project);

}  // namespace zarn
