/*
 * Keeps the enabled renderers in one list and answers for what a renderer shows. Enabling appends
 * to the list, and disabling takes out by the index that the renderer remembers, so neither has to
 * search. A MeshRenderer reaches its mesh through the object's MeshFilter, for its bounds as well
 * as for drawing.
 */
#include "platform/render/Renderer.h"

#include "platform/render/DrawList.h"

namespace zarn {
namespace {

std::vector<Renderer*> g_renderers;

}  // namespace

void Renderer::OnEnabled() {
    m_indexInAll = static_cast<int>(g_renderers.size());
    g_renderers.push_back(this);
}

void Renderer::OnDisabled() {
    // The last renderer moves into the free place, so the list does not keep its order. Its index
    // has to follow it, or its own removal would later hit the wrong entry.
    g_renderers.back()->m_indexInAll = m_indexInAll;
    g_renderers[m_indexInAll] = g_renderers.back();
    g_renderers.pop_back();
}

// Enabling or disabling a renderer changes this vector, so neither may happen during a loop over
// it.
const std::vector<Renderer*>& Renderer::All() { return g_renderers; }

Materials& Renderer::OwnMaterials() {
    // Pointers are compared: once a slot holds another material, all of them are copied again.
    // Empty slots stay empty.
    if (SharedMaterials != m_own) {
        for (auto& material : SharedMaterials) {
            if (material) material = std::make_shared<Material>(*material);
        }
        m_own = Materials(SharedMaterials);
    }
    return SharedMaterials;
}

Color Renderer::MainColor() const {
    static const ShaderProperty color("_Color");
    if (PropertyBlock.Has(color)) return PropertyBlock.GetColor(color);
    return SharedMaterials.empty() || !SharedMaterials.front() ? Color{}
                                                               : SharedMaterials.front()->MainColor();
}

const std::shared_ptr<Mesh>& MeshRenderer::ShownMesh() const {
    // The result is a reference, so the case without a mesh needs an empty pointer that lasts.
    static const std::shared_ptr<Mesh> none;
    if (!m_filter) m_filter = Live(Object().GetComponent<MeshFilter>());
    const MeshFilter* const filter = m_filter.Get();
    return filter ? filter->Mesh : none;
}

Bounds MeshRenderer::WorldBounds() const {
    const std::shared_ptr<Mesh>& mesh = ShownMesh();
    return mesh ? mesh->Box.Transformed(GetTransform().WorldMatrix()) : Renderer::WorldBounds();
}

void MeshRenderer::Draw(const Camera&, DrawList& list) {
    const std::shared_ptr<Mesh>& mesh = ShownMesh();
    if (mesh && !mesh->Triangles.empty()) list.AddMesh(*this, mesh, {&GetTransform().WorldMatrix(), 1});
}

}  // namespace zarn
