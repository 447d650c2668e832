#pragma once
#include "platform/draw/Picture.h"
#include "platform/render/gl/GlContext.h"

namespace zarn::gl {

/// What follows is drawn into the frame, which has colours and depths of that size.
void BeginFrame(GLuint frame, glm::ivec2 size, const Color& background);

/// Colours and depths to draw a scene into.
class ColorTarget {
 public:
    ColorTarget(int width, int height, int samples);

    const int Width, Height, Samples;

    GLuint FrameToDrawInto() const { return Samples > 1 ? m_sampled : m_finished; }
    /// Makes one colour of each pixel's samples.
    void Finish() const;

    // Once it is finished.
    GLuint Colors() const { return m_colors; }
    GLuint Frame() const { return m_finished; }
    Picture ReadBack() const;

 private:
    Framebuffer m_finished, m_sampled;
    TextureObject m_colors;
    Renderbuffer m_samples, m_depths;
};

/// The depths of the scene as the sun sees it.
class ShadowTarget {
 public:
    explicit ShadowTarget(int size);

    const int Size;

    void Begin() const;
    GLuint Depths() const { return m_depths; }

 private:
    Framebuffer m_frame;
    TextureObject m_depths;
};

/// How the bound texture is read.
void SetSampling(GLint nearFilter, GLint farFilter, GLint wrap);

}  // namespace zarn::gl
