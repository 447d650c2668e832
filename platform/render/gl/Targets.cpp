/*
 * Makes the frames that scenes and shadow depths are drawn into, and turns the result into a
 * texture or a picture. With several samples a scene goes into renderbuffers, and Finish resolves
 * them into the texture behind Colors and ReadBack; with one sample the texture is drawn into
 * directly. The helpers work on whatever frame and texture are bound, so the order of the binds in
 * the constructors matters.
 */
#include "platform/render/gl/Targets.h"

#include "platform/render/Graphics.h"

namespace zarn::gl {
namespace {

void AttachTexture(GLenum attachment, GLuint texture, GLenum format, int width, int height) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, texture, 0);
}

// Colours and depths both get their sample count here, since a frame is only complete when its
// buffers agree on it. Zero samples means an ordinary buffer.
void AttachBuffer(GLenum attachment, GLuint buffer, GLenum format, const ColorTarget& size) {
    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    const int samples = size.Samples > 1 ? std::min(size.Samples, mostSamples) : 0;
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.Width, size.Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
}

void RequireComplete(int width, int height) {
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
    throw NoGraphicsException(fmt::format("A picture of {} x {} cannot be drawn", width, height));
}

/// OpenGL has red in the lowest byte, a picture has blue there.
Pixel SwapRedAndBlue(Pixel pixel) {
    // For example 0xFF112233 becomes 0xFF332211; alpha and green stay where they are.
    return (pixel & 0xFF00FF00) | (pixel >> 16 & 0xFF) | (pixel & 0xFF) << 16;
}

}  // namespace

void SetSampling(GLint nearFilter, GLint farFilter, GLint wrap) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, nearFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, farFilter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

ColorTarget::ColorTarget(int width, int height, int samples)
    : Width(width), Height(height), Samples(samples) {
    glBindFramebuffer(GL_FRAMEBUFFER, m_finished);
    AttachTexture(GL_COLOR_ATTACHMENT0, m_colors, GL_RGBA8, width, height);
    SetSampling(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    if (samples > 1) {
        glBindFramebuffer(GL_FRAMEBUFFER, m_sampled);
        AttachBuffer(GL_COLOR_ATTACHMENT0, m_samples, GL_RGBA8, *this);
    }
    // Goes to the frame that was bound last: the sampled one if there is one, else the finished
    // one. It must be the frame that is drawn into.
    AttachBuffer(GL_DEPTH_ATTACHMENT, m_depths, GL_DEPTH_COMPONENT24, *this);
    RequireComplete(width, height);
}

void BeginFrame(GLuint frame, glm::ivec2 size, const Color& background) {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, size.x, size.y);
    // glClear obeys the depth mask, so old depths would stay if an earlier draw had switched
    // writing off.
    glDepthMask(GL_TRUE);
    glClearColor(background.R, background.G, background.B, background.A);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void ColorTarget::Finish() const {
    if (Samples <= 1) return;
    // Only the drawing side is bound here. The blit reads from the frame still bound for reading,
    // so the sampled frame must be bound when this is called.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_finished);
    glBlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Picture ColorTarget::ReadBack() const {
    Picture picture(Width, Height);
    glBindFramebuffer(GL_FRAMEBUFFER, m_finished);
    glReadPixels(0, 0, Width, Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Row(0));
    // OpenGL delivers the bottom row first, so rows trade places while their bytes are swapped.
    // With three rows the pairs are 0 and 2, then 1 with itself; the middle row needs that last
    // round for its colours.
    for (int top = 0, bottom = Height - 1; top <= bottom; ++top, --bottom) {
        Pixel *const upper = picture.Row(top), *const lower = picture.Row(bottom);
        for (int x = 0; x < Width; ++x) {
            const Pixel above = SwapRedAndBlue(lower[x]), below = SwapRedAndBlue(upper[x]);
            upper[x] = above;
            lower[x] = below;
        }
    }
    return picture;
}

ShadowTarget::ShadowTarget(int size) : Size(size) {
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    AttachTexture(GL_DEPTH_ATTACHMENT, m_depths, GL_DEPTH_COMPONENT16, size, size);
    SetSampling(GL_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE);
    // A lookup then gives the outcome of comparing depths rather than a depth.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    RequireComplete(size, size);
}

void ShadowTarget::Begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    glViewport(0, 0, Size, Size);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

}  // namespace zarn::gl
