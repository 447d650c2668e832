/*
 * Samples the frame rate and memory in each update and shows the results as text on a canvas built
 * in code. The profiler adds each reading to a momentum recorder, then lets the continuous
 * recorders take their notes from these. The display looks up the profiler through its singleton
 * instance in each update, so the two need no order of creation.
 */
#include "core/performance/PerformanceProfiler.h"

#include "platform/input/UserInput.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

constexpr Rect kArea{32, 50, 700, 256};  // from the upper left corner
constexpr float kFontSize = 15;
constexpr int kAboveAll = 32767;

std::string Line(std::string_view name, const MomentumPerformanceRecorder& figure) {
    return fmt::format("{}: {} (average {}, {} to {})\n", name, figure.CurrentValue(), figure.AverageValue(),
                       figure.MinValue(), figure.MaxValue());
}

std::string Describe(const PerformanceProfiler& profiler) {
    const AccumulatedData& data = profiler.AccumulatedData();
    return Line("Frames a second", data.MomentumFps) +
           Line("Allocated memory, MB", data.MomentumAllocatedRam) +
           Line("Reserved memory, MB", data.MomentumReservedRam) +
           Line("Memory of objects, MB", data.MomentumManagedRam) +
           fmt::format("Drawing, ms: {:.1f}\nProcessor cores: {:.2f}\n", profiler.Performance().GetDrawTime(),
                       profiler.Performance().GetCpuUsage());
}

}  // namespace

// Both accessors of the profiler dereference what is made here without a check, so they may be
// called only after this.
void PerformanceProfiler::OnSingletonAwake() {
    m_performance = std::make_unique<CommonPerformance>();
    m_accumulatedData.emplace(FPS_ACCUMULATE_INTERVAL, RAM_ACCUMULATE_INTERVAL);
}

void PerformanceProfiler::OnUpdate() {
    m_performance->Update();
    m_accumulatedData->MomentumFps.AddNext(m_performance->GetFps());
    m_accumulatedData->MomentumAllocatedRam.AddNext(m_performance->GetAllocatedRam());
    m_accumulatedData->MomentumReservedRam.AddNext(m_performance->GetReservedRam());
    m_accumulatedData->MomentumManagedRam.AddNext(m_performance->GetManagedRam());
    // Comes after the samples, because the first call takes a note at once: a momentum recorder
    // without samples would give it the limits of int as minimum and maximum.
    m_accumulatedData->Update();
}

void UIPerformanceDisplay::OnCreated() {
    SceneObject& window = SceneObject::Create<RectTransform>("Performance Profiler");
    Canvas& canvas = window.AddComponent<Canvas>();
    canvas.SortOrder = kAboveAll;
    canvas.ReferenceSize = {1280, 720};

    SceneObject& area = SceneObject::Create("Area", &window.GetTransform());
    RectTransform& place = RectOf(area);
    place.SetAnchors({0, 1});
    place.SetPivot({0, 1});
    // Anchor and pivot are the upper left corner and y grows upwards, so 50 below the edge is -50.
    place.SetAnchoredPosition({kArea.X, -kArea.Y});
    place.SetSizeDelta({kArea.Width, kArea.Height});
    area.AddComponent<Image>().Color = {0, 0, 0, 0.7f};

    SceneObject& text = SceneObject::Create("Text", &area.GetTransform());
    RectOf(text).Fill();
    TextLabel& label = text.AddComponent<TextLabel>();
    label.FontSize = kFontSize;
    label.Color = {1, 1, 1};
    m_label = &label;
    m_window = &window;
    window.SetActive(false);
}

void UIPerformanceDisplay::OnUpdate() {
    if (UserInput::Current().WentDown(Key::F8)) m_isShown = !m_isShown;
    // The text is renewed while hidden too, and the last one stays when there is no profiler.
    if (const auto* profiler = PerformanceProfiler::Instance()) m_displayString = Describe(*profiler);
    m_window->SetActive(m_isShown);
    m_label->SetText("Performance Profiler\n\n" + m_displayString);
}

void UIPerformanceDisplay::OnDestroyed() {
    // The window was created without a parent, so it would outlive this component if it were not
    // destroyed here.
    if (m_window) m_window->Destroy();
}

}  // namespace zarn
