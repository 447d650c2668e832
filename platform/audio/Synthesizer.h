#pragma once
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <vector>

#include "platform/audio/Mixer.h"
#include "platform/values/Enum.h"

namespace zarn {

ENUM(Timbre, Sine, Flute, Horn, Strings, Harp, Bell, Metal, Noise)

/// A value that slides, in even musical steps, while a note lasts.
struct Glide {
    float From = 0, To = 0;
};

/// One instrument of a made sound and what it plays. Times are seconds, pitches hertz.
struct SoundLayer {
    struct Note {
        float At = 0;
        Glide Pitch;
    };

    Timbre Voice = Timbre::Sine;
    std::vector<Note> Notes;
    float Length = 0.2f;    // of each note
    float Attack = 0.004f;  // until it is loudest
    float Decay = 4;        // how fast it dies down meanwhile; 0 holds it
    float Gain = 1;
    float Pan = 0;  // -1 is left
    Glide Lowpass;  // 0: none
    float Highpass = 0;
    float Vibrato = 0;  // as a share of the pitch
};

/// Says how a sound is made of tones and noise; README.md has the form in a bank.
struct SoundRecipe {
    std::vector<SoundLayer> Layers;
    float Peak = 0.4f;  // the loudest sample
    float Room = 0;     // how much of it comes back as echoes
    float Loop = 0;     // it lasts exactly so long, and what rings on is heard at its beginning
    int Take = 0;       // takes differ a little in pitch, and in their noise

    /// Throws FormatException, or the JSON library's exception.
    static SoundRecipe Read(const nlohmann::json& data);
    /// Always gives the same samples.
    std::shared_ptr<const Sound> Render() const;
    /// Silence of the same length, which takes no time to make.
    std::shared_ptr<const Sound> RenderSilence() const;
};

}  // namespace zarn
