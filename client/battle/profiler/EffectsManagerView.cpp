#include "client/art/Terrain.h"
#include "client/battle/effects/AnimationHelper.h"
#include "client/battle/effects/flashes/OneShotFlashes.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/profiler/ProfilerRow.h"
#include "platform/math/Random.h"
#include "platform/physics/Physics.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/controls/Slider.h"
#include "platform/window/Screen.h"

namespace zarn::view {
namespace {

constexpr int kGroundLayers = 1 << art::kWaterLayer | 1 << art::kTerrainLayer;
constexpr float kLeastRadius = 0.01f, kDropHeight = 15;

/// On the ground, up to `radius` each way from what is in the middle of the screen.
std::optional<RayHit> FindSpawnPoint(float radius) {
    const Ray ray = FieldCamera().CachedCamera().ScreenPointToRay(Screen::Current().Size() / 2.0f);
    const std::optional<RayHit> middle = CastRay(ray, kGroundLayers);
    if (!middle) return std::nullopt;
    Vector3 point = middle->Point;
    if (radius > kLeastRadius)
        point += Vector3{Random::Range(-radius, radius), 0, Random::Range(-radius, radius)};
    return CastRay({point + kUp * kDropHeight, -kUp}, kGroundLayers);
}

/// Plays the effects that are ticked, one by chance at a time: at a press, or again and again.
class EffectsManagerView final : public View {
 public:
    void DataParts(DataFields& data) { data("Effects", m_effects); }

 private:
    void OnCreated() override {
        for (const std::string& name : m_effects) AddRow(name);
        ShowValue(*m_emissionSlider, *m_emissionValue);
        ShowValue(*m_radiusSlider, *m_radiusValue);
        m_handlers += m_spawnButton->OnSinglePressEvent.Subscribe([this] { SpawnEffect(); });
        m_handlers += m_loopToggle->OnToggleChanged.Subscribe(
            [this](UIToggle&, bool) { m_currentTime = m_emissionSlider->Value(); });
        // The loop goes on while the panel is closed.
        m_handlers += FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { Tick(); });
    }
    void OnDestroyed() override { m_handlers.Dispose(); }

    void AddRow(const std::string& name) {
        ProfilerRow& row = ProfilerRow::AddTo(*m_list, name.substr(name.rfind('/') + 1));
        row.OpenButton->Object().SetActive(false);
        row.Handlers += row.Toggle->OnToggleChanged.Subscribe([this, name](UIToggle&, bool isOn) {
            std::erase(m_selectedEffects, name);
            if (isOn) m_selectedEffects.push_back(name);
        });
    }

    void ShowValue(Slider& slider, TextLabel& label) {
        const auto show = [&label](float value) { label.SetText(fmt::format("{:.3g}", value)); };
        show(slider.Value());
        m_handlers += slider.ValueChanged.Subscribe(show);
    }

    void Tick() {
        if (!m_loopToggle->IsToggled()) return;
        if (m_currentTime < m_emissionSlider->Value()) {
            m_currentTime += static_cast<float>(FrameLoop::Current().Delta().count());
            return;
        }
        m_currentTime = 0;
        SpawnEffect();
    }

    void SpawnEffect() const {
        if (m_selectedEffects.empty()) return;
        const std::optional<RayHit> ground = FindSpawnPoint(m_radiusSlider->Value());
        if (!ground) return;
        const std::string& name =
            m_selectedEffects[Random::Range(0, static_cast<int>(m_selectedEffects.size()))];
        SceneObject* const effect = AnimationHelper::CreateEffectAnimation(
            nullptr, &*BuiltInResources::Current().LoadTemplate(name), ground->Point);
        if (effect) effect->GetComponent<AbstractExplosionTemplateSettings>()->Initiate();
    }

    Part<ScrollView> m_list{this, "List"};
    Part<UIButton> m_spawnButton{this, "Spawn"};
    Part<UIToggle> m_loopToggle{this, "Loop"};
    Part<Slider> m_emissionSlider{this, "Emission"}, m_radiusSlider{this, "Radius"};
    Part<TextLabel> m_emissionValue{this, "EmissionValue"}, m_radiusValue{this, "RadiusValue"};
    std::vector<std::string> m_effects, m_selectedEffects;  // templates of explosions
    float m_currentTime = 0;                                // seconds since the loop's last effect
    NotCopied<CompositeDisposable> m_handlers;
};

const TemplateClass<EffectsManagerView> kEffectsManagerView;

}  // namespace
}  // namespace zarn::view
