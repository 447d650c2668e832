#include "client/meta/leagues/track/VprUtils.h"

#include <algorithm>

namespace zarn::leagues::VprUtils {

Neighbours GetSelfAndSiblingVprAmount(std::span<const int> steps, int index) {
    const int previous = index > 0 ? steps[index - 1] : 0, current = steps[index];
    const bool isLast = index + 1 == std::ssize(steps);
    return {previous, current, isLast ? current + (current - previous) / 2 : steps[index + 1]};
}

float CalculateVprSliderFill(const Neighbours& step, float points) {
    const auto current = static_cast<float>(step.Current);
    const bool isBelow = points < current;
    const float low = isBelow ? static_cast<float>(step.Previous) : current;
    const float high = isBelow ? current : static_cast<float>(step.Next);
    const float share = low == high ? 0 : std::clamp((points - low) / (high - low), 0.f, 1.f);
    return std::clamp(share + (isBelow ? -0.5f : 0.5f), 0.f, 1.f);
}

int GetLastOpenedVprStepIndex(std::span<const int> steps, int points) {
    const auto next = std::ranges::find_if(steps, [points](int threshold) { return threshold > points; });
    if (next == steps.end()) return static_cast<int>(steps.size()) - 1;
    return std::max(0, static_cast<int>(next - steps.begin()) - 2);
}

}  // namespace zarn::leagues::VprUtils
