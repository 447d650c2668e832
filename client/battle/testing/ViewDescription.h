#pragma once
#include <map>
#include <string>

namespace zarn {
class SceneObject;
}

namespace zarn::view {

/// In words, by the paths of the parts. What hangs on a view from other pools is left out.
using ViewDescription = std::map<std::string, std::string>;

/// Which parts are shown, and which of their components are at work.
ViewDescription DescribeParts(const SceneObject& view);
/// Where the joints of the body stand in the world.
ViewDescription DescribePose(const SceneObject& view);

/// The clip that counts most: of those that have faded in, the uppermost. There are several ways to stand
/// about.
std::string PoseOf(const SceneObject& view);

}  // namespace zarn::view
