/*
 * Mixes several clips on the parts of an object and writes the result once. Add binds the tracks
 * of a clip to motions, one for each part and property, and gathers weighted values there; Apply
 * turns these into places and makes the motions ready for the next round. A motion remembers the
 * value its part had when it was first bound, which serves as the base for additive clips and for
 * Rest.
 */
#include "platform/animation/Pose.h"

#include "platform/render/Figure.h"

namespace zarn {
namespace {

using Property = AnimationTrack::Property;

Vector4 ToVector(const Quaternion& rotation) { return {rotation.x, rotation.y, rotation.z, rotation.w}; }
// A mixed quaternion is no longer of length 1. Sums that cancel out to 0 can't be normalized and
// become no rotation.
Quaternion ToRotation(const Vector4& value) {
    const Quaternion rotation(value.w, value.x, value.y, value.z);
    return glm::length(rotation) > 0 ? glm::normalize(rotation) : kNoRotation;
}

// All three properties become a Vector4, so that they can be summed by the same code.
Vector4 Read(const LocalPlace& place, Property property) {
    if (property == Property::Position) return Vector4(place.Position, 0);
    if (property == Property::Scale) return Vector4(place.Scale, 0);
    return ToVector(place.Rotation);
}

void Write(LocalPlace& place, Property property, const Vector4& value) {
    if (property == Property::Position) {
        place.Position = Vector3(value);
    } else if (property == Property::Scale) {
        place.Scale = Vector3(value);
    } else {
        place.Rotation = ToRotation(value);
    }
}

Vector4 Evaluate(const AnimationTrack& track, float time) {
    const Vector3 value = track.Evaluate(time);
    if (track.Moves != Property::Rotation) return Vector4(value, 0);
    return ToVector(value == Vector3(0) ? kNoRotation : FromEuler(value));
}

}  // namespace

// Goes down by child names until it meets an object with a Figure, which takes the whole remaining
// path as the name of a joint. A missing child or joint gives a part without an object; an empty
// path gives the root itself.
Pose::Part Pose::Part::Find(SceneObject& root, std::string_view path) {
    const Transform* place = &root.GetTransform();
    while (!path.empty() && place) {
        if (Figure* const figure = place->Object().GetComponent<Figure>()) {
            const int joint = figure->GetBuild().FindJoint(path);
            return joint < 0 ? Part() : Part{&place->Object(), figure, joint};
        }
        const std::string_view name = path.substr(0, path.find('/'));
        // The last name has no slash behind it, so one more than its size would go past the end.
        path.remove_prefix(std::min(name.size() + 1, path.size()));
        place = place->FindChild(name);
    }
    return {.Object = place ? &place->Object() : nullptr};
}

// Without an Owner the Object is dereferenced, so callers check it first.
const LocalPlace& Pose::Part::Place() const {
    return Owner ? Owner->PlaceOf(Joint) : Object->GetTransform().Local();
}

void Pose::Part::SetPlace(const LocalPlace& place) const {
    Owner ? Owner->SetPlace(Joint, place) : Object->GetTransform().SetLocal(place);
}

// Clips that move the same property of the same part share one motion, which is where they blend.
// The rest value is read here, before this pose writes to it. Callers get an index because the
// list may move when it grows; -1 stands for a part that wasn't found.
int Pose::MotionOf(const Part& part, Property property) {
    if (!part.Object) return -1;
    const auto found = std::ranges::find_if(
        m_motions, [&](const Motion& one) { return one.Of == part && one.Property == property; });
    if (found != m_motions.end()) return static_cast<int>(found - m_motions.begin());
    m_motions.push_back({.Of = part, .Property = property, .Rest = Read(part.Place(), property)});
    return static_cast<int>(m_motions.size()) - 1;
}

// Paths are looked up once for each clip and then remembered, including those that lead nowhere. A
// new binding has no motions yet, so it differs in size from the tracks and is filled here too.
const std::vector<int>& Pose::Bind(SceneObject& root, const ClipRef& clip) {
    const auto known = std::ranges::find(m_bindings, clip, &Binding::Clip);
    Binding& binding = known != m_bindings.end() ? *known : m_bindings.emplace_back();
    if (binding.Motions.size() != clip->Tracks.size()) {
        binding = {clip, {}};
        for (const AnimationTrack& track : clip->Tracks)
            binding.Motions.push_back(MotionOf(Part::Find(root, track.Path), track.Moves));
    }
    return binding.Motions;
}

// Nothing moves until Apply. The weights needn't add up to 1.
void Pose::Add(SceneObject& root, const ClipRef& clip, float time, float weight, bool isAdditive) {
    if (clip->Tracks.empty() || weight <= 0) return;
    const std::vector<int>& motions = Bind(root, clip);
    for (std::size_t i = 0; i < motions.size(); ++i) {
        if (motions[i] < 0) continue;
        Motion& motion = m_motions[motions[i]];
        const bool isRotation = motion.Property == Property::Rotation;
        // The first clip after an Apply clears what the last round left behind.
        if (!std::exchange(motion.IsUsed, true)) {
            motion.Sum = Vector4(0);
            motion.Weight = 0;
            motion.IsAddedTo = false;
            motion.Added = isRotation ? ToVector(kNoRotation) : Vector4(0);
        }
        const Vector4 value = Evaluate(clip->Tracks[i], time);
        // Values of 10 at weight 0.25 and 20 at 0.75 sum to 17.5, which Apply divides by the total
        // weight of 1.
        if (!isAdditive) {
            // Opposite quaternions are the same rotation; the sum wants them on one side.
            motion.Sum += value * (isRotation && glm::dot(value, motion.Sum) < 0 ? -weight : weight);
            motion.Weight += weight;
            continue;
        }
        motion.IsAddedTo = true;
        // What counts is the way from the clip's start: from 5 to 7 at weight 0.5 adds 1.
        const Vector4 start = Evaluate(clip->Tracks[i], 0);
        if (isRotation) {
            const Quaternion turn = glm::inverse(ToRotation(start)) * ToRotation(value);
            // The weight takes a share of the turn. Turns are multiplied, so the order in which
            // clips are added matters.
            motion.Added = ToVector(ToRotation(motion.Added) * glm::slerp(kNoRotation, turn, weight));
        } else {
            motion.Added += (value - start) * weight;
        }
    }
}

// Covers each motion bound so far, whether or not a clip still plays it.
void Pose::Rest() const {
    for (const Motion& motion : m_motions) {
        if (!motion.Of.Object) continue;
        // The place holds all three properties. Reading it first keeps the two that this motion
        // doesn't own.
        LocalPlace place = motion.Of.Place();
        Write(place, motion.Property, motion.Rest);
        motion.Of.SetPlace(place);
    }
}

// Motions that got nothing since the last call are skipped, so their parts stay where they were
// last put.
void Pose::Apply() {
    for (Motion& motion : m_motions) {
        if (!std::exchange(motion.IsUsed, false) || !motion.Of.Object) continue;
        // Dividing by the weight shows a clip in full when it is alone, even at weight 0.3. With
        // additive clips alone the rest value is the base: 10 and 0.5 added give 10.5.
        Vector4 value = motion.Weight > 0 ? motion.Sum / motion.Weight : motion.Rest;
        if (motion.IsAddedTo) {
            value = motion.Property == Property::Rotation
                        ? ToVector(ToRotation(value) * ToRotation(motion.Added))
                        : value + motion.Added;
        }
        LocalPlace place = motion.Of.Place();
        Write(place, motion.Property, value);
        motion.Of.SetPlace(place);
    }
}

}  // namespace zarn
