#pragma once
#include <list>
#include <optional>

#include "platform/render/DrawList.h"
#include "platform/render/Graphics.h"
#include "platform/render/gl/Programs.h"
#include "platform/render/gl/Targets.h"
#include "platform/render/gl/Uploads.h"

namespace zarn::gl {

/// Draws what a camera sees: first from the sun, for the shadows, then from the camera.
class SceneDrawer {
 public:
    explicit SceneDrawer(Programs& programs) : m_programs(programs) {}

    /// The target holds the picture until the next call.
    const ColorTarget& Draw(const Camera& camera);
    /// Into a frame as large as the camera's pixels, with one sample for each.
    void DrawInto(GLuint frame, const Camera& camera);
    /// What is drawn of DrawingQuality::Current() in this context.
    static DrawingQuality Quality();
    const DrawCounters& Counters() const { return m_counters; }

 private:
    struct View;
    /// A batch, and where OpenGL has it.
    struct SentBatch {
        const DrawBatch& Batch;
        const MeshCopy* Shape;  // none for quads
        std::size_t InstancesAt, VerticesAt;
    };
    using Batches = std::vector<SentBatch>;

    Batches Send(const DrawList& list);
    const ColorTarget& TargetFor(const Camera& camera);
    void DrawShadows(const View& view, const Batches& batches);
    void DrawOverdraw(const View& view, const Batches& batches);
    void DrawColors(const View& view, const Batches& batches);
    /// Gives a program what is the same for all batches, unless it is in use already.
    void Use(const Program& program, const View& view);
    void Issue(const SentBatch& sent, Geometry MeshCopy::* form);

    Programs& m_programs;
    DrawList m_list;
    Uploads m_uploads;
    Stream m_stream;
    PlaceTable m_places;
    Quads m_quads;
    std::list<ColorTarget> m_targets;  // the one that was used last comes first
    std::optional<ShadowTarget> m_shadows;
    const Program* m_inUse = nullptr;
    DrawingQuality m_quality;
    DrawCounters m_counters;
    int m_countedFrame = -1;
};

}  // namespace zarn::gl
