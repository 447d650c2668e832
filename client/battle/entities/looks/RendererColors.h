#pragma once

#include "platform/render/Renderer.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// A colour for the renderers below its object, so that copies of a model differ and still share their
/// material. A child with a colour of its own keeps that.
class GPUInstancingColor final : public Component {
 public:
    void DataParts(DataFields& data);

    zarn::Color Color() const { return m_color; }
    void SetColor(zarn::Color color);
    void UpdateColor() const { Paint(GetTransform()); }

 private:
    void OnEnabled() override { UpdateColor(); }
    void Paint(const Transform& part) const;

    zarn::Color m_color;
};

/// Fades the renderers below its object. What is seen through casts no shadow.
class RendererAlphaFade final : public Component {
 public:
    void SetAlpha(float value);
    /// From the alpha that it has reached, in so many seconds.
    void ToAlpha(float value, float time);
    void Show(float time) { ToAlpha(1, time); }
    void Hide(float time) { ToAlpha(0, time); }

 private:
    Routine Fade(float from, float to, float time);

    float m_currentAlpha = 1;
    std::vector<Renderer*> m_renderers;
};

}  // namespace zarn::view
