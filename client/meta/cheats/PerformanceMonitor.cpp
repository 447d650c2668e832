#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/SmallModels.h"
#include "client/gui/elements/UI.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/meta/cheats/DebugCheatCommandSender.h"
#include "client/meta/cheats/Installer.h"
#include "client/meta/cheats/ValueWindow.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::cheats {
namespace {

/// Says twice a second how many frames there are, and how long the longest one took.
class PerformanceMonitorView final : public UIElement {
 private:
    static constexpr Seconds kInterval{0.5};

    void OnUpdate() override {
        const Seconds frame = FrameLoop::Current().Delta(FrameClock::Unscaled);
        m_time += frame;
        m_longest = std::max(m_longest, frame);
        ++m_frames;
        if (m_time < kInterval) return;
        m_line->SetText(
            fmt::format("{:.0f} FPS, {:.0f} ms", m_frames / m_time.count(), m_longest.count() * 1000));
        m_time = m_longest = Seconds(0);
        m_frames = 0;
    }

    Part<TextLabel> m_line{this, "Line"};
    Seconds m_time{0}, m_longest{0};
    int m_frames = 0;
};
const TemplateClass<PerformanceMonitorView> kPerformanceMonitorView;

/// Testers see it along with their buttons.
class PerformanceMonitorController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentMainReadyToActModel> ReadyToAct;
        std::shared_ptr<PersistentDebugButtonsModel> DebugButtons;
        std::shared_ptr<ViewLoader<PerformanceMonitorView>> Monitor;
    };

    explicit PerformanceMonitorController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Account, m.Features, m.ReadyToAct);
    }

 private:
    void OnDataReady() {
        m_following = {};
        if (!m.Features->IsFeatureEnabled(CommonFeature::CHEATS)) return SetEnabled(false);
        m_following = m.DebugButtons->Enabled.Subscribe([this](bool enabled) { SetEnabled(enabled); });
    }
    void SetEnabled(bool enabled) {
        if (enabled || m.Monitor->IsWindowCreated()) m.Monitor->GetOrLoadWindow().SetActive(enabled);
    }
    void DisposeInternal() override { m_following = {}; }

    const Needs m;
    Subscription m_following;
};

}  // namespace

void UseDebugCheat(Container& scene) {
    BindWindow<DebugCheatSetValueWindow>(scene, "Cheats/ValueWindow");
    scene.BindInterfacesAndSelfTo<DebugCheatCommandSender>();
    BindViewLoader<PerformanceMonitorView>(scene, "Cheats/PerformanceMonitor", UI::ServiceRoot());
    scene.BindInterfacesTo<PerformanceMonitorController>();
}

}  // namespace zarn::cheats
