#pragma once

#include <memory>
#include <vector>

#include "platform/scene/SceneObject.h"

namespace zarn::view {

class AbstractBattlefieldCamera;
class ClientMapInstance;
class WeatherProfile;

/// Turns a share of a profile into the look of the scene.
class BaseWeatherModule {
 public:
    virtual ~BaseWeatherModule() = default;

    /// Each of these comes once a frame. The progress runs from 0 to 1.
    virtual void Transition(const WeatherProfile& from, const WeatherProfile& to, float progress) = 0;
    virtual void Tick(const WeatherProfile& profile) { Transition(profile, profile, 1); }

    virtual void TransitionBegin(const WeatherProfile& /*to*/) {}
    virtual void TransitionEnd() {}
};

/// Those that have something to work on. What they make stands below the node.
std::vector<std::unique_ptr<BaseWeatherModule>> MakeWeatherModules(const ClientMapInstance& map,
                                                                   const AbstractBattlefieldCamera& camera,
                                                                   Transform& node);

}  // namespace zarn::view
