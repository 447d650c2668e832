#include "client/battle/effects/scenery/Clouds.h"

#include "client/battle/stage/BattleStage.h"
#include "core/logging/HVLogger.h"
#include "platform/render/Renderer.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {

namespace {

/// Slides from one point of the level to another, and jumps back.
class CloudPlaneMovement final : public Component {
 public:
    TYPE_NAME("CloudPlaneMovement")

    void DataParts(DataFields& data) {
        data("Min", m_min);
        data("Max", m_max);
        data("Speed", m_speed);
    }

 private:
    void OnUpdate() override {
        const Vector2 place = glm::mix(m_min, m_max, float(glm::fract(GameTime().count() * m_speed)));
        GetTransform().SetLocalPosition({place.x, 0, place.y});
    }

    Vector2 m_min{0}, m_max{0};
    float m_speed = 1;  // ways in a second
};

/// Lets the clouds appear as the camera goes farther away than a distance.
class CloudAlphaChanger final : public Component {
 public:
    TYPE_NAME("CloudAlphaChanger")
    void DataParts(DataFields& data) { data("AlphaDistance", m_alphaDistance); }

 private:
    void OnCreated() override { m_renderers = Object().GetComponentsInChildren<Renderer>(Inactive::Include); }

    void OnUpdate() override {
        const BattlefieldCamera& camera = Stage().Camera;
        const float beyond = camera.Distance() - m_alphaDistance;
        const float alpha =
            beyond <= 0 ? 0 : std::clamp(beyond / (camera.DistanceMax() - m_alphaDistance), 0.0f, 1.0f);
        for (Renderer* renderer : m_renderers) {
            renderer->SetEnabled(alpha > 0);
            renderer->PropertyBlock.SetFloat("_Alpha", alpha);
        }
    }

    float m_alphaDistance = 0;
    std::vector<Renderer*> m_renderers;
};

const TemplateClass<CloudPlaneMovement> kCloudPlaneMovement;
const TemplateClass<CloudAlphaChanger> kCloudAlphaChanger;

}  // namespace

void MakeClouds(Transform& parent, int width, int height) {
    const SceneObject* const clouds = BuiltInResources::Current().LoadTemplate("Battle/Clouds");
    HVLogger::AssertIsNotNull(clouds);
    SceneObject::Copy(*clouds, {&parent, Vector3(width, 0, height) / 2.0f});
}

}  // namespace zarn::view
