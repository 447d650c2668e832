#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// Binds the services that live as long as the application, and makes its scenes known.
void InstallProject(Container& services);

/// Installs and starts them.
void StartServices(Container& services);

/// The same, and opens the logon scene in the next frame.
void StartGame(Container& services);

/// From now on the client begins with the services below that address ("http://127.0.0.1:4000") and with no
/// others.
void UseServersAt(const std::string& address);

}  // namespace zarn
