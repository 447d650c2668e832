#pragma once

namespace zarn {

/// Makes the main scene known.
void InstallMainScene();

}  // namespace zarn
