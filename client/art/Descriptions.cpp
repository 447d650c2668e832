#include "client/art/Descriptions.h"

#include <nlohmann/json.hpp>

#include "platform/device/Files.h"
#include "platform/scene/DataFields.h"

namespace zarn::art {
namespace {

using Json = DataFields::Json;

/// Hands each member of a JSON object to `read`; a failure is told with the member's name.
template <class Read>
void ForEachMember(const Json* object, const Read& read) {
    if (!object) return;
    for (const auto& member : object->items()) {
        DataFields::Within(member.key(), [&] { read(member.key(), member.value()); });
    }
}

template <class T>
void Define(ByName<T>& table, const std::string& name, T value) {
    if (!table.emplace(name, std::move(value)).second) throw FormatException("The name is taken");
}

Color ReadColor(const Json& json) {
    const std::optional<Color> color = ParseColor(json.get<std::string>());
    if (!color) throw FormatException("A colour looks like #rrggbb");
    return *color;
}

MotionDescription::Track ReadTrack(const std::string& what, const std::string& keys) {
    static const ByName<AnimationTrack::Property> kProperties = {{"at", AnimationTrack::Property::Position},
                                                                 {"turn", AnimationTrack::Property::Rotation},
                                                                 {"scale", AnimationTrack::Property::Scale}};
    Words name(what);
    MotionDescription::Track track{std::string(name.Word()), Lookup(kProperties, name.Word(), "way to move")};
    Words numbers(keys);
    do track.Keys.push_back(numbers.Three());
    while (!numbers.IsAtEnd());
    return track;
}

MotionDescription ReadMotion(const Json& json) {
    MotionDescription motion;
    ForEachMember(&json, [&](const std::string& name, const Json& value) {
        if (name == "Once" || name == "Loop") {
            motion.Length = value.get<float>();
            motion.Loops = name == "Loop";
        } else if (name == "Events") {
            for (const auto& [function, time] : value.items())
                motion.Events.push_back({time.get<float>(), function});
        } else {
            motion.Tracks.push_back(ReadTrack(name, value.get<std::string>()));
        }
    });
    return motion;
}

/// A joint that is there already only gets its new place.
void ReadJoint(ModelDescription& model, const std::string& path, const std::string& line) {
    JointDescription joint{path};
    for (Words words(line); !words.IsAtEnd();) {
        if (joint.Rest.Take(words)) continue;
        if (!words.Take("fixed")) throw FormatException(fmt::format("A joint cannot be '{}'", words.Word()));
        joint.IsFixed = true;
    }
    const auto known = std::ranges::find(model.Joints, joint.Name(), &JointDescription::Name);
    if (known != model.Joints.end()) {
        known->Rest = joint.Rest;
        return;
    }
    const auto parent = std::ranges::find(model.Joints, joint.ParentPath(), &JointDescription::Path);
    if (!joint.ParentPath().empty() && (parent == model.Joints.end() || parent->IsFixed)) {
        throw FormatException("Its parent must come before it, and must not be fixed");
    }
    model.Joints.push_back(std::move(joint));
}

class Reader {
 public:
    void AddFile(const std::filesystem::path& path) {
        const std::string file = path.filename();
        DataFields::Within(file, [&] {
            DataFields::ReadAll(Json::parse(ReadFile(path).value_or("")),
                                [&](DataFields& data) { AddAll(file, data); });
        });
    }

    Descriptions Finish() && {
        for (const auto& [name, unread] : m_unread) ModelNamed(name, 0);
        return std::move(m_read);
    }

 private:
    struct UnreadModel {
        std::string File;
        bool IsPlan;
        Json Fields;
    };
    static constexpr int kLongestLineage = 16;

    void AddAll(const std::string& file, DataFields& data) {
        ForEachMember(data.Take("Palette"),
                      [&](auto& name, auto& json) { Define(m_read.Palette, name, ReadColor(json)); });
        ForEachMember(data.Take("Biomes"), [&](auto& name, const Json& json) {
            Define(m_read.Biomes, name, json.get<ByName<std::string>>());
        });
        ForEachMember(data.Take("Pieces"),
                      [&](auto& name, const Json& json) { Define(m_read.Pieces, name, json.get<Lines>()); });
        ForEachMember(data.Take("Scenes"),
                      [&](auto& name, const Json& json) { Define(m_read.Scenes, name, json.get<Lines>()); });
        ForEachMember(data.Take("Motions"),
                      [&](auto& name, auto& json) { Define(m_read.Motions, name, ReadMotion(json)); });
        ForEachMember(data.Take("Plans"),
                      [&](auto& name, auto& json) { Define(m_unread, name, {file, true, json}); });
        ForEachMember(data.Take("Models"),
                      [&](auto& name, auto& json) { Define(m_unread, name, {file, false, json}); });
    }

    const ModelDescription& ModelNamed(const std::string& name, int depth) {
        if (const auto known = m_read.Models.find(name); known != m_read.Models.end()) return known->second;
        if (depth > kLongestLineage) throw FormatException("The model is like itself");
        const UnreadModel& unread = Lookup(m_unread, name, "model");
        ModelDescription model;
        DataFields::Within(unread.File + ": " + name, [&] {
            if (unread.Fields.contains("Like"))
                model = ModelNamed(unread.Fields["Like"].get<std::string>(), depth + 1);
            DataFields::ReadAll(unread.Fields, [&](DataFields& data) { Change(model, data); });
        });
        model.File = unread.File;
        model.IsPlan = unread.IsPlan;
        return m_read.Models[name] = std::move(model);
    }

    static void Change(ModelDescription& model, DataFields& data) {
        data.Take("Like");
        data("Scale", model.Scale);
        data("Shader", model.Shader);
        ForEachMember(data.Take("Colors"),
                      [&](auto& name, const Json& other) { model.Colors[name] = other; });
        ForEachMember(data.Take("Clips"),
                      [&](auto& name, const Json& motion) { model.Clips[name] = motion; });
        ForEachMember(data.Take("Joints"),
                      [&](auto& path, const Json& line) { ReadJoint(model, path, line); });
        for (JointDescription& joint : model.Joints) {
            const Lines added = data.Get<Lines>(joint.Name()).value_or(Lines());
            joint.Shapes.insert(joint.Shapes.end(), added.begin(), added.end());
        }
    }

    Descriptions m_read;
    ByName<UnreadModel> m_unread;
};

}  // namespace

std::string_view JointDescription::ParentPath() const {
    const std::size_t end = Path.rfind('/');
    return std::string_view(Path).substr(0, end == std::string::npos ? 0 : end);
}

const JointDescription* ModelDescription::FindJoint(std::string_view name) const {
    const auto found = std::ranges::find(Joints, name, &JointDescription::Name);
    return found == Joints.end() ? nullptr : &*found;
}

const ByName<std::string>& Descriptions::ColorsIn(std::string_view biome) const {
    static const ByName<std::string> kNone;
    const auto found = Biomes.find(biome);
    return found == Biomes.end() ? kNone : found->second;
}

Descriptions Descriptions::Read(const std::filesystem::path& folder) {
    Reader reader;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".json") reader.AddFile(entry.path());
    }
    return std::move(reader).Finish();
}

}  // namespace zarn::art
