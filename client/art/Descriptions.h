#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "client/art/Words.h"
#include "platform/animation/AnimationClip.h"

namespace zarn::art {

template <class T>
using ByName = std::map<std::string, T, std::less<>>;
using Lines = std::vector<std::string>;

struct JointDescription {
    std::string Path;  // from the model's root: "Body/Torso/ArmLeft"
    Placing Rest;
    bool IsFixed = false;  // nothing moves it, so its shapes are its parent's
    Lines Shapes;

    std::string_view Name() const { return std::string_view(Path).substr(Path.rfind('/') + 1); }
    std::string_view ParentPath() const;
};

struct ModelDescription {
    std::string File;
    bool IsPlan = false;  // only there for others to be like it
    float Scale = 1;
    std::string Shader;
    std::vector<JointDescription> Joints;  // parents first
    ByName<std::string> Colors;            // names of the palette that stand for others here
    ByName<std::string> Clips;             // the name of a motion for each clip

    const JointDescription* FindJoint(std::string_view name) const;
};

/// A clip for any model that has joints of these names.
struct MotionDescription {
    struct Track {
        std::string Joint;
        AnimationTrack::Property Moves;
        std::vector<Vector3> Keys;  // evenly spread; places and turns count from the joint's rest
    };

    float Length = 1;
    bool Loops = false;
    std::vector<AnimationEvent> Events;
    std::vector<Track> Tracks;
};

/// What the files of content/models say; the README there describes them.
struct Descriptions {
    /// Throws FormatException, which says in which file and where.
    static Descriptions Read(const std::filesystem::path& folder);
    /// None for a biome that no file names.
    const ByName<std::string>& ColorsIn(std::string_view biome) const;

    ByName<Color> Palette;
    ByName<ByName<std::string>> Biomes;  // the colours that stand for others there
    ByName<Lines> Pieces;
    ByName<MotionDescription> Motions;
    ByName<ModelDescription> Models;
    ByName<Lines> Scenes;  // models that are seen together, each with its place
};

/// Throws FormatException where there is none of that name.
template <class T>
const T& Lookup(const ByName<T>& table, std::string_view name, std::string_view what) {
    const auto found = table.find(name);
    if (found == table.end()) throw FormatException(fmt::format("There is no {} '{}'", what, name));
    return found->second;
}

}  // namespace zarn::art
