/*
 * Draws models into pictures apart from the running scene. Both render functions build a
 * short-lived studio of lamp, models and camera on a layer of its own, render it once and let its
 * destructor clear up. The studio swaps out the global atmosphere and shader values meanwhile, so
 * even an exception halfway, say from a bad scene line, gives them back. For a portrait the model
 * must be dressed and posed before the camera is placed, because the frame is measured from its
 * vertices.
 */
#include "client/art/Portraits.h"

#include "client/art/Models.h"
#include "client/art/Words.h"
#include "platform/animation/Animation.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/Graphics.h"

namespace zarn::art {
namespace {

/// No other camera looks at it, and nothing else stands on it.
constexpr int kStudioLayer = 30;
constexpr Vector3 kViewAngles{22, -44, 0};
constexpr Vector3 kLampAngles{40, -80, 0};
// Used twice: it widens the frame of a portrait, and it lowers the line below which vertices no
// longer count.
constexpr float kMargin = 1.06f;
constexpr Vector3 kSceneEye{0, 4.4f, -26}, kSceneMiddle{0, 4.2f, 0};

/// Has the same light whatever the weather and the fog of a running battle are, until it ends.
class Studio {
 public:
    Studio() {
        m_room.SurviveSceneLoads();  // a scene that is still being made is asleep
        m_lamp.GetTransform().SetLocalEulerAngles(kLampAngles);
        m_lamp.Color = {0.66f, 0.62f, 0.52f};
    }
    ~Studio() {
        // At once, since the next studio uses the same layer and its camera would see whatever was
        // left of this one.
        m_room.DestroyNow();
        Atmosphere::Current() = m_air;
        GlobalShaderValues::Current() = std::move(m_values);
    }
    Studio(const Studio&) = delete;

    void CastShadows() { m_lamp.CastsShadows = true; }
    SceneObject& Add(const char* name) {
        SceneObject& object = SceneObject::Create(name, &m_room.GetTransform());
        object.Layer = kStudioLayer;
        return object;
    }

 private:
    // Stays declared before the lamp, whose initializer calls Add and so needs the room.
    SceneObject& m_room = SceneObject::Create("Studio");
    Light& m_lamp = Add("Lamp").AddComponent<Light>();
    Atmosphere m_air = std::exchange(Atmosphere::Current(), {});
    GlobalShaderValues m_values = std::exchange(GlobalShaderValues::Current(), {});
};

void ShowEndOf(const SceneObject& model, std::string_view clip) {
    Animation* const animation = model.GetComponent<Animation>();
    if (!animation || !animation->Play(clip)) return;
    // A looping clip could take time 1 for its start again.
    animation->Find(clip)->Wrap = WrapMode::ClampForever;
    animation->Find(clip)->SetNormalizedTime(1);
    // Moves the joints now: no frame passes before the vertices are measured and drawn.
    animation->Sample();
}

/// The box around the model's upper part as the camera's axes have it.
Bounds SeenBounds(const SceneObject& model, Quaternion view, float lowest) {
    std::vector<Vector3> points;
    for (const Vector3& point : model.GetComponentInChildren<Figure>()->VerticesInWorld()) {
        if (point.y >= lowest) points.push_back(glm::inverse(view) * point);
    }
    return Bounds::Around(points);
}

}  // namespace

std::shared_ptr<Picture> RenderPortrait(std::string_view name, const PortraitOptions& options) {
    Studio studio;
    SceneObject& model = studio.Add("Model");
    Models::Standard().Dress(model, name);
    SetSideColor(model, options.SideColor.value_or(FactionColorOf(name)));
    ShowEndOf(model, options.Clip);

    const Quaternion view = FromEuler(kViewAngles);
    const Bounds whole = Models::Standard().BoundsOf(name);
    // For a model 2 high with its feet at 0, a Part of 0.5 keeps the vertices above 2 - 2 * 0.5 *
    // 1.06 = 0.94; a Part of 1 gives -0.12, so the feet are kept too.
    const Bounds seen = SeenBounds(model, view, whole.Max().y - whole.Size().y * options.Part * kMargin);
    Camera& camera = studio.Add("Camera").AddComponent<Camera>();
    camera.GetTransform().SetRotation(view);
    // The middle was measured along the camera's axes, so the step back is made there and the
    // result turned into the world. In an orthographic view the distance does not change the size;
    // it only has to keep the whole model in front of the camera.
    camera.GetTransform().SetPosition(view * (seen.Center - kForward * (glm::length(whole.Size()) + 5)));
    camera.IsOrthographic = true;
    // Half the height of the view. The picture is square, so the larger extent fits both ways.
    camera.OrthographicSize = std::max(seen.Extents.x, seen.Extents.y) * kMargin;
    camera.CullingMask = 1 << kStudioLayer;
    camera.ClearsBackground = false;
    camera.Target = std::make_shared<Picture>(options.Size * 2, options.Size * 2);  // halved for smooth edges
    return std::make_shared<Picture>(Graphics::Render(camera).Half());
}

std::shared_ptr<Picture> RenderScene(std::string_view scene, int width) {
    Studio studio;
    studio.CastShadows();
    for (const std::string& line : Lookup(Models::Standard().Described().Scenes, scene, "scene")) {
        Words words(line);
        const std::string_view name = words.Word();
        Placing place;
        while (!words.IsAtEnd()) {
            // Take uses up the words it knows, so the next word is the one to complain about.
            if (!place.Take(words)) throw FormatException(fmt::format("A scene has no '{}'", words.Word()));
        }
        SceneObject& model = studio.Add("Model");
        model.GetTransform().SetPosition(place.At);
        model.GetTransform().SetLocalEulerAngles(place.Turn);
        model.GetTransform().SetLocalScale(Vector3(place.Scale));
        Models::Standard().Dress(model, name);
        SetSideColor(model, FactionColorOf(name));
        for (const char* level : {"Level2", "Level3"}) {
            // Models without these joints are left as they are.
            if (Transform* const joint = FindJoint(model, level)) joint->SetLocalScale(Vector3(1));
        }
    }
    Camera& camera = studio.Add("Camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition(kSceneEye);
    camera.GetTransform().LookAt(kSceneMiddle);
    camera.FieldOfView = 30;
    camera.CullingMask = 1 << kStudioLayer;
    camera.ClearsBackground = false;
    camera.Target = std::make_shared<Picture>(width, width * 9 / 16);
    return std::make_shared<Picture>(Graphics::Render(camera));
}

}  // namespace zarn::art
