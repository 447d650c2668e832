#include "client/battle/profiler/VisualGraph.h"
#include "core/logging/HVLogger.h"
#include "platform/render/Graphics.h"
#include "platform/scene/DataFields.h"
#include "platform/scene/NotCopied.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/View.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {
namespace {

void EnumerateProfilerStats() {
    constexpr int kRendering = 0;
    std::string text = "Available stats:\n";
    for (const char* name :
         {"Batches Count", "Draw Calls Count", "SetPass Calls Count", "Triangles Count", "Vertices Count"})
        text += fmt::format("{}\t\t - {}\t\t - Count\n", kRendering, name);
    HVLogger::Debug(text);
}

/// One counter, as a number and as a graph.
class ProfilerStatView final : public View {
 public:
    void AddValue(int value) {
        m_statsText->SetText(fmt::format("{} {}", m_prefix, value));
        m_visualGraph->AddValue(static_cast<float>(value));
    }
    void DataParts(DataFields& data) { data("Prefix", m_prefix); }

 private:
    std::string m_prefix;
    Part<TextLabel> m_statsText{this, "Text"};
    Part<VisualGraph> m_visualGraph{this, "Graph"};
};

/// What the cameras have handed to OpenGL, frame by frame.
class ProfilerView final : public View {
 private:
    void OnCreated() override {
        EnumerateProfilerStats();
        // It counts also while the panel is closed.
        m_frames = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Last, [this] { TakeSamples(); });
    }
    void OnDestroyed() override { m_frames.Dispose(); }

    void TakeSamples() {
        const DrawCounters& counters = Graphics::Counters();
        m_vertsView->AddValue(counters.Vertices / 1000);
        m_trisView->AddValue(counters.Triangles / 1000);
        m_setPassCallsView->AddValue(counters.ShaderChanges);
        m_drawCallsView->AddValue(counters.DrawCalls);
        m_batchesView->AddValue(counters.Batches);
    }

    Part<ProfilerStatView> m_vertsView{this, "Verts"}, m_trisView{this, "Tris"},
        m_batchesView{this, "Batches"}, m_drawCallsView{this, "DrawCalls"},
        m_setPassCallsView{this, "SetPassCalls"};
    NotCopied<Subscription> m_frames;
};

const TemplateClass<ProfilerStatView> kProfilerStatView;
const TemplateClass<ProfilerView> kProfilerView;

}  // namespace
}  // namespace zarn::view
