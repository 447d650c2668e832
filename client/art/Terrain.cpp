/*
 * Builds the scene objects of a map's ground, water, ornaments and trees, and draws its minimap.
 * MakeTerrain walks over the map and a margin around it in chunks; each cell adds its faces to the
 * meshes of its chunk, and the faces inside the map are also gathered for three colliders. Small
 * things that lie on buildable ground become objects of their own, while the rest is merged into
 * the chunks. Colours, shifts and choices are drawn from the cell's position and a purpose, so
 * separate passes over a cell must get the same answers.
 */
#include "client/art/Terrain.h"

#include "client/art/Models.h"
#include "client/art/Sculptor.h"
#include "core/geometry/RectI.h"
#include "platform/physics/Collider.h"
#include "platform/render/Atmosphere.h"
#include "platform/render/Renderer.h"

namespace zarn::art {
namespace {

/// Cells along the side of one mesh: a camera leaves out those that it does not see.
constexpr int kChunkSize = 12;
constexpr float kOpaqueDepth = 0.22f;  // below it the water is all of one colour
constexpr Vector3 kSunAngles{52, 48, 0};

/// What the chances of a cell are drawn for.
enum Purpose { kShade = 10, kPatch, kBare, kOrnament, kShiftX, kShiftY, kTurn, kSize, kSpecies };

/// What lies about, and on which part of the cells of its ground.
struct Ornament {
    Ground On;
    const char* Piece;
    float Share;
};
// The shares of one ground are parts of the same draw and should not add up to more than 1, or the
// last ones lose some of theirs.
constexpr Ornament kOrnaments[] = {
    {Ground::rock, "Crag", 0.45f},       {Ground::rock, "Boulders", 0.55f},  {Ground::undergrowth, "Bush", 1},
    {Ground::grass, "Tuft", 0.05f},      {Ground::grass, "Flowers", 0.012f}, {Ground::meadow, "Tuft", 0.05f},
    {Ground::meadow, "Flowers", 0.025f}, {Ground::road, "Pebbles", 0.06f},   {Ground::sand, "Reeds", 0.08f}};

constexpr Ornament kFarTrees[] = {{Ground::undergrowth, "FarFir", 1}, {Ground::undergrowth, "FarOak", 1}};

constexpr float kOrnamentSpread = 0.25f;

bool IsBeyond(const Landscape& land, int x, int y) {
    return x < 0 || y < 0 || x >= land.Width || y >= land.Height;
}

/// Waters and cliffs run on beyond the map, all else is wooded.
Ground GroundAt(const Landscape& land, int x, int y) {
    // The order of the members of Ground carries meaning here, in IsWalkable and in GroundOfHalf:
    // moving one changes what is wooded, walkable or smoothed.
    const Ground ground = land.GroundAt(x, y);
    return IsBeyond(land, x, y) && ground < Ground::sand ? Ground::undergrowth : ground;
}

const Ornament* OrnamentOf(const Landscape& land, int x, int y) {
    if (IsBeyond(land, x, y) && GroundAt(land, x, y) == Ground::undergrowth)
        return &kFarTrees[Patches(Vector2(x, y), kSpecies) > 0.55f];
    if (land.HasTree(x, y)) return nullptr;
    float chance = Chance(x, y, kOrnament);
    for (const Ornament& ornament : kOrnaments) {
        // The share is taken off only where the ground matches. On rock a chance of 0.6 leaves
        // 0.15 after the crags, and the boulders' 0.55 brings it below zero, so boulders it is. On
        // grass 0.3 stays above zero after both shares and the cell is left empty.
        if (ornament.On == land.GroundAt(x, y) && (chance -= ornament.Share) < 0) return &ornament;
    }
    return nullptr;
}

bool IsWalkable(Ground ground) { return ground < Ground::seabed; }
// Decides between the two ways of showing an ornament: AddLitter takes these grounds,
// Chunk::AddOrnament the others, so none is shown twice.
bool CanBeBuiltOn(Ground ground) { return ground != Ground::rock && ground != Ground::undergrowth; }

Color PaletteColor(const Landscape& land, std::string_view name) {
    const Descriptions& described = Models::Standard().Described();
    const ByName<std::string>& replaced = described.ColorsIn(land.Biome);
    // A biome may put another palette name in the place of this one; names it does not mention are
    // used as they are.
    const auto other = replaced.find(name);
    return Lookup(described.Palette, other == replaced.end() ? name : other->second, "colour");
}

/// What each cell needs of the palette, looked up once for the whole map.
struct Colors {
    explicit Colors(const Landscape& land)
        : Shallows(PaletteColor(land, "shallows")),
          Water(PaletteColor(land, "water")),
          Needles(PaletteColor(land, "needles")) {
        // Filled in the order of the members and read by their value, so Ground has to count from
        // 0 without gaps, and the palette needs a colour for each of its names.
        for (const auto& ground : EnumNames(Ground{}).Members())
            m_grounds.push_back(PaletteColor(land, ground.Name));
    }
    const Color& Of(Ground ground) const { return m_grounds[static_cast<int>(ground)]; }

    const Color Shallows, Water, Needles;

 private:
    std::vector<Color> m_grounds;
};

Color GroundColor(const Colors& colors, Ground ground, int x, int y) {
    Color color = colors.Of(ground);
    if (ground == Ground::grass) {
        // Broad stretches are lush or dry, and here and there the grass is thin. What lies askew to the cells
        // shows no squares.
        const Vector2 askew(x + 0.6f * y, y - 0.6f * x);
        const float dryness = 0.65f * Patches(askew / 2.5f, kPatch) + 0.35f * Patches(Vector2(x, y), kPatch),
                    bareness = 0.6f * Patches(askew / 1.5f, kBare) + 0.4f * Patches(Vector2(x, y), kBare);
        // Grass turns into meadow gradually: a dryness of 0.25 or less leaves it alone, 0.525
        // mixes half and half, and from 0.8 on it is all meadow. Bare ground is laid over that and
        // never covers more than 45 percent.
        color = Mix(color, colors.Of(Ground::meadow), glm::smoothstep(0.25f, 0.8f, dryness));
        color = Mix(color, colors.Of(Ground::road), 0.45f * glm::smoothstep(0.5f, 0.95f, bareness));
    }
    return color;
}

/// No two faces are quite alike.
Color Shaded(const Color& color, int x, int y, int face) {
    // Brightness lies between 0.975 and 1.025. A cell has two faces, 0 and 1, so doubling x keeps
    // them apart from those of the neighbours: cell 3 uses 6 and 7, cell 4 begins at 8.
    const float brightness = 0.975f + 0.05f * Chance(x * 2 + face, y, kShade);
    return color * Color{brightness, brightness, brightness};
}

Placing PlaceIn(const Landscape& land, int x, int y, float spread) {
    // With a spread of 0.25 a thing stands at most 0.125 from the middle of its cell along each
    // axis.
    const Vector2 shift = (Vector2(Chance(x, y, kShiftX), Chance(x, y, kShiftY)) - 0.5f) * spread;
    // The mean height of the four corners, so that things on a slope neither float nor sink much.
    const float height =
        (land.Corner(x, y) + land.Corner(x + 1, y) + land.Corner(x, y + 1) + land.Corner(x + 1, y + 1)).y / 4;
    return {.At = Vector3(x, height, y) + Vector3(0.5f + shift.x, 0, 0.5f + shift.y),
            .Turn = {0, Chance(x, y, kTurn) * 360, 0},
            .Scale = 0.85f + 0.3f * Chance(x, y, kSize)};
}

std::shared_ptr<Mesh> Finished(Mesh mesh) {
    // Done before the mesh is shared, since the bounds tell a camera whether the chunk is in
    // sight.
    mesh.RecalculateBounds();
    return std::make_shared<Mesh>(std::move(mesh));
}

/// The meshes of what lies about, each sculpted once.
class Pieces {
 public:
    explicit Pieces(const Landscape& land) : m_land(land) {}

    const std::shared_ptr<Mesh>& operator[](std::string_view name) {
        std::shared_ptr<Mesh>& mesh = m_meshes[name];
        if (!mesh) {
            Mesh piece;
            const Descriptions& described = Models::Standard().Described();
            // The bare name serves as a whole line, placed at the origin; the place of each copy
            // is applied later.
            Sculptor(described, piece, described.ColorsIn(m_land.Biome)).Add(name, Matrix(1));
            mesh = Finished(std::move(piece));
        }
        return mesh;
    }

 private:
    const Landscape& m_land;
    // The keys do not own their text, so names must outlive the map, as the literals in the
    // ornament tables do. References that were handed out stay valid while more pieces are added.
    std::map<std::string_view, std::shared_ptr<Mesh>> m_meshes;
};

/// The meshes of a square of cells.
class Chunk {
 public:
    Chunk(const Landscape& land, const Colors& colors, Pieces& pieces)
        : m_land(land), m_colors(colors), m_pieces(pieces) {}

    void AddCell(int x, int y) {
        AddGround(x, y);
        AddWater(x, y);
        AddOrnament(x, y);
    }

    Mesh Soil, Water, Ornaments;
    Mesh Sea, River;  // the two parts of the water, for rays

 private:
    // Clockwise as seen from above, as AddFace wants them. Corners are taken modulo 4, so callers
    // may count on past the last.
    static constexpr glm::ivec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

    Vector3 CornerOf(int x, int y, int corner) const {
        return m_land.Corner(x + kCorners[corner % 4].x, y + kCorners[corner % 4].y);
    }

    /// The ground of the half of a cell around that corner. Steps in a border become diagonals.
    Ground GroundOfHalf(int x, int y, int corner) const {
        const glm::ivec2 outwards = kCorners[corner % 4] * 2 - 1;
        const Ground own = GroundAt(m_land, x, y), beside = GroundAt(m_land, x + outwards.x, y);
        // Both neighbours at this corner must have the same ground, and it must come later in
        // Ground than this cell's own. As only the earlier one gives way, two cells along a border
        // never swap their grounds.
        const bool isStep =
            beside == GroundAt(m_land, x, y + outwards.y) && beside > own && beside <= Ground::sand;
        return isStep ? beside : own;
    }

    void AddGround(int x, int y) {
        const Ground own = GroundAt(m_land, x, y);
        const auto cutsStep = [&](int corner) {
            return GroundOfHalf(x, y, corner) != own || GroundOfHalf(x, y, corner + 2) != own;
        };
        // The cell is split into two triangles, around corners 0 and 2 or around 1 and 3. A step
        // in a border decides which; elsewhere the split alternates like a chessboard, so the
        // slopes show no grain. The bit test also works for the negative cells beyond the map.
        const int first = cutsStep(0) ? 0 : cutsStep(1) ? 1 : (x + y) & 1;
        const Color ownColor = GroundColor(m_colors, own, x, y);
        for (const int corner : {first, first + 2}) {
            const Vector3 half[] = {CornerOf(x, y, corner + 3), CornerOf(x, y, corner),
                                    CornerOf(x, y, corner + 1)};
            const Ground ground = GroundOfHalf(x, y, corner);
            const Color color = ground == own ? ownColor : GroundColor(m_colors, ground, x, y);
            AddFace(Soil, half, {Shaded(color, x, y, corner / 2)});
        }
    }

    void AddWater(int x, int y) {
        std::array<Vector3, 4> bed;
        for (int corner = 0; corner < 4; ++corner) bed[corner] = CornerOf(x, y, corner);
        // One corner at or below the water level is enough for a surface over the whole cell; the
        // ground hides it where it rises higher.
        if (std::ranges::all_of(bed, [](Vector3 corner) { return corner.y > Landscape::kWaterLevel; }))
            return;
        std::array<Vector3, 4> surface = bed;
        for (Vector3& corner : surface) corner.y = Landscape::kWaterLevel;
        AddFace(Water, surface, {});
        // Not drawn, only gathered for rays: water over walkable ground counts as river, the rest
        // as sea. The colour of these faces is never used.
        AddFace(IsWalkable(m_land.GroundAt(x, y)) ? River : Sea, surface, {});
        for (int corner = 0; corner < 4; ++corner) {
            const float depth =
                std::clamp((Landscape::kWaterLevel - bed[corner].y) / kOpaqueDepth, 0.0f, 1.0f);
            // Relies on AddFace having just appended four vertices in the order of the bed's
            // corners, which holds as the four never fall together. A bed 0.11 below the surface
            // is at half of kOpaqueDepth and gets the colour midway; a corner above the water gets
            // that of the shallows.
            Water.Colors[Water.Colors.size() - 4 + corner] = Mix(m_colors.Shallows, m_colors.Water, depth);
        }
    }

    void AddOrnament(int x, int y) {
        const Ornament* const ornament = OrnamentOf(m_land, x, y);
        if (!ornament || CanBeBuiltOn(ornament->On)) return;
        // Merged into one mesh, these cannot be removed singly. AddCopy throws if the ornaments of
        // a chunk outgrow 16-bit indices, which limits kChunkSize.
        AddCopy(Ornaments, *m_pieces[ornament->Piece], PlaceIn(m_land, x, y, kOrnamentSpread).ToMatrix());
    }

    const Landscape& m_land;
    const Colors& m_colors;
    Pieces& m_pieces;
};

SceneObject& AddChild(SceneObject& parent, const char* name, int layer) {
    SceneObject& child = SceneObject::Create(name, &parent.GetTransform());
    child.Layer = layer;
    return child;
}

void Show(SceneObject& object, std::shared_ptr<Mesh> mesh, const std::shared_ptr<Material>& material,
          bool castsShadows) {
    object.AddComponent<MeshFilter>().Mesh = std::move(mesh);
    Renderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.SharedMaterials = {material};
    renderer.CastsShadows = castsShadows;
}

void Put(SceneObject& object, const Placing& place) {
    object.GetTransform().SetPosition(place.At);
    object.GetTransform().SetLocalEulerAngles(place.Turn);
    object.GetTransform().SetLocalScale(Vector3(place.Scale));
}

void AddLitter(SceneObject& parent, const Landscape& land, Pieces& pieces) {
    // One material for all of the litter.
    const auto material = std::make_shared<Material>("", "Litter");
    for (int y = 0; y < land.Height; ++y) {
        for (int x = 0; x < land.Width; ++x) {
            const Ornament* const ornament = OrnamentOf(land, x, y);
            if (!ornament || !CanBeBuiltOn(ornament->On)) continue;
            SceneObject& object = AddChild(parent, ornament->Piece, kTerrainLayer);
            // Each piece is an object with this tag, so that it can be found and removed by
            // itself.
            object.Tag = kCleanableTag;
            Put(object, PlaceIn(land, x, y, kOrnamentSpread));
            Show(object, pieces[ornament->Piece], material, true);
        }
    }
}

/// Gathers the triangles of all chunks for one collider.
class Surface {
 public:
    void Append(const Mesh& mesh) {
        // Every chunk counts its vertices from 0, so its corners are shifted by what is already
        // here, and this has to happen before the vertices are added. A full chunk of soil has 12
        // * 12 * 6 = 864 vertices, so corner 0 of a second one becomes 864.
        for (const int corner : mesh.Triangles)
            m_corners.push_back(static_cast<int>(m_vertices.size()) + corner);
        m_vertices.insert(m_vertices.end(), mesh.Vertices.begin(), mesh.Vertices.end());
    }

    void AddTo(SceneObject& parent, const char* name, int layer) && {
        // A map without a sea or a river gets no object for it.
        if (m_corners.empty()) return;
        AddChild(parent, name, layer)
            .AddComponent<MeshCollider>()
            .SetTriangles(std::move(m_vertices), std::move(m_corners));
    }

 private:
    std::vector<Vector3> m_vertices;
    std::vector<int> m_corners;
};

/// Where chunks begin along a side of the map, and where the last one ends.
std::vector<int> ChunkBorders(int length) {
    std::vector<int> borders;
    // The map's far edge is always a border, even if the chunk before it gets narrow: for a length
    // of 40 and a margin of 24 the borders are -24, -12, 0, 12, 24, 36, 40, 52 and 64. The near
    // edge is one only while CellsBeyond is a multiple of kChunkSize.
    for (int at = -CellsBeyond; at < length; at += kChunkSize) borders.push_back(at);
    for (int at = length; at <= length + CellsBeyond; at += kChunkSize) borders.push_back(at);
    return borders;
}

void ForEachChunk(const Landscape& land, const auto& action) {
    const std::vector<int> columns = ChunkBorders(land.Width), rows = ChunkBorders(land.Height);
    for (std::size_t row = 1; row < rows.size(); ++row) {
        for (std::size_t column = 1; column < columns.size(); ++column) {
            const int x = columns[column - 1], y = rows[row - 1];
            // The first cell speaks for the whole chunk, which is right as long as no chunk lies
            // across the edge of the map.
            action(RectI{x, y, columns[column] - x, rows[row] - y}, IsBeyond(land, x, y));
        }
    }
}

Light& AddSun(SceneObject& parent, const Landscape& land) {
    SceneObject& object = AddChild(parent, "Sun", kTerrainLayer);
    object.Tag = "MainLight";
    object.GetTransform().SetLocalEulerAngles(kSunAngles);
    Light& sun = object.AddComponent<Light>();
    sun.Color = PaletteColor(land, "sunlight");
    sun.Intensity = 0.64f;
    sun.CastsShadows = true;
    sun.ShadowStrength = 0.85f;
    return sun;
}

}  // namespace

TerrainParts MakeTerrain(SceneObject& object, const Landscape& land) {
    Models& models = Models::Standard();
    const TerrainParts parts{AddSun(object, land), models.MaterialOf("Water"), models.MaterialOf("Foliage")};
    parts.Water->SetFloat("_DistortionPower", 1);
    parts.Water->RenderQueue = Material::kUsualQueue - 1;  // what fades or is marked on it comes after it

    const Colors colors(land);
    Pieces pieces(land);
    Surface soil, sea, river;
    ForEachChunk(land, [&](const RectI& cells, bool isBeyond) {
        Chunk chunk(land, colors, pieces);
        for (int y = cells.YMin(); y < cells.YMax(); ++y) {
            for (int x = cells.XMin(); x < cells.XMax(); ++x) chunk.AddCell(x, y);
        }
        // Must come before the soil is moved into its object below. What lies beyond the map gets
        // no colliders, so rays do not hit it.
        if (!isBeyond) {
            soil.Append(chunk.Soil);
            sea.Append(chunk.Sea);
            river.Append(chunk.River);
        }
        Show(AddChild(object, "land soil", kTerrainLayer), Finished(std::move(chunk.Soil)),
             models.MaterialOf(""), false);
        Show(AddChild(object, "land ornaments", kTerrainLayer), Finished(std::move(chunk.Ornaments)),
             models.MaterialOf(""), !isBeyond);
        Show(AddChild(object, "land water", kWaterLayer), Finished(std::move(chunk.Water)), parts.Water,
             false);
    });
    AddLitter(AddChild(object, "Litter", kTerrainLayer), land, pieces);
    // The colliders wait until all chunks have been gathered.
    std::move(soil).AddTo(object, "Surface", kTerrainLayer);
    std::move(sea).AddTo(object, "Sea", kWaterLayer);
    std::move(river).AddTo(object, "River", kRiverLayer);
    return parts;
}

SceneObject& MakeTree(Transform& parent, const Landscape& land, int x, int y) {
    // Woods are mostly of one kind, with others strewn in.
    const float species = 0.7f * Patches(Vector2(x, y), kSpecies) + 0.3f * Chance(x, y, kSpecies);
    SceneObject& tree = AddChild(parent.Object(), "Tree", kTreeLayer);
    // With patches at 0.6, a chance of 0.2 gives 0.48 and the first model, 0.5 gives 0.57 and the
    // second, and 1 gives 0.72 and the third.
    Models::Standard().Dress(tree, kTreeModels[species < 0.5f ? 0 : species < 0.7f ? 1 : 2], land.Biome);
    Put(tree, PlaceIn(land, x, y, 0.3f));
    return tree;
}

std::shared_ptr<Picture> DrawMinimap(const Landscape& land) {
    constexpr int kPixelsInCell = 2;
    const Colors colors(land);
    const auto picture = std::make_shared<Picture>(land.Width * kPixelsInCell, land.Height * kPixelsInCell);
    for (int y = 0; y < land.Height; ++y) {
        // The picture's rows run against y: on a map 64 cells high, y = 0 fills rows 126 and 127.
        const int row = (land.Height - 1 - y) * kPixelsInCell;
        for (int x = 0; x < land.Width; ++x) {
            const Ground ground = land.GroundAt(x, y);
            // A tree hides its ground. The water's colour is made opaque, since there is no bed
            // beneath it here, and the other grounds are tinted by the same functions as the soil,
            // so the minimap shows the same dry and bare stretches.
            const Color color = land.HasTree(x, y) ? colors.Needles
                                : ground == Ground::seabed
                                    ? colors.Water.WithAlpha(1)
                                    : Shaded(GroundColor(colors, ground, x, y), x, y, 0);
            for (int i = 0; i < kPixelsInCell; ++i)
                std::fill_n(picture->Row(row + i) + x * kPixelsInCell, kPixelsInCell, ToPixel(color));
        }
    }
    return picture;
}

}  // namespace zarn::art
