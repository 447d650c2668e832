/*
 * Puts finished scenes and the kept layer into the window. Opaque scenes are copied by a blit,
 * while the others and the layer go through Cover, which blends them over what is there. An owed
 * clearing is done by whichever of Show and Blend comes first, and TakeWhole cancels it. Cover
 * leaves blending on and depth test and culling off, so later drawing must set its own state.
 */
#include "platform/render/gl/WindowComposer.h"

#include "platform/render/gl/Uploads.h"

namespace zarn::gl {

WindowComposer::WindowComposer(Programs& programs) : m_programs(programs) {
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_areas);
    glEnableVertexAttribArray(0);
    // One PixelArea per instance is the sole input; the shader has to tell the four corners apart
    // by vertex number.
    glVertexAttribPointer(0, 4, GL_INT, GL_FALSE, sizeof(PixelArea), nullptr);
    glVertexAttribDivisor(0, 1);
}

void WindowComposer::UseStandIn(int width, int height) {
    if (!m_standIn || m_standIn->Width != width || m_standIn->Height != height)
        m_standIn.emplace(width, height, 1);
}

GLuint WindowComposer::TakeWhole() {
    // Whoever takes the frame must fill all of it.
    m_owesClearing = false;
    return Window();
}

void WindowComposer::ClearIfOwed() {
    // The debt is dropped as it is read, so a second scene does not wipe out the first.
    if (!std::exchange(m_owesClearing, false)) return;
    glBindFramebuffer(GL_FRAMEBUFFER, Window());
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void WindowComposer::Show(const ColorTarget& scene, const Rect& pixels, bool isOpaque) {
    ClearIfOwed();
    if (!isOpaque) {
        glBindTexture(GL_TEXTURE_2D, scene.Colors());
        return Cover(pixels, std::array{PixelArea{0, 0, scene.Width, scene.Height}}, "");
    }
    // The blit keeps the scene's own size and uses just the corner of the rectangle, with
    // fractions cut off.
    const int left = static_cast<int>(pixels.X), bottom = static_cast<int>(pixels.Y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, scene.Frame());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, Window());
    glBlitFramebuffer(0, 0, scene.Width, scene.Height, left, bottom, left + scene.Width,
                      bottom + scene.Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void WindowComposer::Blend(const KeptLayer& layer) {
    ClearIfOwed();
    glBindTexture(GL_TEXTURE_2D, m_layer);
    UploadChanges(layer);
    Cover({0, 0, static_cast<float>(m_layerSize.x), static_cast<float>(m_layerSize.y)}, layer.Covered(),
          "TOP_DOWN");
}

void WindowComposer::UploadChanges(const KeptLayer& layer) {
    const Picture& picture = layer.Pixels();
    const glm::ivec2 size(picture.Width(), picture.Height());
    // A new size needs new storage, so the whole picture goes up and the list of changes is
    // ignored.
    if (std::exchange(m_layerSize, size) != size) {
        UploadPicture(picture);
        return SetSampling(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    }
    // Makes OpenGL step by whole picture rows while it reads a narrower area. It is reset below,
    // since other uploads would otherwise read with this width.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, size.x);
    for (const PixelArea& area : layer.Changed()) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, area.Left, area.Top, area.Width(), area.Height(), GL_RGBA,
                        GL_UNSIGNED_BYTE, picture.Row(area.Top) + area.Left);
    }
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void WindowComposer::Cover(const Rect& pixels, std::span<const PixelArea> areas,
                           std::string_view switches) const {
    glBindFramebuffer(GL_FRAMEBUFFER, Window());
    glViewport(static_cast<int>(pixels.X), static_cast<int>(pixels.Y), static_cast<int>(pixels.Width),
               static_cast<int>(pixels.Height));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Expects colours already multiplied by their alpha: 0.25 at alpha 0.5 over 1 gives 0.75.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    m_programs.Get("Layer.vert", "Layer.frag", switches).Use();
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_areas);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(areas.size_bytes()), areas.data(), GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(areas.size()));
}

}  // namespace zarn::gl
