#pragma once
#include <span>

// How points map onto the track. Each step has a piece of it, as long as any other, with its own threshold in
// the middle; the pieces meet half way between two thresholds. Steps are given by their thresholds.
namespace zarn::leagues::VprUtils {

struct Neighbours {
    int Previous = 0, Current = 0, Next = 0;
};

/// Behind the last step the track goes on for half as far as before it.
Neighbours GetSelfAndSiblingVprAmount(std::span<const int> steps, int index);
/// How much of a step's piece so many points fill, from 0 to 1.
float CalculateVprSliderFill(const Neighbours& step, float points);
/// The step left of the one that the player has reached last, which then stands in the middle.
int GetLastOpenedVprStepIndex(std::span<const int> steps, int points);

}  // namespace zarn::leagues::VprUtils
