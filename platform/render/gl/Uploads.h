#pragma once
#include <memory>
#include <span>
#include <unordered_map>

#include "platform/render/DataTexture.h"
#include "platform/render/DrawList.h"
#include "platform/render/gl/GlContext.h"

namespace zarn::gl {

/// Vertices, and the instances to draw of them.
class Geometry {
 public:
    Geometry();

    /// Without corners, every three vertices are a triangle.
    void Set(std::span<const DrawVertex> vertices, std::span<const std::uint16_t> corners = {});
    void Draw(std::span<const DrawInstance> instances) const;

    int VertexCount() const { return m_vertexCount; }
    int TriangleCount() const { return (m_cornerCount > 0 ? m_cornerCount : m_vertexCount) / 3; }

 private:
    VertexArray m_layout;
    Buffer m_vertices, m_corners, m_instances;
    int m_vertexCount = 0, m_cornerCount = 0;
};

/// OpenGL's copies of meshes and textures. Each is made when it is first needed and again when its original
/// has changed.
class Uploads {
 public:
    const Geometry& Of(const std::shared_ptr<const Mesh>& mesh);
    // These bind the texture to the active unit.
    void Bind(const Texture& picture);
    void Bind(const std::shared_ptr<const DataTexture>& texture);

    /// Frees the copies of what is no more.
    void Sweep();

 private:
    template <class T>
    struct Copy {
        std::weak_ptr<const void> Original;
        unsigned Stamp = 0;
        T Value;

        /// Says whether the copy must be filled.
        template <class Source>
        bool Follow(const std::shared_ptr<Source>& original) {
            if (!Original.expired() && Stamp == original->Stamp()) return false;
            Original = original;
            Stamp = original->Stamp();
            return true;
        }
    };

    std::unordered_map<const void*, Copy<Geometry>> m_meshes;
    std::unordered_map<const void*, Copy<TextureObject>> m_textures;
};

/// Fills the bound texture. Its first row is the picture's top one.
void UploadPicture(const Picture& picture);

}  // namespace zarn::gl
