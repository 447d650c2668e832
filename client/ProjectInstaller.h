#pragma once
#include "platform/injection/Container.h"

namespace zarn {

/// From now on a main thread that hangs is reported. The program calls it first; tests do not, as a long
/// frame there tells of the machine's load.
void StartWatchDog(Container& services);

/// Binds the services that live as long as the application, and makes its scenes known.
void InstallProject(Container& services);

/// Installs and starts them.
void StartServices(Container& services);

/// Starts the services, and opens the logon scene in the next frame.
void StartGame(Container& services);

/// From now on the client begins with the services below that address ("http://127.0.0.1:4000") and with no
/// others.
void UseServersAt(const std::string& address);

}  // namespace zarn
