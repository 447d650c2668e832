/*
 * Brings meshes, textures and the data of each picture into OpenGL, and tells it where the vertex
 * shaders find their inputs. Copies of meshes and textures are kept by the address of their
 * original and filled again when its stamp changes; instances, quad vertices and places are sent
 * anew through buffers and textures that take turns. Offsets from Stream::AddBytes go to the Bind
 * methods, which need the stream bound as the array buffer. Filling a Geometry binds another
 * buffer there, so meshes have to be uploaded before Stream::Send.
 */
#include "platform/render/gl/Uploads.h"

#include <bit>
#include <map>

#include "platform/render/gl/Targets.h"

namespace zarn::gl {
namespace {

/// The inputs of Surface.vert. Those of an instance have four numbers each, but for the last one.
enum Input : GLuint { kPosition, kNormal, kOutwards, kUv, kColor, kShares, kFirstOfInstance };
// Counts the groups of four floats before FirstPlace, which must begin at a multiple of 16 bytes.
// Were it at byte 64, there would be four full inputs and FirstPlace would be the fifth.
constexpr GLuint kFullInputsOfInstance = offsetof(DrawInstance, FirstPlace) / sizeof(Vector4);

constexpr int kPlacesInRow = 256;  // as in Surface.vert

/// Says where in the bound buffer an input is found.
void Point(GLuint input, int count, GLenum type, std::size_t stride, std::size_t offset) {
    // Bytes are normalized, so 255 arrives in the shader as 1. The vertex array remembers the
    // array buffer bound at this moment along with the offset.
    glVertexAttribPointer(input, count, type, type != GL_FLOAT, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(offset));
}

void EnableInputs(std::initializer_list<Input> ofVertices) {
    for (const Input input : ofVertices) glEnableVertexAttribArray(input);
    // Runs up to and including the last input, the single number. A divisor of 1 makes these
    // inputs advance once per instance instead of once per vertex.
    for (GLuint i = 0; i <= kFullInputsOfInstance; ++i) {
        glEnableVertexAttribArray(kFirstOfInstance + i);
        glVertexAttribDivisor(kFirstOfInstance + i, 1);
    }
}

// Called before each draw, because a batch's instances may begin at any byte of the stream.
void PointAtInstances(std::size_t at) {
    for (GLuint i = 0; i <= kFullInputsOfInstance; ++i) {
        Point(kFirstOfInstance + i, i < kFullInputsOfInstance ? 4 : 1, GL_FLOAT, sizeof(DrawInstance),
              at + i * sizeof(Vector4));
    }
}

template <class T>
void Fill(GLenum buffer, const std::vector<T>& items) {
    glBufferData(buffer, static_cast<GLsizeiptr>(items.size() * sizeof(T)), items.data(), GL_STATIC_DRAW);
}

// A mesh without shares gets 0 everywhere. Fractions are cut off: 0.5 becomes 127.
std::uint8_t ShareAt(const std::vector<float>& shares, std::size_t index) {
    return index < shares.size() ? static_cast<std::uint8_t>(std::clamp(shares[index], 0.0f, 1.0f) * 255) : 0;
}

std::uint8_t JointAt(const Mesh& mesh, std::size_t index) {
    return index < mesh.Joints.size() ? mesh.Joints[index] : 0;
}

/// For each vertex the number of its place, counted in the order in which they turn up.
std::vector<std::uint16_t> NumberPlaces(const Mesh& mesh) {
    // The joint is part of the key, since vertices that coincide but hang on different joints can
    // move apart.
    std::map<std::tuple<int, float, float, float>, std::uint16_t> known;
    std::vector<std::uint16_t> numbers;
    for (std::size_t i = 0; i < mesh.Vertices.size(); ++i) {
        const Vector3 place = mesh.Vertices[i];
        // The size is taken before the insertion, so a new place gets the next free number and a
        // known one keeps its own. Places A, B, A, C give 0, 1, 0, 2. HullOf relies on this order
        // without gaps.
        numbers.push_back(
            known.try_emplace({JointAt(mesh, i), place.x, place.y, place.z}, known.size()).first->second);
    }
    return numbers;
}

/// Flat faces have vertices of their own, so a hull that followed their normals would tear at every edge.
std::vector<DrawVertex> HullOf(const Mesh& mesh, std::span<const std::uint16_t> places) {
    std::vector<DrawVertex> hull;
    for (std::size_t i = 0; i < places.size(); ++i) {
        // True just when a place turns up for the first time, as its number then equals the count
        // of those before it.
        if (places[i] == hull.size())
            hull.push_back({.Position = mesh.Vertices[i], .Joint = JointAt(mesh, i)});
        if (i < mesh.Normals.size()) hull[places[i]].Outwards += mesh.Normals[i];
    }
    // Normals that cancel out, or are missing, leave a sum near zero; the lower limit prevents a
    // division by zero. A cube's corner with one vertex per face sums to (1, 1, 1) and ends at
    // about 0.58 on each axis.
    for (DrawVertex& vertex : hull) vertex.Outwards /= std::max(glm::length(vertex.Outwards), 1e-4f);
    return hull;
}

// Lists that are shorter than the vertices leave the defaults of DrawVertex. Outwards is not set
// here; MeshCopy::Set takes it from the hull.
std::vector<DrawVertex> VerticesOf(const Mesh& mesh) {
    std::vector<DrawVertex> vertices(mesh.Vertices.size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        DrawVertex& vertex = vertices[i];
        vertex.Position = mesh.Vertices[i];
        if (i < mesh.Normals.size()) vertex.Normal = mesh.Normals[i];
        if (i < mesh.Uvs.size()) vertex.Uv = mesh.Uvs[i];
        if (i < mesh.Colors.size()) vertex.Color = ToBytes(mesh.Colors[i]);
        vertex.SideShare = ShareAt(mesh.SideShares, i);
        vertex.GlowShare = ShareAt(mesh.GlowShares, i);
        vertex.Joint = JointAt(mesh, i);
    }
    return vertices;
}

/// Half of each byte and a quarter of those that lie `reach` before and behind it, where there are both.
void Blur(std::span<const std::uint8_t> from, std::size_t reach, std::uint8_t* to) {
    // Bytes without a neighbour on both sides keep this plain copy. The two ranges must not
    // overlap, since the loop still reads bytes before the one it writes.
    std::ranges::copy(from, to);
    // Adding 2 rounds to the nearest: 0, 255, 255 gives 767 / 4 = 191 in the middle, and an even
    // area stays as it is.
    for (std::size_t i = reach; i + reach < from.size(); ++i)
        to[i] = static_cast<std::uint8_t>((from[i - reach] + 2 * from[i] + from[i + reach] + 2) / 4);
}

std::vector<std::uint8_t> Blurred(const DataTexture& texture) {
    constexpr std::size_t kTexel = sizeof(DataTexture::Texel);
    const std::span bytes(&texture.Texels().data()->R, texture.Texels().size_bytes());
    const std::size_t row = texture.Width() * kTexel;
    std::vector<std::uint8_t> across(bytes.size()), blurred(bytes.size());
    // Each row is blurred by itself, so that its end does not mix with the start of the next. A
    // reach of one texel pairs red with red; the second pass below has a reach of one row and so
    // works vertically.
    for (std::size_t at = 0; at < bytes.size(); at += row) Blur(bytes.subspan(at, row), kTexel, &across[at]);
    Blur(across, row, blurred.data());
    return blurred;
}

}  // namespace

std::size_t Stream::AddBytes(std::span<const std::byte> bytes) {
    m_gathered.insert(m_gathered.end(), bytes.begin(), bytes.end());
    // The offset of the first new byte: 64 bytes and then 48 give 0 and 64. It counts from the
    // start of the buffer that the next Send fills.
    return m_gathered.size() - bytes.size();
}

void Stream::Send() {
    // Brings forward the buffer that was used longest ago; its capacity travels with it.
    std::ranges::rotate(m_turns, m_turns.begin() + 1);
    Turn& turn = m_turns.front();
    glBindBuffer(GL_ARRAY_BUFFER, turn.Bytes);
    if (m_gathered.size() > turn.Capacity) {
        // Room only grows, in powers of two: 5000 bytes reserve 8192, and later pictures up to
        // that size need no new storage.
        turn.Capacity = std::bit_ceil(m_gathered.size());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(turn.Capacity), nullptr, GL_DYNAMIC_DRAW);
    }
    glBufferSubData(GL_ARRAY_BUFFER, 0, std::ssize(m_gathered), m_gathered.data());
    m_gathered.clear();
}

void PlaceTable::Send(std::span<const DrawPlace> places) {
    constexpr int kTexels = std::tuple_size_v<DrawPlace>;
    std::ranges::rotate(m_turns, m_turns.begin() + 1);
    Turn& turn = m_turns.front();
    glBindTexture(GL_TEXTURE_2D, turn.Texels);
    // 600 places make 2 full rows and 88 left over. The table then needs 3 rows and gets 4.
    const int fullRows = static_cast<int>(places.size()) / kPlacesInRow;
    if (fullRows >= turn.Rows) {
        turn.Rows = static_cast<int>(std::bit_ceil(fullRows + 1u));
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kPlacesInRow * kTexels, turn.Rows, 0, GL_RGBA, GL_FLOAT,
                     nullptr);
        // Without this the texture would wait for mipmaps it never gets, and linear filtering
        // would mix the numbers of neighbouring places.
        SetSampling(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    }
    const auto send = [&](int row, int rows, std::size_t width) {
        // An empty rest is skipped, which also avoids indexing one past the last place when the
        // count is a multiple of a row.
        if (rows > 0 && width > 0)
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, row, static_cast<GLsizei>(width) * kTexels, rows, GL_RGBA,
                            GL_FLOAT, &places[row * kPlacesInRow]);
    };
    send(0, fullRows, kPlacesInRow);
    send(fullRows, 1, places.size() % kPlacesInRow);
}

void MeshCopy::Set(const Mesh& mesh) {
    // Checked before either geometry is touched, as the lookup of places below does not check its
    // index.
    if (std::ranges::any_of(mesh.Triangles,
                            [&](std::size_t corner) { return corner >= mesh.Vertices.size(); })) {
        throw ArgumentException("The triangles refer to vertices that are not there");
    }
    const std::vector<std::uint16_t> places = NumberPlaces(mesh);
    const std::vector<DrawVertex> hull = HullOf(mesh, places);
    std::vector<std::uint16_t> corners = mesh.Triangles;
    // The hull keeps the triangles in their order but refers to places, so faces that meet at a
    // corner share one vertex there.
    for (std::uint16_t& corner : corners) corner = places[corner];
    Hull.Set(hull, corners);

    std::vector<DrawVertex> vertices = VerticesOf(mesh);
    // Vertices of the faces at the same place get the same direction, so moving along it opens no
    // gaps between them.
    for (std::size_t i = 0; i < vertices.size(); ++i) vertices[i].Outwards = hull[places[i]].Outwards;
    Faces.Set(vertices, mesh.Triangles);
}

void Geometry::Set(const std::vector<DrawVertex>& vertices, const std::vector<std::uint16_t>& corners) {
    m_vertexCount = static_cast<int>(vertices.size());
    m_triangleCount = static_cast<int>(corners.size() / 3);
    // The layout must be bound first, because it records the corner buffer and the inputs that
    // follow. Those of instances are enabled but point nowhere useful until Bind.
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_corners);
    Fill(GL_ELEMENT_ARRAY_BUFFER, corners);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    Fill(GL_ARRAY_BUFFER, vertices);

    EnableInputs({kPosition, kNormal, kOutwards, kUv, kColor, kShares});
    Point(kPosition, 3, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Position));
    Point(kNormal, 3, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Normal));
    Point(kOutwards, 3, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Outwards));
    Point(kUv, 2, GL_FLOAT, sizeof(DrawVertex), offsetof(DrawVertex, Uv));
    Point(kColor, 4, GL_UNSIGNED_BYTE, sizeof(DrawVertex), offsetof(DrawVertex, Color));
    Point(kShares, 4, GL_UNSIGNED_BYTE, sizeof(DrawVertex), offsetof(DrawVertex, SideShare));
}

void Geometry::Bind(std::size_t instancesAt) const {
    // Binding a layout does not change the array buffer, so the stream is still the one pointed at
    // next.
    glBindVertexArray(m_layout);
    PointAtInstances(instancesAt);
}

// The corner buffer stays recorded in the layout, which lets Bind fill it without binding it
// again.
Quads::Quads() {
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_corners);
    EnableInputs({kPosition, kUv, kColor});
}

void Quads::Bind(std::size_t instanceAt, std::size_t verticesAt, int count) {
    constexpr std::uint32_t kTriangles[] = {0, 1, 2, 0, 2, 3};
    glBindVertexArray(m_layout);
    if (count > m_capacity) {
        // The pattern is the same for all quads, so it is rebuilt only for a larger count, with
        // room to spare: 10 quads reserve 20, or 120 corners. Quad 3 uses 12, 13, 14 and 12, 14,
        // 15.
        m_capacity = 2 * count;
        std::vector<std::uint32_t> corners;
        for (int quad = 0; quad < m_capacity; ++quad) {
            for (const std::uint32_t corner : kTriangles) corners.push_back(4 * quad + corner);
        }
        Fill(GL_ELEMENT_ARRAY_BUFFER, corners);
    }
    Point(kPosition, 3, GL_FLOAT, sizeof(QuadVertex), verticesAt + offsetof(QuadVertex, Position));
    Point(kUv, 2, GL_FLOAT, sizeof(QuadVertex), verticesAt + offsetof(QuadVertex, Uv));
    Point(kColor, 4, GL_UNSIGNED_BYTE, sizeof(QuadVertex), verticesAt + offsetof(QuadVertex, Color));
    PointAtInstances(instanceAt);
}

void UploadPicture(const Picture& picture) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width(), picture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture.Row(0));
    // The bytes go up unconverted with blue where OpenGL expects red, and the exchange happens on
    // reading. It belongs to the texture, so later partial uploads need nothing more.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_BLUE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_RED);
}

const MeshCopy& Uploads::Of(const std::shared_ptr<const Mesh>& mesh) {
    // A new mesh at the address of a dead one is not mistaken for it, since the old weak pointer
    // has expired and Follow asks for a refill. The returned reference holds until Sweep removes
    // the entry.
    Copy<MeshCopy>& copy = m_meshes[mesh.get()];
    if (copy.Follow(mesh)) copy.Value.Set(*mesh);
    return copy.Value;
}

void Uploads::Bind(const Texture& picture) {
    Copy<TextureObject>& copy = m_textures[picture.get()];
    glBindTexture(GL_TEXTURE_2D, copy.Value);
    if (!copy.Follow(picture)) return;
    UploadPicture(*picture);
    // Has to follow every upload, as the smaller levels are computed from the first and the filter
    // below reads them.
    glGenerateMipmap(GL_TEXTURE_2D);
    SetSampling(GL_LINEAR, GL_LINEAR_MIPMAP_NEAREST, GL_REPEAT);
}

void Uploads::BindBlurred(const std::shared_ptr<const DataTexture>& texture) {
    Copy<TextureObject>& copy = m_textures[texture.get()];
    glBindTexture(GL_TEXTURE_2D, copy.Value);
    if (!copy.Follow(texture)) return;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture->Width(), texture->Height(), 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, Blurred(*texture).data());
    // Neither filter uses mipmaps, because only the first level is filled.
    const GLint filter = texture->IsSmooth ? GL_LINEAR : GL_NEAREST;
    SetSampling(filter, filter, texture->Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

void Uploads::Sweep() {
    const auto isOrphan = [](const auto& entry) { return entry.second.Original.expired(); };
    std::erase_if(m_meshes, isOrphan);
    std::erase_if(m_textures, isOrphan);
}

}  // namespace zarn::gl
