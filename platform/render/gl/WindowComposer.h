#pragma once
#include "platform/render/gl/Programs.h"
#include "platform/render/gl/Targets.h"

namespace zarn::gl {

/// Puts the cameras' pictures and the user interface into the window, without a way back through memory.
class WindowComposer {
 public:
    explicit WindowComposer(Programs& programs) : m_programs(programs) {}

    void Clear() const;
    void Show(const ColorTarget& scene, const Rect& pixels, bool isOpaque) const;
    void Blend(const Picture& layer) const;

 private:
    /// Lays the bound texture over that part of the window.
    void Cover(const Rect& pixels, std::string_view switches) const;

    Programs& m_programs;
    VertexArray m_noVertices;
    TextureObject m_layer;
};

}  // namespace zarn::gl
