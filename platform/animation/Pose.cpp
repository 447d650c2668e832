#include "platform/animation/Pose.h"

namespace zarn {
namespace {

using Property = AnimationTrack::Property;

Vector4 ToVector(const Quaternion& rotation) { return {rotation.x, rotation.y, rotation.z, rotation.w}; }
Quaternion ToRotation(const Vector4& value) {
    const Quaternion rotation(value.w, value.x, value.y, value.z);
    return glm::length(rotation) > 0 ? glm::normalize(rotation) : kNoRotation;
}

Vector4 Read(const Transform& place, Property property) {
    if (property == Property::Position) return Vector4(place.LocalPosition(), 0);
    if (property == Property::Scale) return Vector4(place.LocalScale(), 0);
    return ToVector(place.LocalRotation());
}

void Write(Transform& place, Property property, const Vector4& value) {
    if (property == Property::Position) return place.SetLocalPosition(Vector3(value));
    if (property == Property::Scale) return place.SetLocalScale(Vector3(value));
    place.SetLocalRotation(ToRotation(value));
}

Vector4 Evaluate(const AnimationTrack& track, float time) {
    const Vector3 value = track.Evaluate(time);
    if (track.Moves != Property::Rotation) return Vector4(value, 0);
    return ToVector(value == Vector3(0) ? kNoRotation : FromEuler(value));
}

SceneObject* Find(SceneObject& root, std::string_view path) {
    const Transform* place = &root.GetTransform();
    while (!path.empty() && place) {
        const std::string_view name = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(name.size() + 1, path.size()));
        place = place->FindChild(name);
    }
    return place ? &place->Object() : nullptr;
}

}  // namespace

int Pose::JointOf(SceneObject* object, Property property) {
    if (!object) return -1;
    const auto found = std::ranges::find_if(
        m_joints, [&](const Joint& joint) { return joint.Object == object && joint.Property == property; });
    if (found != m_joints.end()) return static_cast<int>(found - m_joints.begin());
    m_joints.push_back(
        {.Object = object, .Property = property, .Rest = Read(object->GetTransform(), property)});
    return static_cast<int>(m_joints.size()) - 1;
}

const std::vector<int>& Pose::Bind(SceneObject& root, const ClipRef& clip) {
    const auto known = std::ranges::find(m_bindings, clip, &Binding::Clip);
    Binding& binding = known != m_bindings.end() ? *known : m_bindings.emplace_back();
    if (binding.Joints.size() != clip->Tracks.size()) {
        binding = {clip, {}};
        for (const AnimationTrack& track : clip->Tracks) {
            binding.Joints.push_back(JointOf(Find(root, track.Path), track.Moves));
        }
    }
    return binding.Joints;
}

void Pose::Add(SceneObject& root, const ClipRef& clip, float time, float weight, bool isAdditive) {
    if (clip->Tracks.empty() || weight <= 0) return;
    const std::vector<int>& joints = Bind(root, clip);
    for (std::size_t i = 0; i < joints.size(); ++i) {
        if (joints[i] < 0) continue;
        Joint& joint = m_joints[joints[i]];
        const bool isRotation = joint.Property == Property::Rotation;
        if (!std::exchange(joint.IsMoved, true)) {
            joint.Sum = Vector4(0);
            joint.Weight = 0;
            joint.Added = isRotation ? ToVector(kNoRotation) : Vector4(0);
        }
        const Vector4 value = Evaluate(clip->Tracks[i], time);
        if (!isAdditive) {
            // Opposite quaternions are the same rotation; the sum wants them on one side.
            joint.Sum += value * (isRotation && glm::dot(value, joint.Sum) < 0 ? -weight : weight);
            joint.Weight += weight;
            continue;
        }
        const Vector4 start = Evaluate(clip->Tracks[i], 0);
        if (isRotation) {
            const Quaternion turn = glm::inverse(ToRotation(start)) * ToRotation(value);
            joint.Added = ToVector(ToRotation(joint.Added) * glm::slerp(kNoRotation, turn, weight));
        } else {
            joint.Added += (value - start) * weight;
        }
    }
}

void Pose::Apply() {
    for (Joint& joint : m_joints) {
        if (!std::exchange(joint.IsMoved, false) || !joint.Object) continue;
        const Vector4 base = joint.Weight > 0 ? joint.Sum / joint.Weight : joint.Rest;
        const bool isRotation = joint.Property == Property::Rotation;
        Write(joint.Object->GetTransform(), joint.Property,
              isRotation ? ToVector(ToRotation(base) * ToRotation(joint.Added)) : base + joint.Added);
    }
}

}  // namespace zarn
