#pragma once
#include <chrono>

namespace zarn {

using Seconds = std::chrono::duration<double>;

/// Game time stands still while the time scale is 0; unscaled time goes on with every frame; real time goes
/// on within a frame too.
enum class FrameClock { Game, Unscaled, Real };

}  // namespace zarn
