#pragma once
namespace zarn {

class Container;

/// What lasts as long as the application: the texts, the blocking of input, the collections of sprites, and
/// what makes the data of players' rows.
void InstallGui(Container& project);

/// Gives the active scene its canvas, and binds what every scene with a screen has: layers, the window
/// manager, the blur, the dialog, the waiting window and hints.
void InstallSceneGui(Container& scene);

namespace UIManagementInstaller {

/// The layers and the window manager alone. They need the blur.
void UseUIManagement(Container& container);

}  // namespace UIManagementInstaller

}  // namespace zarn
