/*
 * Renders small recipes written as JSON and checks pitch, timing, peak and refusals, and then how
 * the mixer copes with several loud sounds at once.
 */
#include "platform/audio/Synthesizer.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "platform/values/Exception.h"

namespace zarn {
namespace {

std::shared_ptr<const Sound> Render(std::string_view recipe) {
    return SoundRecipe::Read(nlohmann::json::parse(recipe)).Render();
}

TEST(SynthesizerTest, NotesHaveTheirPitchAndTheirPlace) {
    const auto sound = Render(
        R"({"peak": 0.5, "layers": [{"voice": "Sine", "notes": "A4 . C#3", "step": 1, "length": 1, "decay": 0}]})");
    // Three steps of one second: A4, a rest and C#3, which ends as the third second does.
    ASSERT_EQ(sound->FrameCount(), 3 * Sound::kRate);
    int waves[3] = {};
    for (int i = 1; i < sound->FrameCount(); ++i)
        waves[i / Sound::kRate] += sound->Samples[2 * i - 2] < 0 && sound->Samples[2 * i] > 0;
    EXPECT_NEAR(waves[0], 440, 2);
    EXPECT_EQ(waves[1], 0);
    EXPECT_NEAR(waves[2], 138, 2);
    EXPECT_NEAR(std::ranges::max(sound->Samples), 0.5, 0.01);
}

TEST(SynthesizerTest, ABadRecipeIsRefused) {
    // An unknown voice, a letter outside the scale, a length above the limit and a negative time:
    // each has to fail with FormatException, not with an exception of the JSON library.
    for (const std::string layer : {R"("voice": "Tuba")", R"("voice": "Sine", "notes": "H4")",
                                    R"("voice": "Sine", "length": 1e9)", R"("voice": "Sine", "at": -1)"}) {
        EXPECT_THROW(Render(R"({"layers": [{)" + layer + "}]}"), FormatException) << layer;
    }
}

TEST(SynthesizerTest, ManyLoudSoundsTogetherDoNotClip) {
    const auto sound = Render(R"({"peak": 0.9, "layers": [{"voice": "Horn", "pitch": 220}]})");
    Mixer mixer;
    for (int i = 0; i < 5; ++i) mixer.Play(sound, Seconds(0), false, false);
    std::vector<float> output(sound->Samples.size());
    mixer.Mix(output.data(), sound->FrameCount());
    // Five copies in step would add up to 4.5. Both signs are looked at because the largest sample
    // may be a negative one.
    EXPECT_NEAR(std::max(std::ranges::max(output), -std::ranges::min(output)), 1, 1e-5);
}

}  // namespace
}  // namespace zarn
