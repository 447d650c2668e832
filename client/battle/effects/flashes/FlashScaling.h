#pragma once

#include <optional>
#include <vector>

#include "platform/scene/SceneObject.h"
#include "platform/values/Enum.h"

namespace zarn {
class DataFields;
class ParticleSystem;
}  // namespace zarn

namespace zarn::view {

/// How large that is which an effect shows. Lengths are logic units, the angle is degrees.
struct ScalingArguments {
    float Distance = 0, Angle = 0, Radius = 0, AbsoluteModifier = 0, SelectionScaleModifier = 0;
};

ENUM(ScalingPropertyType, Velocity, Size, SizeX, SizeY, SizeZ, ShapeSize, PositionZ, ShapeScaleZ)
ENUM(ScalingSourceType, Distance = 1, Angle, PixelRadius, CellRadius, AbsoluteModifier, SelectionScale,
     DistanceWoMultiplier)

/// One value of a particle system or an object that is multiplied for a use of its effect, and then put back.
class ScalingProperty {
 public:
    ScalingPropertyType Type{};
    ScalingSourceType Source = ScalingSourceType::Distance;
    void DataParts(DataFields& data);

    void Scale(ParticleSystem& system, float modifier);
    void Scale(SceneObject& object, float modifier);
    void Restore(ParticleSystem& system);
    void Restore(SceneObject& object);

 private:
    std::optional<Vector3> m_defaultValue;  // while it is scaled
};

template <class Part>
struct Scalable {
    Live<Part> Of;
    std::vector<ScalingProperty> Properties;

    void DataParts(DataFields& data);
    void Redirect(const CopyMap& copies);
};
using ScalableParticleSystem = Scalable<ParticleSystem>;
using ScalableObjects = Scalable<SceneObject>;

/// What a template says of how its effect follows the arguments.
struct FlashScaling {
    float DistanceEffectMultiplier = 1, AngleEffectMultiplier = 90, RadiusEffectMultiplier = 1;
    std::vector<ScalableParticleSystem> ScalingParticles;
    std::vector<ScalableObjects> ScalingObjects;

    void DataParts(DataFields& data);
    void Redirect(const CopyMap& copies);

    float Modifier(ScalingSourceType source, const ScalingArguments& arguments) const;
    void Apply(const ScalingArguments& arguments);
    void Restore();
};

}  // namespace zarn::view
