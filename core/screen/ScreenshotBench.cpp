#include <benchmark/benchmark.h>

#include "core/screen/ScreenshotUtils.h"

namespace zarn {
namespace {

/// The background of a window on a screen of 2400 x 1080 pixels.
void Blur(benchmark::State& state) {
    Picture picture(600, 270, 0xff808080);
    for (auto _ : state) ScreenshotUtils::BlurScreenshotNonAlloc(picture, {.Grayscale = 0.5f});
}
BENCHMARK(Blur)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn
