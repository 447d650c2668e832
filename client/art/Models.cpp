#include "client/art/Models.h"

#include "client/art/Sculptor.h"
#include "platform/animation/Animation.h"
#include "platform/device/Files.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::art {
namespace {

/// Has the figure, and the model's scale: whoever owns the object may scale that, and clips the joints.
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

/// Puts a part of a figure to where a clip has it at that time.
void MovePart(LocalPlace& part, const AnimationTrack& track, float time) {
    using enum AnimationTrack::Property;
    const Vector3 value = track.Evaluate(time);
    if (track.Moves == Position) part.Position = value;
    if (track.Moves == Rotation) part.Rotation = FromEuler(value);
    if (track.Moves == Scale) part.Scale = value;
}

/// Around all that the clips do with a figure.
Bounds ReachOf(const Figure::Build& figure, const std::vector<ClipRef>& clips) {
    constexpr int kSteps = 8;
    constexpr float kRoomForBlends = 1.1f;
    const std::size_t pathOfRoot = std::strlen(kRootName) + 1;
    Bounds reach = figure.Box();
    for (const ClipRef& clip : clips) {
        Figure::Build posed = figure;
        for (int step = 0; step <= kSteps; ++step) {
            for (const AnimationTrack& track : clip->Tracks) {
                const int joint = figure.FindJoint(std::string_view(track.Path).substr(pathOfRoot));
                if (joint >= 0) MovePart(posed.Joints[joint].Rest, track, clip->Length * step / kSteps);
            }
            reach.Encapsulate(posed.Box());
        }
    }
    reach.Extents *= kRoomForBlends;
    return reach;
}

/// Lets a template file say {"Model": {"Name": "Arrow"}}.
struct Model final : Component {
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
        Figure::Build figure = BuildFigure(model, biome);
        built.Box = figure.Box().Transformed(LocalPlace{.Scale = Vector3(model.Scale)}.ToMatrix());
        for (const auto& [clip, motion] : model.Clips) {
            built.Clips.push_back(ClipFor(model, clip, Lookup(m_descriptions.Motions, motion, "motion")));
        }
        figure.Reach = ReachOf(figure, built.Clips);
        built.Shape = std::make_shared<Figure::Build>(std::move(figure));
    });
    return m_built[key] = std::move(built);
}

Figure::Build Models::BuildFigure(const ModelDescription& model, std::string_view biome) {
    ByName<std::string> colors = model.Colors;
    for (const auto& replaced : m_descriptions.ColorsIn(biome)) colors.insert(replaced);
    Figure::Build build{.Shape = std::make_shared<Mesh>()};
    Sculptor sculptor(m_descriptions, *build.Shape, colors);
    std::vector<int> indexes;  // the joint that has the shapes of a described one
    for (const JointDescription& joint : model.Joints) {
        const int above = ParentOf(model, joint), parent = above < 0 ? -1 : indexes[above];
        const bool joinsParent = joint.IsFixed && parent >= 0;
        indexes.push_back(joinsParent ? parent : static_cast<int>(build.Joints.size()));
        if (!joinsParent) build.Joints.push_back({std::string(joint.Name()), parent, joint.Rest.ToPlace()});
        if (build.Joints.size() > Figure::kMostJoints) throw FormatException("It has too many joints");
        for (const std::string& line : joint.Shapes)
            sculptor.Add(line, joinsParent ? joint.Rest.ToMatrix() : Matrix(1));
        build.Shape->Joints.resize(build.Shape->Vertices.size(), static_cast<std::uint8_t>(indexes.back()));
    }
    build.Shape->RecalculateBounds();
    return build;
}

void Models::Dress(SceneObject& object, std::string_view name, std::string_view biome) {
    const Built& built = Build(name, biome);
    const ModelDescription& model = Lookup(m_descriptions.Models, name, "model");
    SceneObject& root = SceneObject::Create(kRootName, &object.GetTransform());
    root.Layer = object.Layer;
    root.GetTransform().SetLocalScale(Vector3(model.Scale));
    Figure& figure = root.AddComponent<Figure>();
    figure.SetBuild(built.Shape);
    figure.SharedMaterials = {MaterialOf(model.Shader)};

    if (built.Clips.empty()) return;
    Animation& animation = object.AddComponent<Animation>();
    for (const ClipRef& clip : built.Clips) animation.AddClip(clip);
    if (const AnimationState* idle = animation.Find("Idle")) animation.DefaultClip = idle->Clip;
}

Transform* FindJoint(const SceneObject& object, std::string_view name) {
    const Transform* const root = object.GetTransform().FindChild(kRootName);
    const SceneObject* const joint = root ? FindNamed(*root, name) : nullptr;
    return joint ? &joint->GetTransform() : nullptr;
}

Color FactionColorOf(std::string_view model) {
    const Descriptions& described = Models::Standard().Described();
    const bool isDark = Lookup(described.Models, model, "model").File.starts_with("Dark");
    return Lookup(described.Palette, isDark ? "darkFaction" : "lightFaction", "colour");
}

void SetSideColor(const SceneObject& object, const Color& color) {
    for (Renderer* renderer : object.GetComponentsInChildren<Renderer>(Inactive::Include)) {
        renderer->PropertyBlock.SetColor("_SideColor", color);
    }
}

}  // namespace zarn::art
