#include "platform/render/gl/WindowComposer.h"

#include "platform/render/gl/Uploads.h"

namespace zarn::gl {
namespace {

constexpr GLuint kWindow = 0;

}  // namespace

void WindowComposer::Clear() const {
    glBindFramebuffer(GL_FRAMEBUFFER, kWindow);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void WindowComposer::Show(const ColorTarget& scene, const Rect& pixels, bool isOpaque) const {
    if (!isOpaque) {
        glBindTexture(GL_TEXTURE_2D, scene.Colors());
        return Cover(pixels, "");
    }
    const int left = static_cast<int>(pixels.X), bottom = static_cast<int>(pixels.Y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, scene.Frame());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, kWindow);
    glBlitFramebuffer(0, 0, scene.Width, scene.Height, left, bottom, left + scene.Width,
                      bottom + scene.Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void WindowComposer::Blend(const Picture& layer) const {
    glBindTexture(GL_TEXTURE_2D, m_layer);
    UploadPicture(layer);
    SetSampling(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    Cover({0, 0, static_cast<float>(layer.Width()), static_cast<float>(layer.Height())}, "TOP_DOWN");
}

void WindowComposer::Cover(const Rect& pixels, std::string_view switches) const {
    glBindFramebuffer(GL_FRAMEBUFFER, kWindow);
    glViewport(static_cast<int>(pixels.X), static_cast<int>(pixels.Y), static_cast<int>(pixels.Width),
               static_cast<int>(pixels.Height));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    m_programs.Get("Layer.vert", "Layer.frag", switches).Use();
    glBindVertexArray(m_noVertices);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

}  // namespace zarn::gl
