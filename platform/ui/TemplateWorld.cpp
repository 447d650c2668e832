#include "platform/physics/Collider.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/Lines.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Sprite.h"

// The things of the 3D world that template files can use, and what they can set.

namespace zarn {
namespace {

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
        {"Box", std::make_shared<Mesh>(Mesh::MakeBox(Vector3(1)))}};
    if (const auto name = data.Get<std::string>("Mesh")) {
        if (!kMeshes.Contains(*name)) throw FormatException("A mesh is a 'Quad' or a 'Box'");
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
    data("StartDelay", system.StartDelay);
    data("StartLifetime", system.StartLifetime);
    data("StartSpeed", system.StartSpeed);
    data("StartColor", system.StartColor);
    data("StartSize3D", system.StartSize);
    data("GravityModifier", system.GravityModifier);
    data("Spread", system.Spread);
    data("Rate", system.Emission.Rate);
    data("Radius", system.Shape.Radius);
    data("ShapeScale", system.Shape.Scale);
    data("Velocity", system.VelocityOverLifetime.Velocity);
    data("ColorOverLifetime", system.ColorOverLifetime);
    if (const auto size = data.Get<float>("StartSize")) system.StartSize = Vector3(*size);
    if (const auto count = data.Get<int>("Burst")) system.Emission.Bursts = {{0, *count}};
    if (const auto sizes = data.Get<Vector2>("SizeOverLifetime"))
        system.SizeOverLifetime = AnimationCurve::Linear(0, sizes->x, 1, sizes->y);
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
