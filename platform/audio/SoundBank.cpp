/*
 * Reads a JSON bank into events, sounds with keys of their own, and recipes for sounds that are
 * made. Load sends each event through ReadEvent and, when it has layers, through AddTakes, which
 * puts made sounds into the same list as the files. A name in that list is a made sound when
 * Recipes has it. What fails on the way comes out as an exception that names the bank.
 */
#include "platform/audio/SoundBank.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "platform/audio/Synthesizer.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

using nlohmann::json;

std::string FileBeside(const std::filesystem::path& folder, const std::string& name) {
    const std::filesystem::path file(name);
    // An absolute path would replace the folder when joined to it. Whole parts of the path are
    // compared, so "a/../b.wav" is refused while "a..b.wav" passes.
    if (file.is_absolute() || std::ranges::find(file, "..") != file.end()) {
        throw FormatException("The sound '" + name + "' lies outside of the bank's folder");
    }
    return (folder / file).string();
}

/// An empty one where it is missing.
const json& Member(const json& data, const char* name) {
    // Static, because a reference to it is returned. Otherwise the result points into data, which
    // must outlive it.
    static const json none = json::object();
    // Throws when data is no object, which Load turns into a FormatException.
    const auto& members = data.get_ref<const json::object_t&>();
    const auto found = members.find(name);
    return found == members.end() ? none : found->second;
}

SoundEvent ReadEvent(const std::filesystem::path& folder, const json& data) {
    SoundEvent event;
    // The only member that must be there. The others fall back to a default when missing, but
    // throw when they have the wrong type.
    event.Path = data.at("path");
    event.Id = data.value("id", event.Path);
    event.Group = data.value("group", "");
    for (const std::string name : data.value("sounds", json::array()))
        event.Sounds.push_back(FileBeside(folder, name));
    event.Length = Seconds(data.value("length", 0.0));
    event.Loops = data.value("loops", false);
    event.Range = data.value("range", 0.0f);
    event.Most = data.value("most", 0);
    event.ByLabel = data.value("byLabel", event.ByLabel);
    for (const auto& [name, labels] : Member(data, "parameters").items()) {
        // A null keeps the parameter known but without labels, so that setting it by label answers
        // LabelNotFound.
        event.Parameters[name] =
            labels.is_null() ? std::vector<std::string>() : labels.get<std::vector<std::string>>();
    }
    return event;
}

void AddTakes(SoundBank& bank, SoundEvent& event, const json& data) {
    constexpr int kMostTakes = 4;
    SoundRecipe recipe = SoundRecipe::Read(data);
    // Overrides what ReadEvent took from "loops": with layers, the recipe decides.
    event.Loops = recipe.Loop > 0;
    // The number of takes is held between 1 and 4, so 0 counts as 1 and 9 as 4.
    for (; recipe.Take < std::clamp(data.value("takes", 1), 1, kMostTakes); ++recipe.Take) {
        // The take makes the name unique, as in "door#2", and the same name is the key to its
        // recipe, which differs from its siblings only in Take.
        event.Sounds.push_back(fmt::format("{}#{}", event.Path, recipe.Take));
        bank.Recipes[event.Sounds.back()] = std::make_shared<const SoundRecipe>(recipe);
    }
}

}  // namespace

SoundBank SoundBank::Load(const std::string& file) {
    std::ifstream input(file, std::ios::binary);
    const std::filesystem::path folder = std::filesystem::path(file).parent_path();
    try {
        // A file that could not be opened fails here as well, as empty input is no JSON.
        const json data = json::parse(input);
        SoundBank bank;
        for (const json& described : Member(data, "events")) {
            try {
                SoundEvent event = ReadEvent(folder, described);
                if (described.contains("layers")) AddTakes(bank, event, described);
                bank.Events.push_back(std::make_shared<const SoundEvent>(std::move(event)));
            } catch (const std::exception& failure) {
                // Adds the event's path to the message. This is no json::exception, so it passes
                // the outer handler unchanged; if reading the path itself throws one, that handler
                // takes it.
                throw FormatException(
                    fmt::format("{}: {}: {}", file, described.value("path", "an event"), failure.what()));
            }
        }
        for (const auto& [key, name] : Member(data, "sounds").items()) {
            bank.Sounds[key] = FileBeside(folder, name);
        }
        return bank;
    } catch (const json::exception& failure) {
        throw FormatException("The sound bank '" + file + "' cannot be read: " + failure.what());
    }
}

std::vector<std::string> SoundBank::Files() const {
    std::vector<std::string> files;
    // Sounds that several events share are listed once for each, and made takes appear by name
    // although no file belongs to them.
    for (const auto& event : Events) files.insert(files.end(), event->Sounds.begin(), event->Sounds.end());
    for (const auto& [key, file] : Sounds) files.push_back(file);
    return files;
}

}  // namespace zarn
