#include "platform/animation/Animation.h"
#include "platform/animation/Animator.h"
#include "platform/physics/Collider.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/Lines.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Sprite.h"

// The things of the 3D world that template files can use, and what they can set.

namespace zarn {
namespace {

/// Straight lines between values that are spread evenly over that time.
AnimationCurve EvenlyThrough(const std::vector<float>& values, float length) {
    const float step = length / std::max<float>(std::ssize(values) - 1, 1);
    AnimationCurve curve;
    for (const float value : values) {
        const float slope = curve.Keys.empty() ? 0 : (value - curve.Keys.back().Value) / step;
        if (!curve.Keys.empty()) curve.Keys.back().OutSlope = slope;
        curve.Keys.push_back({step * curve.Keys.size(), value, slope});
    }
    return curve;
}

/// {"Length": 0.3, "Of": "Ring", "Scale": [[0, 1, 0], [1, 1, 1]]} moves one part, or the object itself.
/// "Events": {"DestroySelf": 0.3} calls functions of the object's components at those times.
struct ClipData {
    AnimationClip Clip;

    void DataParts(DataFields& data) {
        using enum AnimationTrack::Property;
        data("Length", Clip.Length);
        if (data.Get<bool>("Loops").value_or(false)) Clip.Wrap = WrapMode::Loop;
        Map<std::string, float> events;
        data("Events", events);
        for (const auto& [function, time] : events)
            Clip.Events.push_back({.Time = time, .Function = function});
        const std::string path = data.Get<std::string>("Of").value_or("");
        for (const auto& [name, moves] :
             {std::pair("Position", Position), {"Rotation", Rotation}, {"Scale", Scale}}) {
            const auto keys = data.Get<std::vector<Vector3>>(name);
            if (!keys) continue;
            const auto along = [&](int axis) {
                std::vector<float> values;
                for (const Vector3& key : *keys) values.push_back(key[axis]);
                return EvenlyThrough(values, Clip.Length);
            };
            Clip.Tracks.push_back({path, moves, along(0), along(1), along(2)});
        }
    }
};

std::vector<ClipRef> ReadClips(DataFields& data, std::string_view key) {
    Map<std::string, ClipData> described;
    data(key, described);
    std::vector<ClipRef> clips;
    for (const auto& [name, clipData] : described) {
        const auto clip = std::make_shared<AnimationClip>(clipData.Clip);
        clip->Name = name;
        clips.push_back(clip);
    }
    return clips;
}

struct TransitionData : AnimatorController::Transition {
    void DataParts(DataFields& data) {
        data("From", From);
        data("To", To);
        data("On", Parameter);
        data("Value", Value);
    }
};

/// The first clip is the default.
const TemplateClass<Animation> kAnimation([](Animation& animation, DataFields& data) {
    data("PlaysAutomatically", animation.PlaysAutomatically);
    for (const ClipRef& clip : ReadClips(data, "Clips")) {
        animation.AddClip(clip);
        if (!animation.DefaultClip) animation.DefaultClip = clip;
    }
});

const TemplateClass<Animator> kAnimator([](Animator& animator, DataFields& data) {
    const auto controller = std::make_shared<AnimatorController>();
    for (const ClipRef& clip : ReadClips(data, "States")) controller->States.push_back({clip->Name, clip});
    std::vector<TransitionData> transitions;
    data("Transitions", transitions);
    controller->Transitions.assign(transitions.begin(), transitions.end());
    if (!controller->States.empty()) animator.Controller = controller;
});

void ReadRenderer(Renderer& renderer, DataFields& data) {
    data("CastsShadows", renderer.CastsShadows);
    data("SortingOrder", renderer.SortingOrder);
    const auto material = [&renderer]() -> Material& {
        if (renderer.SharedMaterials.empty())
            renderer.SharedMaterials = {std::make_shared<Material>("Unlit")};
        return *renderer.SharedMaterials.front();
    };
    if (const auto shader = data.Get<std::string>("Shader")) material().Shader = *shader;
    if (const auto color = data.Get<Color>("Color")) material().SetColor("_Color", *color);
    if (const auto queue = data.Get<int>("RenderQueue")) material().RenderQueue = *queue;
    if (const auto sprite = data.Get<std::shared_ptr<const Sprite>>("Texture")) {
        material().SetTexture("_MainTex", Texture(*sprite, &(*sprite)->Pixels()));
    }
}

const TemplateClass<Transform> kTransform(
    [](Transform& place, DataFields& data) {
        if (const auto position = data.Get<Vector3>("Position")) place.SetLocalPosition(*position);
        if (const auto angles = data.Get<Vector3>("Rotation")) place.SetLocalEulerAngles(*angles);
        if (const auto scale = data.Get<Vector3>("Scale")) place.SetLocalScale(*scale);
    },
    "Transform");

const TemplateClass<MeshRenderer> kMeshRenderer([](MeshRenderer& renderer, DataFields& data) {
    static const Map<Text, std::shared_ptr<Mesh>> kMeshes = {
        {"Quad", std::make_shared<Mesh>(Mesh::MakeGroundQuad())},
        {"Ring", std::make_shared<Mesh>(Mesh::MakeGroundRing())},
        {"Box", std::make_shared<Mesh>(Mesh::MakeBox(Vector3(1)))}};
    if (const auto name = data.Get<std::string>("Mesh")) {
        if (!kMeshes.Contains(*name)) throw FormatException("A mesh is a 'Quad', a 'Ring' or a 'Box'");
        MeshFilter* const filter = renderer.Object().GetComponent<MeshFilter>();
        (filter ? *filter : renderer.Object().AddComponent<MeshFilter>()).Mesh = kMeshes[*name];
    }
    ReadRenderer(renderer, data);
});

const TemplateClass<LineRenderer> kLineRenderer([](LineRenderer& line, DataFields& data) {
    data("Points", line.Points);
    data("UsesWorldSpace", line.UsesWorldSpace);
    data("StartWidth", line.StartWidth);
    data("EndWidth", line.EndWidth);
    data("StartColor", line.StartColor);
    data("EndColor", line.EndColor);
    ReadRenderer(line, data);
});

const TemplateClass<TrailRenderer> kTrailRenderer([](TrailRenderer& trail, DataFields& data) {
    data("Time", trail.Time);
    data("StartWidth", trail.StartWidth);
    data("EndWidth", trail.EndWidth);
    data("Colors", trail.Colors);
    ReadRenderer(trail, data);
});

const TemplateClass<ParticleSystem> kParticleSystem([](ParticleSystem& system, DataFields& data) {
    data("Duration", system.Duration);
    data("Loops", system.Loops);
    data("PlaysOnCreation", system.PlaysOnCreation);
    data("SimulatesInWorld", system.SimulatesInWorld);
    data("ScalesWithObject", system.ScalesWithObject);
    data("LiesFlat", system.LiesFlat);
    data("CameraOffset", system.CameraOffset);
    data("Variety", system.Variety);
    data("Drag", system.Drag);
    if (const auto isTurned = data.Get<bool>("TurnsByChance"))
        system.StartRotation = *isTurned ? std::nullopt : std::optional(0.0f);
    data("StartDelay", system.StartDelay);
    data("StartLifetime", system.StartLifetime);
    data("StartSpeed", system.StartSpeed);
    data("StartColor", system.StartColor);
    data("StartSize3D", system.StartSize);
    data("GravityModifier", system.GravityModifier);
    data("Spread", system.Spread);
    data("Rate", system.Emission.Rate);
    data("Radius", system.Shape.Radius);
    data("ShapePosition", system.Shape.Position);
    data("ShapeScale", system.Shape.Scale);
    data("Velocity", system.VelocityOverLifetime.Velocity);
    data("ColorOverLifetime", system.ColorOverLifetime);
    if (const auto size = data.Get<float>("StartSize")) system.StartSize = Vector3(*size);
    if (const auto count = data.Get<int>("Burst")) system.Emission.Bursts = {{0, *count}};
    if (const auto sizes = data.Get<std::vector<float>>("SizeOverLifetime"))
        system.SizeOverLifetime = EvenlyThrough(*sizes, 1);
    auto* const renderer = system.Object().GetComponent<ParticleSystemRenderer>();
    ReadRenderer(renderer ? *renderer : system.Object().AddComponent<ParticleSystemRenderer>(), data);
});

const TemplateClass<Camera> kCamera([](Camera& camera, DataFields& data) {
    data("FieldOfView", camera.FieldOfView);
    data("NearDistance", camera.NearDistance);
    data("FarDistance", camera.FarDistance);
    data("CullingMask", camera.CullingMask);
    data("Depth", camera.Depth);
    data("Background", camera.Background);
    data("ClearsBackground", camera.ClearsBackground);
});

const TemplateClass<Light> kLight([](Light& light, DataFields& data) {
    data("Color", light.Color);
    data("Intensity", light.Intensity);
    data("CastsShadows", light.CastsShadows);
    data("ShadowStrength", light.ShadowStrength);
});

const TemplateClass<BoxCollider> kBoxCollider([](BoxCollider& box, DataFields& data) {
    data("Center", box.Center);
    data("Size", box.Size);
});

const TemplateClass<SphereCollider> kSphereCollider([](SphereCollider& sphere, DataFields& data) {
    data("Center", sphere.Center);
    data("Radius", sphere.Radius);
});

}  // namespace
}  // namespace zarn
