#pragma once
#include "platform/draw/Picture.h"
#include "platform/render/gl/GlContext.h"

namespace zarn::gl {

/// Colours and depths to draw a scene into.
class ColorTarget {
 public:
    ColorTarget(int width, int height, int samples);

    const int Width, Height, Samples;

    /// What follows is drawn into it.
    void Begin(const Color& background) const;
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
