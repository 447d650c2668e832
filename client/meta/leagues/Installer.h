#pragma once

namespace zarn {
class Container;
}

namespace zarn::frame {
struct UIMainContext;
}

namespace zarn::leagues {

/// The servers say whether players climb through divisions or on a track of steps.
void UseLeagues(Container& scene, const frame::UIMainContext& context);

// Its parts

void UseDivisions(Container& scene, const frame::UIMainContext& context);
void UseRatingTrack(Container& scene, const frame::UIMainContext& context);
void UseLeaguesSection(Container& scene, const frame::UIMainContext& context);
void UseMainScreenButton(Container& scene);

}  // namespace zarn::leagues
