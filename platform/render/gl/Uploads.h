#pragma once
#include <memory>
#include <span>
#include <unordered_map>

#include "platform/render/DataTexture.h"
#include "platform/render/DrawList.h"
#include "platform/render/gl/GlContext.h"

namespace zarn::gl {

/// What is handed over anew for every picture, all at once. Three buffers take turns, so that none is written
/// while a graphics card still reads it.
class Stream {
 public:
    /// These are gathered, and say where the items will begin in the buffer.
    template <class T>
    std::size_t Add(const std::vector<T>& items) {
        return AddBytes(std::as_bytes(std::span(items)));
    }
    std::size_t AddBytes(std::span<const std::byte> bytes);
    /// Hands over what has been gathered, and leaves its buffer bound as that of vertices.
    void Send();

 private:
    struct Turn {
        Buffer Bytes;
        std::size_t Capacity = 0;
    };

    std::vector<std::byte> m_gathered;
    std::array<Turn, 3> m_turns;
};

/// The places of a list, for the vertex shaders to look up. They take turns like the buffers of a stream.
class PlaceTable {
 public:
    /// Leaves its texture bound to the active unit.
    void Send(std::span<const DrawPlace> places);

 private:
    struct Turn {
        TextureObject Texels;
        int Rows = 0;
    };

    std::array<Turn, 3> m_turns;
};

/// Vertices and triangles.
class Geometry {
 public:
    void Set(const std::vector<DrawVertex>& vertices, const std::vector<std::uint16_t>& corners);
    int VertexCount() const { return m_vertexCount; }
    int TriangleCount() const { return m_triangleCount; }
    /// For drawing it; its corners have 16 bits. The instances are in the bound stream, from that byte on.
    void Bind(std::size_t instancesAt) const;

 private:
    VertexArray m_layout;
    Buffer m_vertices, m_corners;
    int m_vertexCount = 0, m_triangleCount = 0;
};

struct MeshCopy {
    Geometry Faces;
    /// Has one vertex for each place, which is a third of those of the faces. Shadows and outlines need no
    /// more.
    Geometry Hull;

    /// Throws where the triangles refer to vertices that are not there.
    void Set(const Mesh& mesh);
};

/// The triangles of quads whose vertices are in the bound stream.
class Quads {
 public:
    Quads();
    /// For drawing that many; their corners have 32 bits.
    void Bind(std::size_t instanceAt, std::size_t verticesAt, int count);

 private:
    VertexArray m_layout;
    Buffer m_corners;
    int m_capacity = 0;
};

/// OpenGL's copies of meshes and textures. Each is made when it is first needed and again when its original
/// has changed.
class Uploads {
 public:
    const MeshCopy& Of(const std::shared_ptr<const Mesh>& mesh);
    // These bind the texture to the active unit.
    void Bind(const Texture& picture);
    /// Each texel is mixed with its neighbours, so that the edge of the fog of war does not run in steps.
    void BindBlurred(const std::shared_ptr<const DataTexture>& texture);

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

    std::unordered_map<const void*, Copy<MeshCopy>> m_meshes;
    std::unordered_map<const void*, Copy<TextureObject>> m_textures;
};

/// Fills the bound texture. Its first row is the picture's top one.
void UploadPicture(const Picture& picture);

}  // namespace zarn::gl
