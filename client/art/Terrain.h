#pragma once
#include <memory>

#include "client/art/Landscape.h"
#include "platform/draw/Picture.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class Light;
class Material;
}  // namespace zarn

namespace zarn::art {

inline constexpr int kWaterLayer = 4, kTerrainLayer = 12, kTreeLayer = 23, kRiverLayer = 24;
/// Of the tufts, flowers and pebbles, which make way for buildings. Their material is named "Litter".
inline constexpr const char* kCleanableTag = "Cleanable";

/// Cells of land around the map, for the eye alone: wherever the camera goes, the world goes on. Tests that
/// draw no pictures do without.
inline int CellsBeyond = 24;

/// What the battle's weather changes.
struct TerrainParts {
    Light& Sun;
    std::shared_ptr<Material> Water, Foliage;
};

/// Gives the object the map's ground, water, rocks and bushes, the colliders of its surface, and a sun. A
/// cell is a square of size 1 in x and z. Trees come and go, so they are objects of their own.
TerrainParts MakeTerrain(SceneObject& object, const Landscape& land);

/// The models of trees. Each has a "Crown" and, for when it is felled, a "Stump".
inline constexpr const char* kTreeModels[] = {"Fir", "Oak", "Birch"};
/// Puts the tree of that cell below the parent.
SceneObject& MakeTree(Transform& parent, const Landscape& land, int x, int y);

/// The map from above, with its first row at the bottom.
std::shared_ptr<Picture> DrawMinimap(const Landscape& land);

}  // namespace zarn::art
