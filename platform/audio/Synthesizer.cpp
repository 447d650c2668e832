/*
 * Computes the samples of a recipe as interleaved left and right floats. Render sizes the buffer,
 * has AddLayer mix in each layer's notes, adds echoes and scales the result to the recipe's peak.
 * A note is made in mono by PlayNote: partials or noise first, then filters, then the envelope,
 * then its gain. Pitch, filter and envelope are worked out once per block of samples, while the
 * oscillator and filter states run on across blocks so that no jump is heard. The noise comes from
 * seeds derived from Take and the layer's place, which makes the result repeatable.
 */
#include "platform/audio/Synthesizer.h"

#include <array>
#include <cmath>
#include <map>
#include <numbers>

namespace zarn {
namespace {

using Samples = std::vector<float>;

constexpr float kRate = Sound::kRate;
constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr int kBlock = 32;  // samples that share their pitch and their filter
constexpr float kVibratoRate = 5.5f;
constexpr float kReleaseShare = 0.3f;  // every note fades to nothing in its last part, so none clicks
constexpr std::array kTakePitches{1.0f, 1.06f, 0.94f, 1.12f};

struct Partial {
    float Ratio, Gain, Damping;  // Damping: how much sooner than the note it dies
};

struct Echo {
    float Delay, Left, Right;
};
// Has to stay sorted by delay, because LengthOf takes the last entry for the longest. Left and
// Right are multiplied by the recipe's Room.
constexpr std::array<Echo, 5> kEchoes{{{0.043f, 0.6f, 0.2f},
                                       {0.079f, 0.2f, 0.5f},
                                       {0.137f, 0.4f, 0.15f},
                                       {0.211f, 0.1f, 0.3f},
                                       {0.307f, 0.15f, 0.1f}}};

std::vector<Partial> PartialsOf(Timbre voice) {
    switch (voice) {
        case Timbre::Flute:
            return {{1, 1, 0}, {2, 0.22f, 0.5f}, {3, 0.08f, 1}};
        case Timbre::Horn:
            return {{1, 1, 0}, {2, 0.7f, 0.2f}, {3, 0.45f, 0.6f}, {4, 0.25f, 1}, {5, 0.12f, 1.5f}};
        case Timbre::Strings:
            // The first two lie so close together that they beat: at 440 Hz they are 1.76 Hz
            // apart, which gives a slow swell.
            return {{1, 0.6f, 0}, {1.004f, 0.4f, 0}, {1.997f, 0.35f, 0}, {3.005f, 0.16f, 0}};
        case Timbre::Harp:
            return {{1, 1, 0}, {2, 0.45f, 3}, {3, 0.22f, 6}, {4, 0.1f, 10}};
        case Timbre::Bell:
            return {{1, 1, 0}, {2.01f, 0.35f, 2}, {2.76f, 0.2f, 5}, {5.4f, 0.06f, 12}};
        case Timbre::Metal:
            return {{1, 1, 0}, {1.47f, 0.7f, 1}, {2.09f, 0.55f, 3}, {2.56f, 0.4f, 4}, {3.9f, 0.25f, 8}};
        default:
            return {{1, 1, 0}};
    }
}

int CountOf(float seconds) { return static_cast<int>(std::lround(seconds * kRate)); }

// Equal shares give equal ratios: from 220 to 880 the middle is 440, not 550. A ratio needs two
// positive ends, so with a zero at either end the value stays at From.
float Along(Glide glide, float share) {
    if (glide.From <= 0 || glide.To <= 0) return glide.From;
    return glide.From * std::pow(glide.To / glide.From, share);
}

// The coefficient of a one-pole low-pass filter: the part of the distance to the input that it
// covers in one sample. It is 0 for a cutoff of 0 and stays below 1, so the filter cannot
// overshoot.
float Smoothing(float cutoff) { return 1 - std::exp(-kTurn * cutoff / kRate); }

/// Calls `work(first, last, share)` for each block; the share says how much of the note has passed.
void ForEachBlock(Samples& note, auto work) {
    for (std::size_t first = 0; first < note.size(); first += kBlock) {
        // The last block may be shorter than the others. The share belongs to the block's first
        // sample, so it starts at 0 and does not reach 1.
        work(note.data() + first, note.data() + std::min(first + kBlock, note.size()),
             static_cast<float>(first) / static_cast<float>(note.size()));
    }
}

/// A point that turns on a circle gives the sine without calling it for every sample.
void AddPartial(Samples& note, const SoundLayer& layer, Glide pitch, Partial partial) {
    // The point outlives the blocks, so a change of frequency alters the speed of the turn but not
    // the phase. Starting with y at 0 lets the partial begin without a step.
    float x = 1, y = 0;
    ForEachBlock(note, [&](float* sample, const float* last, float share) {
        const float waver = 1 + layer.Vibrato * std::sin(kTurn * kVibratoRate * share * layer.Length);
        const float frequency = Along(pitch, share) * partial.Ratio * waver;
        // Half the sample rate is the highest frequency that samples can hold; above it a false
        // lower tone would be heard. A pitch of kRate / 4 thus loses its partial of ratio 2. The
        // return leaves out this block only, and a falling glide can bring the partial back.
        if (frequency >= kRate / 2) return;
        const float cos = std::cos(kTurn * frequency / kRate), sin = std::sin(kTurn * frequency / kRate);
        // Rounding slowly moves the point off its circle; dividing by its distance from the centre
        // keeps the loudness right.
        const float gain = partial.Gain * std::exp(-partial.Damping * share) / std::hypot(x, y);
        for (; sample != last; ++sample) {
            *sample += y * gain;
            const float turned = x * cos - y * sin;
            y = x * sin + y * cos;
            x = turned;
        }
    });
}

void FillWithNoise(Samples& note, std::uint32_t seed) {
    for (float& sample : note) {
        // Unsigned overflow is meant: it is the modulus of this linear congruential generator.
        // Read as signed and divided by 2^31, the number lies between -1 and 1.
        seed = seed * 1664525u + 1013904223u;
        sample = static_cast<float>(static_cast<std::int32_t>(seed)) / 0x1p31f;
    }
}

void CutAbove(Samples& note, Glide cutoff) {
    float once = 0, twice = 0;
    ForEachBlock(note, [&](float* sample, const float* last, float share) {
        const float smoothing = Smoothing(Along(cutoff, share));
        for (; sample != last; ++sample) {
            // Two equal low-pass filters in a row, the second fed by the first, cut twice as
            // steeply as one.
            once += smoothing * (*sample - once);
            *sample = twice += smoothing * (once - twice);
        }
    });
}

void CutBelow(Samples& note, float cutoff) {
    const float smoothing = Smoothing(cutoff);
    float low = 0;
    // Reads from the right: low follows the sample first, then what it holds is taken away, which
    // leaves the part above the cutoff.
    for (float& sample : note) sample -= low += smoothing * (sample - low);
}

void ScaleTo(Samples& samples, float peak) {
    float loudest = 0;
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    // Silence, such as a tone of 0 Hz, has no loudest sample to divide by and stays as it is.
    if (loudest == 0) return;
    for (float& sample : samples) sample *= peak / loudest;
}

void Shape(Samples& note, const SoundLayer& layer) {
    const auto level = [&layer](float share) {
        // An attack of 0 counts as one sample, which avoids a division by zero.
        const float rise = std::min(share * layer.Length / std::max(layer.Attack, 1 / kRate), 1.0f);
        // Decay works on the share of the note, not on seconds: with 4 any note has fallen to
        // e^-4, about 0.02, at its end. The fade starts at a share of 0.7 and is at one half at
        // 0.85. The clamp holds it at 0 where the last block looks past the end.
        return rise * std::exp(-layer.Decay * share) * std::clamp((1 - share) / kReleaseShare, 0.0f, 1.0f);
    };
    const float blockShare = kBlock / static_cast<float>(note.size());
    ForEachBlock(note, [&](float* sample, const float* last, float share) {
        const float from = level(share), slope = (level(share + blockShare) - from) / kBlock;
        for (float now = from; sample != last; ++sample, now += slope) *sample *= now;
    });
}

Samples PlayNote(const SoundLayer& layer, Glide pitch, std::uint32_t seed) {
    Samples note(static_cast<std::size_t>(CountOf(layer.Length)));
    if (layer.Voice == Timbre::Noise) {
        FillWithNoise(note, seed);
    } else {
        for (const Partial& partial : PartialsOf(layer.Voice)) AddPartial(note, layer, pitch, partial);
    }
    if (layer.Lowpass.From > 0) CutAbove(note, layer.Lowpass);
    if (layer.Highpass > 0) CutBelow(note, layer.Highpass);
    Shape(note, layer);
    // Scaling comes last, so Gain is the note's peak however many partials it has and however much
    // the filters took away.
    ScaleTo(note, layer.Gain);
    return note;
}

/// Adds every `stride`th sample to both sides; what passes the end goes on at the beginning.
void AddTo(Samples& pairs, float at, const Samples& samples, std::size_t stride, float left, float right) {
    float *const begin = pairs.data(), *const end = begin + pairs.size();
    // Counts floats, two to a frame, and starts inside the buffer even when the time lies past its
    // end. In a loop of 100 frames a note at frame 98 fills 98 and 99 and goes on at 0. The buffer
    // must not be empty.
    float* place = begin + static_cast<std::size_t>(CountOf(at)) * 2 % pairs.size();
    const float* const source = samples.data();
    for (std::size_t i = 0, count = samples.size(); i < count; i += stride) {
        place[0] += source[i] * left;
        // With a stride of 1 this is the same mono sample as on the left; with 2 it is the right
        // one of a pair.
        place[1] += source[i + stride - 1] * right;
        place += 2;
        if (place == end) place = begin;
    }
}

float LengthOf(const SoundRecipe& recipe) {
    if (recipe.Loop > 0) return recipe.Loop;
    float end = 0;
    for (const SoundLayer& layer : recipe.Layers) {
        for (const SoundLayer::Note& note : layer.Notes) end = std::max(end, note.At + layer.Length);
    }
    return recipe.Room > 0 ? end + kEchoes.back().Delay : end;
}

// At least one frame, even for a recipe without notes, because AddTo divides by the size of the
// buffer.
int FrameCountOf(const SoundRecipe& recipe) { return std::max(CountOf(LengthOf(recipe)), 1); }

void AddLayer(Samples& pairs, const SoundLayer& layer, float detune, std::uint32_t seed) {
    std::map<float, Samples> played;  // by pitch: a tune has few different notes
    for (const auto& [at, pitch] : layer.Notes) {
        const auto [note, isNew] = played.try_emplace(pitch.From);
        // Both ends are detuned by the same factor, so a glide keeps its interval.
        if (isNew) note->second = PlayNote(layer, {pitch.From * detune, pitch.To * detune}, seed);
        // In the middle both sides get the full level, and panning only lowers the far side: 0.5
        // gives 0.5 on the left and 1 on the right.
        AddTo(pairs, at, note->second, 1, std::min(1 - layer.Pan, 1.0f), std::min(1 + layer.Pan, 1.0f));
    }
}

}  // namespace

std::shared_ptr<const Sound> SoundRecipe::Render() const {
    auto sound = std::make_shared<Sound>();
    Samples& pairs = sound->Samples;
    pairs.resize(static_cast<std::size_t>(FrameCountOf(*this)) * 2);
    // Numbers the layers on through the takes: with three layers take 0 uses 1 to 3 and take 1
    // uses 4 to 6, so they do not share their noise. The pitches repeat after four takes, but the
    // noise does not.
    auto seed = static_cast<std::uint32_t>(Take * Layers.size());
    for (const SoundLayer& layer : Layers)
        AddLayer(pairs, layer, kTakePitches[Take % kTakePitches.size()], ++seed * 2654435761u);
    if (Room > 0) {
        // The echoes are made from a copy, since AddTo would otherwise read samples that it had
        // already changed and echo the echoes.
        const Samples dry = pairs;
        for (const Echo& echo : kEchoes)
            AddTo(pairs, echo.Delay, dry, 2, echo.Left * Room, echo.Right * Room);
    }
    // The sum of layers and echoes can have any height, so the peak is set at the end. The layers'
    // gains therefore count only in relation to each other.
    ScaleTo(pairs, Peak);
    return sound;
}

std::shared_ptr<const Sound> SoundRecipe::RenderSilence() const {
    return std::make_shared<Sound>(Sound{.SilentFrames = FrameCountOf(*this)});
}

}  // namespace zarn
