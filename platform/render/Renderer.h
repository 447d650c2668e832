#pragma once
#include <memory>
#include <vector>

#include "platform/render/Camera.h"
#include "platform/render/Mesh.h"
#include "platform/render/ShaderValues.h"

namespace zarn {

using Materials = std::vector<std::shared_ptr<Material>>;

/// Shows something of its object to the cameras.
class Renderer : public Component {
 public:
    /// Others may use the same materials.
    Materials SharedMaterials;
    /// Copies that belong to this renderer alone, made when they are first asked for.
    Materials& OwnMaterials();

    /// Values that stand over those of the materials.
    ShaderValues PropertyBlock;

    bool CastsShadows = true;
    int SortingLayer = 0, SortingOrder = 0;  // lower ones are drawn first

    /// The box in the world around what is shown.
    virtual Bounds WorldBounds() const { return {GetTransform().Position(), Vector3(0)}; }
    /// Whether a camera has it in view.
    bool IsVisible() const { return IsActiveAndEnabled() && Camera::IsSeen(WorldBounds(), Object().Layer); }
    /// Adds what it shows to a camera's frame.
    virtual void Draw(const Camera& /*camera*/, DrawList& /*list*/) {}

    /// The colour of the first material under the property block.
    Color MainColor() const;

    /// Those that are enabled, on active objects.
    static const std::vector<Renderer*>& All();

 protected:
    void OnEnabled() override;
    void OnDisabled() override;

 private:
    NotCopied<Materials> m_own;
    int m_indexInAll = 0;
};

/// Shows the mesh of the object's MeshFilter.
class MeshRenderer : public Renderer {
 public:
    Bounds WorldBounds() const override;
    void Draw(const Camera& camera, DrawList& list) override;

 private:
    const std::shared_ptr<Mesh>& ShownMesh() const;

    mutable NotCopied<Live<MeshFilter>> m_filter;
};

/// Renderers that its object's distance would swap. There are no coarser models, so it only has its switch.
class DetailGroup final : public Component {};

}  // namespace zarn
