/*
 * Turns the JSON description of a sound into a SoundRecipe and refuses numbers out of range, so
 * that the lengths and frequencies the synthesizer works with are bounded. SoundRecipe::Read goes
 * through the layers, and ReadLayer fills one from its voice, its notes and its numbers, with the
 * struct's own defaults for most of what is left out. Limits are checked in Within, whose error
 * names the field. Take is not read and keeps its default.
 */
#include <cmath>
#include <nlohmann/json.hpp>
#include <sstream>

#include "platform/audio/Synthesizer.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

using nlohmann::json;

constexpr float kLongest = 120;  // seconds
constexpr float kHighest = Sound::kRate / 4;

float Within(float value, float most, std::string_view name) {
    // Put as a negation so that NaN, for which both comparisons are false, is refused too.
    if (!(value >= 0 && value <= most))
        throw FormatException(fmt::format("A sound's {} must be from 0 to {}", name, most));
    return value;
}

float Number(const json& data, const char* name, float otherwise, float most) {
    return Within(data.value(name, otherwise), most, name);
}

Glide ReadGlide(const json& data, const char* name) {
    // A plain number gives both ends the same value, while [220, 440] slides from 220 to 440. An
    // array of one element makes at(1) throw the JSON library's exception.
    const json value = data.value(name, json(0));
    const json &from = value.is_array() ? value.at(0) : value, &to = value.is_array() ? value.at(1) : value;
    return {Within(from, kHighest, name), Within(to, kHighest, name)};
}

/// "A4", "F#3", "Bb2"
float PitchOf(std::string_view note) {
    // The place of a letter is its distance from C in semitones: C is 0, E 4, F 5, A 9.
    constexpr std::string_view kScale = "C D EF G A B";
    constexpr int kConcertA = 57;
    constexpr float kConcertPitch = 440;
    // The size is tested first because front() and back() need a character; "C4++E4" has an empty
    // note in its middle and is refused here.
    const std::size_t step = note.size() < 2 ? std::string_view::npos : kScale.find(note.front());
    const std::string_view sign = note.size() > 2 ? note.substr(1, note.size() - 2) : "";
    if (step == std::string_view::npos || note.back() < '0' || note.back() > '8' ||
        (!sign.empty() && sign != "#" && sign != "b")) {
        throw FormatException(fmt::format("'{}' is no note", note));
    }
    // Counts semitones from C0. A4 is 9 + 48 = 57 and gives 440 Hz; Bb2 is 11 - 1 + 24 = 34, which
    // is 23 semitones lower, about 116.5 Hz.
    const int key = static_cast<int>(step) + (sign == "#") - (sign == "b") + 12 * (note.back() - '0');
    return kConcertPitch * std::exp2(static_cast<float>(key - kConcertA) / 12);
}

/// A word for each step: a note, a chord "C4+E4", "x" for the layer's own pitch, "." for a rest.
std::vector<SoundLayer::Note> ReadNotes(const json& data) {
    const Glide ownPitch = ReadGlide(data, "pitch");
    const float step = Number(data, "step", 0.1f, kLongest);
    float at = Number(data, "at", 0, kLongest);
    std::vector<SoundLayer::Note> notes;
    std::istringstream words(data.value("notes", "x"));
    for (std::string word; words >> word;) {
        // A bar line is for the reader and takes no time.
        if (word == "|") continue;
        // A rest is a chord without notes, so nothing is added but the time still moves on. With a
        // step of 0.5, "C4+E4 . x" puts two notes at 0 and one at 1.
        std::istringstream chord(word == "." ? "" : word);
        for (std::string note; std::getline(chord, note, '+');) {
            const Glide pitch = note == "x" ? ownPitch : Glide{PitchOf(note), PitchOf(note)};
            notes.push_back({Within(at, kLongest, "notes"), pitch});
        }
        at += step;
    }
    return notes;
}

SoundLayer ReadLayer(const json& data) {
    SoundLayer layer;
    const std::string name = data.at("voice");
    const std::optional<Timbre> voice = EnumFromName<Timbre>(name);
    if (!voice) throw FormatException("There is no voice '" + name + "'");
    layer.Voice = *voice;
    layer.Notes = ReadNotes(data);
    layer.Length = Number(data, "length", layer.Length, kLongest);
    // Length has to be read before this, being the limit. The default is checked as well: a length
    // of 0.002 without an attack is refused, since 0.004 is longer.
    layer.Attack = Number(data, "attack", layer.Attack, layer.Length);
    layer.Decay = Number(data, "decay", layer.Decay, 20);
    layer.Gain = Number(data, "gain", layer.Gain, 100);
    // Unlike the other numbers, a pan out of range is pulled to the nearest side instead of
    // refused.
    layer.Pan = std::clamp(data.value("pan", 0.0f), -1.0f, 1.0f);
    layer.Lowpass = ReadGlide(data, "lowpass");
    layer.Highpass = Number(data, "highpass", 0, kHighest);
    layer.Vibrato = Number(data, "vibrato", 0, 0.5f);
    return layer;
}

}  // namespace

SoundRecipe SoundRecipe::Read(const json& data) {
    SoundRecipe recipe;
    for (const json& layer : data.at("layers")) recipe.Layers.push_back(ReadLayer(layer));
    recipe.Peak = Number(data, "peak", recipe.Peak, 1);
    recipe.Room = Number(data, "room", 0, 1);
    recipe.Loop = Number(data, "loop", 0, kLongest);
    return recipe;
}

}  // namespace zarn
