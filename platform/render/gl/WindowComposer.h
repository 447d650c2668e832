#pragma once
#include <optional>
#include <span>

#include "platform/draw/KeptLayer.h"
#include "platform/render/gl/Programs.h"
#include "platform/render/gl/Targets.h"

namespace zarn::gl {

/// Puts the cameras' pictures and the user interface into the window, without a way back through memory.
class WindowComposer {
 public:
    explicit WindowComposer(Programs& programs);

    /// For a context without a window: a picture of that size takes its place.
    void UseStandIn(int width, int height);
    Picture ReadStandIn() const { return m_standIn.value().ReadBack(); }

    /// It is put off, as what comes first often covers the whole window.
    void Clear() { m_owesClearing = true; }
    /// The window's frame, for one who draws all of its pixels.
    GLuint TakeWhole();
    void Show(const ColorTarget& scene, const Rect& pixels, bool isOpaque);
    void Blend(const KeptLayer& layer);

 private:
    GLuint Window() const { return m_standIn ? m_standIn->Frame() : 0; }
    void ClearIfOwed();
    void UploadChanges(const KeptLayer& layer);
    /// Lays those areas of the bound texture, which is as large as `pixels`, over that part of the window.
    void Cover(const Rect& pixels, std::span<const PixelArea> areas, std::string_view switches) const;

    Programs& m_programs;
    VertexArray m_layout;
    Buffer m_areas;
    TextureObject m_layer;
    glm::ivec2 m_layerSize{0};
    std::optional<ColorTarget> m_standIn;
    bool m_owesClearing = false;
};

}  // namespace zarn::gl
