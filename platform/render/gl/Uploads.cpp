#include "platform/render/gl/Uploads.h"

#include <map>

#include "platform/render/gl/Targets.h"

namespace zarn::gl {
namespace {

/// Describes the next input of Surface.vert.
void AddInput(GLuint& location, int count, GLenum type, std::size_t stride, std::size_t offset) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location++, count, type, type != GL_FLOAT, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(offset));
}

std::uint8_t ShareAt(const std::vector<float>& shares, std::size_t index) {
    return index < shares.size() ? static_cast<std::uint8_t>(std::clamp(shares[index], 0.0f, 1.0f) * 255) : 0;
}

/// Flat faces have vertices of their own, so a hull that followed their normals would tear at every edge.
void FindOutwards(std::vector<DrawVertex>& vertices) {
    std::map<std::array<float, 3>, Vector3> sums;
    const auto sumAt = [&sums](Vector3 place) -> Vector3& {
        return sums.try_emplace({place.x, place.y, place.z}, 0).first->second;
    };
    for (const DrawVertex& vertex : vertices) sumAt(vertex.Position) += vertex.Normal;
    for (DrawVertex& vertex : vertices) {
        const Vector3 sum = sumAt(vertex.Position);
        vertex.Outwards = sum / std::max(glm::length(sum), 1e-4f);
    }
}

std::vector<DrawVertex> VerticesOf(const Mesh& mesh) {
    std::vector<DrawVertex> vertices(mesh.Vertices.size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        DrawVertex& vertex = vertices[i];
        vertex.Position = mesh.Vertices[i];
        if (i < mesh.Normals.size()) vertex.Normal = mesh.Normals[i];
        if (i < mesh.Uvs.size()) vertex.Uv = mesh.Uvs[i];
        if (i < mesh.Colors.size()) vertex.SetColor(mesh.Colors[i]);
        vertex.Shares = {ShareAt(mesh.SideShares, i), ShareAt(mesh.GlowShares, i)};
    }
    if (!mesh.Normals.empty()) FindOutwards(vertices);
    return vertices;
}

}  // namespace

Geometry::Geometry() {
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_corners);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    GLuint location = 0;
    AddInput(location, 3, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Position));
    AddInput(location, 3, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Normal));
    AddInput(location, 3, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Outwards));
    AddInput(location, 2, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Uv));
    AddInput(location, 4, GL_UNSIGNED_BYTE, sizeof(DrawVertex), offsetof(DrawVertex, Color));
    AddInput(location, 4, GL_UNSIGNED_BYTE, sizeof(DrawVertex), offsetof(DrawVertex, Shares));

    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    for (std::size_t offset = 0; offset < sizeof(DrawInstance); offset += sizeof(Vector4)) {
        glVertexAttribDivisor(location, 1);
        AddInput(location, 4, GL_FLOAT, sizeof(DrawInstance), offset);
    }
}

void Geometry::Set(std::span<const DrawVertex> vertices, std::span<const std::uint16_t> corners) {
    if (std::ranges::any_of(corners, [&](std::size_t corner) { return corner >= vertices.size(); })) {
        throw ArgumentException("The triangles refer to vertices that are not there");
    }
    m_vertexCount = static_cast<int>(vertices.size());
    m_cornerCount = static_cast<int>(corners.size());
    const GLenum use = corners.empty() ? GL_STREAM_DRAW : GL_STATIC_DRAW;
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), use);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size_bytes()), corners.data(), use);
}

void Geometry::Draw(std::span<const DrawInstance> instances) const {
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size_bytes()), instances.data(),
                 GL_STREAM_DRAW);
    const auto count = static_cast<GLsizei>(instances.size());
    if (m_cornerCount > 0) {
        glDrawElementsInstanced(GL_TRIANGLES, m_cornerCount, GL_UNSIGNED_SHORT, nullptr, count);
    } else {
        glDrawArraysInstanced(GL_TRIANGLES, 0, m_vertexCount, count);
    }
}

void UploadPicture(const Picture& picture) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width(), picture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture.Row(0));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_BLUE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_RED);
}

const Geometry& Uploads::Of(const std::shared_ptr<const Mesh>& mesh) {
    Copy<Geometry>& copy = m_meshes[mesh.get()];
    if (copy.Follow(mesh)) copy.Value.Set(VerticesOf(*mesh), mesh->Triangles);
    return copy.Value;
}

void Uploads::Bind(const Texture& picture) {
    Copy<TextureObject>& copy = m_textures[picture.get()];
    glBindTexture(GL_TEXTURE_2D, copy.Value);
    if (!copy.Follow(picture)) return;
    UploadPicture(*picture);
    glGenerateMipmap(GL_TEXTURE_2D);
    SetSampling(GL_LINEAR, GL_LINEAR_MIPMAP_NEAREST, GL_REPEAT);
}

void Uploads::Bind(const std::shared_ptr<const DataTexture>& texture) {
    Copy<TextureObject>& copy = m_textures[texture.get()];
    glBindTexture(GL_TEXTURE_2D, copy.Value);
    if (!copy.Follow(texture)) return;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture->Width(), texture->Height(), 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, texture->Texels().data());
    const GLint filter = texture->IsSmooth ? GL_LINEAR : GL_NEAREST;
    SetSampling(filter, filter, texture->Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

void Uploads::Sweep() {
    const auto isOrphan = [](const auto& entry) { return entry.second.Original.expired(); };
    std::erase_if(m_meshes, isOrphan);
    std::erase_if(m_textures, isOrphan);
}

}  // namespace zarn::gl
