#include "client/art/Models.h"

#include "client/art/Sculptor.h"
#include "core/scene/EngineUtils.h"
#include "platform/animation/Animation.h"
#include "platform/device/Files.h"
#include "platform/render/Renderer.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::art {
namespace {

/// Holds the joints, and has the model's scale: whoever owns the object may scale that, and clips the joints.
constexpr const char* kRootName = "Model";

int ParentOf(const ModelDescription& model, const JointDescription& joint) {
    const auto parent = std::ranges::find(model.Joints, joint.ParentPath(), &JointDescription::Path);
    return parent == model.Joints.end() ? -1 : static_cast<int>(parent - model.Joints.begin());
}

/// A smooth curve through evenly spread values. One that loops has the slope of its start at its end.
AnimationCurve CurveThrough(const std::vector<float>& values, const MotionDescription& motion) {
    const int last = static_cast<int>(values.size()) - 1;
    if (last == 0) return AnimationCurve::Constant(values[0]);
    const float step = motion.Length / static_cast<float>(last);
    const float slopeAtEnds =
        motion.Loops ? (values[1] - values[0] + values[last] - values[last - 1]) / (2 * step) : 0;
    AnimationCurve curve;
    for (int i = 0; i <= last; ++i) {
        float slope = slopeAtEnds;
        if (i > 0 && i < last) {
            const float before = values[i] - values[i - 1], after = values[i + 1] - values[i];
            slope = before * after > 0 ? (before + after) / (2 * step) : 0;  // so that it never overshoots
        }
        curve.Keys.push_back({step * static_cast<float>(i), values[i], slope, slope});
    }
    return curve;
}

AnimationTrack TrackFor(const JointDescription& joint, const MotionDescription::Track& track,
                        const MotionDescription& motion) {
    using enum AnimationTrack::Property;
    const Vector3 rest = track.Moves == Position   ? joint.Rest.At
                         : track.Moves == Rotation ? joint.Rest.Turn
                                                   : Vector3(0);
    const auto curve = [&](int axis) {
        std::vector<float> values;
        for (const Vector3& key : track.Keys) values.push_back(rest[axis] + key[axis]);
        return CurveThrough(values, motion);
    };
    return {fmt::format("{}/{}", kRootName, joint.Path), track.Moves, curve(0), curve(1), curve(2)};
}

ClipRef ClipFor(const ModelDescription& model, const std::string& name, const MotionDescription& motion) {
    const auto clip =
        std::make_shared<AnimationClip>(name, motion.Length, motion.Loops ? WrapMode::Loop : WrapMode::Once);
    for (const MotionDescription::Track& track : motion.Tracks) {
        if (const JointDescription* joint = model.FindJoint(track.Joint))
            clip->Tracks.push_back(TrackFor(*joint, track, motion));
    }
    clip->Events = motion.Events;
    return clip;
}

Transform& AddChild(Transform& parent, std::string_view name, const Placing& place) {
    SceneObject& child = SceneObject::Create(std::string(name), &parent);
    child.Layer = parent.Object().Layer;
    Transform& transform = child.GetTransform();
    transform.SetLocalPosition(place.At);
    transform.SetLocalEulerAngles(place.Turn);
    transform.SetLocalScale(Vector3(place.Scale));
    return transform;
}

/// Lets a template file say {"Model": {"Name": "Arrow"}}.
struct Model final : Component {
    TYPE_NAME("Model")
    void DataParts(DataFields& data) {
        if (const auto name = data.Get<std::string>("Name")) Models::Standard().Dress(Object(), *name);
    }
};
const TemplateClass<Model> kModel;

}  // namespace

Models& Models::Standard() {
    static Models models(Descriptions::Read(InstallationFolder() / "content/models"));
    return models;
}

bool Models::Has(std::string_view name) const {
    const auto found = m_descriptions.Models.find(name);
    return found != m_descriptions.Models.end() && !found->second.IsPlan;
}

std::vector<std::string> Models::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, model] : m_descriptions.Models) {
        if (!model.IsPlan) names.push_back(name);
    }
    std::ranges::stable_sort(names, {},
                             [this](const std::string& name) { return m_descriptions.Models.at(name).File; });
    return names;
}

const std::shared_ptr<Material>& Models::MaterialOf(const std::string& shader) {
    std::shared_ptr<Material>& material = m_materials[shader];
    if (!material) material = std::make_shared<Material>(shader, shader);
    return material;
}

const Models::Built& Models::Build(std::string_view name, std::string_view biome) {
    const std::string key = fmt::format("{} {}", name, biome);
    if (const auto known = m_built.find(key); known != m_built.end()) return known->second;
    const ModelDescription& model = Lookup(m_descriptions.Models, name, "model");
    Built built;
    DataFields::Within(fmt::format("{}: {}", model.File, name), [&] {
        BuildMeshes(model, biome, built);
        for (const auto& [clip, motion] : model.Clips) {
            built.Clips.push_back(ClipFor(model, clip, Lookup(m_descriptions.Motions, motion, "motion")));
        }
    });
    return m_built[key] = std::move(built);
}

std::shared_ptr<Mesh> Models::Shared(const std::shared_ptr<Mesh>& mesh) {
    const auto looks = [](const Mesh& one) {
        return std::tie(one.Vertices, one.Triangles, one.Colors, one.SideShares, one.GlowShares);
    };
    const auto same =
        std::ranges::find_if(m_meshes, [&](const auto& known) { return looks(*known) == looks(*mesh); });
    return same != m_meshes.end() ? *same : m_meshes.emplace_back(mesh);
}

void Models::BuildMeshes(const ModelDescription& model, std::string_view biome, Built& built) {
    ByName<std::string> colors = model.Colors;
    for (const auto& replaced : m_descriptions.ColorsIn(biome)) colors.insert(replaced);
    built.Meshes.resize(model.Joints.size());
    std::vector<Matrix> places;
    for (int index = 0; const JointDescription& joint : model.Joints) {
        const int parent = ParentOf(model, joint);
        places.push_back((parent < 0 ? Placing{.Scale = model.Scale}.ToMatrix() : places[parent]) *
                         joint.Rest.ToMatrix());
        const bool joinsParent = joint.IsFixed && parent >= 0;
        std::shared_ptr<Mesh>& mesh = built.Meshes[joinsParent ? parent : index];
        ++index;
        if (joint.Shapes.empty()) continue;
        if (!mesh) mesh = std::make_shared<Mesh>();
        Sculptor sculptor(m_descriptions, *mesh, colors);
        for (const std::string& line : joint.Shapes)
            sculptor.Add(line, joinsParent ? joint.Rest.ToMatrix() : Matrix(1));
    }

    std::vector<Vector3> points;
    for (std::size_t index = 0; index < places.size(); ++index) {
        if (!built.Meshes[index]) continue;
        built.Meshes[index]->RecalculateBounds();
        built.Meshes[index] = Shared(built.Meshes[index]);
        for (const Vector3& vertex : built.Meshes[index]->Vertices)
            points.emplace_back(places[index] * Vector4(vertex, 1));
    }
    built.Box = Bounds::Around(points);
}

void Models::Dress(SceneObject& object, std::string_view name, std::string_view biome) {
    const Built& built = Build(name, biome);
    const ModelDescription& model = Lookup(m_descriptions.Models, name, "model");
    Transform& root = AddChild(object.GetTransform(), kRootName, {.Scale = model.Scale});
    std::vector<Transform*> joints(model.Joints.size());
    for (std::size_t index = 0; index < joints.size(); ++index) {
        const JointDescription& joint = model.Joints[index];
        const int parent = ParentOf(model, joint);
        if (joint.IsFixed && parent >= 0) continue;
        joints[index] = &AddChild(parent < 0 ? root : *joints[parent], joint.Name(), joint.Rest);
        if (!built.Meshes[index]) continue;
        joints[index]->Object().AddComponent<MeshFilter>().Mesh = built.Meshes[index];
        joints[index]->Object().AddComponent<MeshRenderer>().SharedMaterials = {MaterialOf(model.Shader)};
    }

    if (built.Clips.empty()) return;
    Animation& animation = object.AddComponent<Animation>();
    for (const ClipRef& clip : built.Clips) animation.AddClip(clip);
    if (const AnimationState* idle = animation.Find("Idle")) animation.DefaultClip = idle->Clip;
}

Transform* FindJoint(const SceneObject& object, std::string_view name) {
    Transform* const root = object.GetTransform().FindChild(kRootName);
    return root ? EngineUtils::FindTransform(*root, name) : nullptr;
}

void SetSideColor(const SceneObject& object, const Color& color) {
    for (Renderer* renderer : object.GetComponentsInChildren<Renderer>(Inactive::Include)) {
        renderer->PropertyBlock.SetColor("_SideColor", color);
    }
}

}  // namespace zarn::art
