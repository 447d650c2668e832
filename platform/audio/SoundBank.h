#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/tasks/Clock.h"

namespace zarn {

struct SoundRecipe;

/// Something that can be heard, as its bank describes it.
struct SoundEvent {
    std::string Id, Path, Group;
    std::vector<std::string> Sounds;  // files or recipes; each play takes the next one
    Seconds Length{0};                // where there is no sound data
    bool Loops = false;
    float Range = 0;  // how far it is heard from its place; 0: everywhere alike
    int Most = 0;     // so many are heard at once; 0: any number
    /// The events that are heard in its place when a parameter has one of these labels.
    std::map<std::string, std::string, std::less<>> ByLabel;
    /// The labels of each parameter; without any it takes numbers.
    std::map<std::string, std::vector<std::string>, std::less<>> Parameters;
};

struct SoundBank {
    std::vector<std::shared_ptr<const SoundEvent>> Events;
    /// Sounds that are asked for by a key of their own.
    std::map<std::string, std::string, std::less<>> Sounds;
    /// The sounds that are made, not read, by the names that they have in their events.
    std::map<std::string, std::shared_ptr<const SoundRecipe>> Recipes;

    /// Throws FormatException when the file is no bank, or leads to files outside of its folder.
    static SoundBank Load(const std::string& file);
    /// Every sound that it names.
    std::vector<std::string> Files() const;
};

}  // namespace zarn
