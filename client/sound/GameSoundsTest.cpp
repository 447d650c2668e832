/*
 * Holds the installed sound banks, the client's sound settings and the standard battle rules
 * against each other. Some tests render recipes or measure their notes for level, length, harmony
 * and repetition. Others walk from the settings or the rules to the sounds meant for them and
 * gather what lacks one in a list before judging it, so that one run can name several gaps. Banks
 * and resources are loaded by the tests that need them, which hand nothing on to one another.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "client/sound/SoundData.h"
#include "client/sound/SoundEventType.h"
#include "platform/audio/SoundBank.h"
#include "platform/audio/Synthesizer.h"
#include "platform/device/Files.h"
#include "platform/scene/DataFields.h"
#include "server/content/Content.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn {
namespace {

// "battle" becomes content/sounds/battle.json below the installation folder, read anew at each
// call. Whoever wants to keep recipes or events must keep the returned bank or copy them.
SoundBank Bank(const std::string& name) {
    return SoundBank::Load(InstallationFolder() / "content/sounds" / (name + ".json"));
}

// Needs at least two samples, as the last check reads from both ends. The checks are expectations
// and not assertions, so one bad sound shows all its faults and the next ones are still examined.
void ExpectClean(const Sound& sound, bool loops) {
    const std::vector<float>& samples = sound.Samples;
    float peak = 0;
    // The sums are doubles because a long loop adds up so many samples that a float would lose the
    // small ones.
    double sum = 0, energy = 0;
    for (const float sample : samples) {
        peak = std::max(peak, std::abs(sample));
        sum += sample;
        energy += sample * sample;
    }
    EXPECT_THAT(peak, testing::AllOf(testing::Gt(0.04f), testing::Lt(0.6f)));
    // Compares the root mean square with the peak. One sample of 0.4 among 10000 silent ones gives
    // 0.004, below the required 0.01, and fails as a click.
    EXPECT_GT(std::sqrt(energy / samples.size()), peak / 40) << "only a click";
    EXPECT_LT(std::abs(sum / samples.size()), 0.02) << "off centre";
    // A 25th of the rate is 40 milliseconds. The upper limit of four seconds holds only for sounds
    // that end by themselves.
    EXPECT_GT(sound.FrameCount(), Sound::kRate / 25);
    if (!loops) EXPECT_LT(sound.FrameCount(), 4 * Sound::kRate);
    EXPECT_NEAR(samples.front(), samples[samples.size() - 2], 0.02) << "cracks at its ends";
}

TEST(GameSoundsTest, EverySoundIsAudibleAndClean) {
    for (const char* name : {"master", "battle", "battle-music", "menu-music"}) {
        const SoundBank bank = Bank(name);
        // Without this an empty bank would pass, since the loop below would have nothing to check.
        ASSERT_FALSE(bank.Recipes.empty());
        for (const auto& [path, recipe] : bank.Recipes) {
            SCOPED_TRACE(path);
            ExpectClean(*recipe->Render(), recipe->Loop > 0);
        }
    }
}

// Times are in the unit of the recipe's loop. Pitch is where the note starts, so a glide counts by
// its first tone alone.
struct LoudNote {
    float Begin, End, Pitch;
};

/// What is heard of it in that time, again and again.
std::vector<LoudNote> TuneOf(const SoundRecipe& recipe, float length) {
    std::vector<LoudNote> tune;
    for (const SoundLayer& layer : recipe.Layers) {
        // Layers of these two timbres count as drums and are left out, so their pitches neither
        // clash with a tune nor tell its chords apart.
        const bool isDrum = layer.Voice == Timbre::Sine || layer.Voice == Timbre::Noise;
        if (isDrum) continue;
        for (const SoundLayer::Note& note : layer.Notes) {
            // Repeats the note once per loop: at 2 in a loop of 8, with a length of 32, it is
            // heard at 2, 10, 18 and 26. The loop must be longer than zero, or the time would
            // never advance. Only the first half of the layer's length counts as loud, and that
            // may reach beyond the given length.
            for (float at = note.At; at < length; at += recipe.Loop)
                tune.push_back({at, at + layer.Length / 2, note.Pitch.From});
        }
    }
    return tune;
}

/// For how long notes are heard together that are a semitone apart, in whichever octaves.
float SecondsOfDiscord(const SoundRecipe& one, const SoundRecipe& other) {
    // The longer loop covers all combinations only if it is a multiple of the shorter one, which
    // the test of the march checks separately.
    const float length = std::max(one.Loop, other.Loop);
    float sum = 0;
    for (const LoudNote& note : TuneOf(one, length)) {
        for (const LoudNote& beside : TuneOf(other, length)) {
            // Twelve times the binary logarithm of the ratio is the distance in semitones, and the
            // remainder drops whole octaves. A distance of 13 becomes 1, and 11 is a semitone
            // short of an octave, so both count as discord.
            const long keys = std::abs(std::lround(12 * std::log2(note.Pitch / beside.Pitch))) % 12;
            if (keys != 1 && keys != 11) continue;
            // Notes from 1 to 2 and from 1.5 to 3 add 0.5. Notes that do not meet would give a
            // negative span, hence the zero. Each pair counts by itself, so two notes against one
            // add twice.
            sum += std::max(0.0f, std::min(note.End, beside.End) - std::max(note.Begin, beside.Begin));
        }
    }
    return sum;
}

TEST(GameSoundsTest, TheMusicOfAFightGoesWithTheMarchBelowIt) {
    const SoundBank bank = Bank("battle-music");
    const SoundRecipe& march = *bank.Recipes.at("event:/music/march#0");
    for (const char* const path : {"event:/music/suspense#0", "event:/music/combat#0"}) {
        const SoundRecipe& tune = *bank.Recipes.at(path);
        // The remainder is the signed distance to the nearest multiple, so a march a hair too
        // short still gives almost zero, where fmod would give almost a whole loop. Loops of 64
        // and 16 pass, 64 and 15 leave 4. A march shorter than the tune fails too.
        EXPECT_NEAR(std::remainder(march.Loop, tune.Loop), 0, 1e-4) << path;
        EXPECT_LT(SecondsOfDiscord(tune, march), 1) << path;
    }
}

/// It goes on for as long as somebody looks around in the menus, or fights.
TEST(GameSoundsTest, TheMusicBelowAllElseDoesNotRepeatItselfWithinAMinute) {
    for (const auto& [bank, path] : {std::pair("menu-music", "event:/music/hall#0"),
                                     std::pair("battle-music", "event:/music/march#0")}) {
        const SoundBank music = Bank(bank);
        const SoundRecipe& recipe = *music.Recipes.at(path);
        std::map<float, std::set<float>> chords;  // what begins together, by its time
        for (const LoudNote& note : TuneOf(recipe, recipe.Loop)) chords[note.Begin].insert(note.Pitch);
        // Keeps the chords in order of time but drops the times, so the same chords in another
        // rhythm still count as a repetition.
        std::vector<std::set<float>> tune;
        for (const auto& [at, chord] : chords) tune.push_back(chord);
        const auto half = tune.begin() + std::ssize(tune) / 2;
        EXPECT_GE(recipe.Loop, 60) << path;
        // Compares the first half with what follows it: A B A B fails. With an odd number of
        // chords the last one is not looked at, and a recipe without any tune fails because two
        // empty halves are equal.
        EXPECT_FALSE(std::equal(tune.begin(), half, half)) << path;
    }
}

/// Wind and birds never end, and where soldiers are trained, a smith is at work for most of a battle.
TEST(GameSoundsTest, WhatGoesOnForMinutesTakesAWhileToComeRoundAgain) {
    const SoundBank music = Bank("battle-music"), field = Bank("battle");
    EXPECT_GE(music.Recipes.at("event:/ambience/meadow#0")->Loop, 45);
    EXPECT_GE(music.Recipes.at("event:/ambience/wind#0")->Loop, 20);
    EXPECT_GE(field.Recipes.at("event:/field/workshop#0")->Loop, 15);
}

TEST(GameSoundsTest, AllThatCanHappenHasASoundInTheBanksOfItsScene) {
    BuiltInResources resources;
    resources.AddFolder(InstallationFolder() / "client/resources");
    const auto master = resources.Load<AudioEngineInstallerConfig>(AudioEngineInstallerConfig::NAME);
    // These two gather over all scenes: a moment or group needs a sound in just one of them. The
    // events below are collected per scene, so a reference to a bank the scene does not load is
    // found.
    std::set<SoundEventType> heard;
    std::set<SoundsGroupType> groups;
    for (const SoundSceneData& scene :
         resources.Load<SoundSceneInstallerConfig>(SoundSceneInstallerConfig::NAME)->SceneSettings) {
        std::map<std::string, SoundEvent> events;
        for (const BankReferences& banks : {master->MasterBanks, scene.SoundsSceneSettings->DependentBanks}) {
            for (const std::string& name : banks) {
                // Copied, since the bank is gone after this loop. Where two banks have the same
                // path, the later one wins, and the scene's banks come after the master banks.
                for (const auto& event : Bank(name).Events) events[event->Path] = *event;
            }
        }
        for (const auto& [path, event] : events) {
            // An event can lead to others by label, and those must be in the loaded banks as well.
            for (const auto& [label, other] : event.ByLabel) EXPECT_TRUE(events.contains(other)) << other;
        }
        for (const auto& collection : scene.SoundsSceneSettings->SoundsCollections) {
            groups.insert(collection->GroupType);
            for (const SoundEventsList& list : collection->EventsById) {
                for (const SoundEventData& data : list.EventDatas) {
                    // Stops the test at a missing event, because the subscript below would
                    // otherwise insert an empty one and judge that.
                    ASSERT_TRUE(events.contains(data.EventReference)) << data.EventReference;
                    EXPECT_TRUE(!events[data.EventReference].Loops ||
                                data.PlayType == SoundEventPlayType::Play)
                        << data.EventReference << " could never be stopped";
                    heard.insert(data.EventTypes.begin(), data.EventTypes.end());
                }
            }
        }
    }
    for (const auto& [name, value] : EnumNames(SoundsGroupType{}).Members())
        EXPECT_TRUE(groups.contains(static_cast<SoundsGroupType>(value))) << name << " has no sounds";
    // Follows the order of the enumeration and is compared element by element. Giving a listed
    // moment a sound breaks the test just as a new silent one does, until the list below is
    // adapted.
    std::vector<std::string_view> silent;
    for (const auto& [name, value] : EnumNames(SoundEventType{}).Members()) {
        if (!heard.contains(static_cast<SoundEventType>(value))) silent.push_back(name);
    }
    // Most of these come with another one that is heard.
    EXPECT_THAT(silent, testing::ElementsAre("None", "UnitCrit", "UnitHurt", "UnitKillEnemy",
                                             "UnitShootPrimaryWeapon", "UnitShootSecondaryWeapon",
                                             "BulletImpactCrit", "BulletPreSpawn", "BulletActiveAbility",
                                             "BuildingShoot", "BuildingFlare", "BuildingKillEnemy",
                                             "BuildingHurt", "BuildingCriticalHurt", "UI___Reserved",
                                             "SceneMusicEnded", "SceneAmbienceEnded"));
}

TEST(GameSoundsTest, WhoeverIsHitSoundsOfWhatHeIsMadeOf) {
    BuiltInResources resources;
    resources.AddFolder(InstallationFolder() / "client/resources");
    std::set<std::pair<int, int>> known;
    for (const ClientEntityInfo& info :
         resources.Load<ImpactSoundSystemConfig>(ImpactSoundSystemConfig::NAME)->EntityInfos)
        known.emplace(info.EntityType, info.EntityId);
    std::vector<std::string> missing;
    const auto check = [&](const Prototype& type, auto material) {
        // Inserting tells whether the pair was unknown and also keeps it from being reported
        // twice. Only its presence counts: a known entity with another material passes. The
        // message has the form of an entry for the settings.
        if (known.emplace(type.EntityType(), type.Id).second)
            missing.push_back(fmt::format(R"({{"EntityType": {}, "EntityId": {}, "EntityMaterial": "{}"}})",
                                          type.EntityType(), type.Id, material));
    };
    const auto& rules = server::Content::Standard().Rules();
    for (const Ref<UnitType>& unit : rules.UnitTypes) {
        // Scrolls need no material. The cast relies on both enumerations giving the same number to
        // the same nature.
        if (unit->Type != UnitTypeEnum::SCROLL) check(*unit, static_cast<EntityMaterial>(unit->Nature));
    }
    for (const Ref<BuildingType>& building : rules.BuildingTypes) check(*building, EntityMaterial::Stone);
    EXPECT_THAT(missing, testing::IsEmpty());
}

/// What the file has for such a moment, by the kinds that have a sound of their own.
std::map<int, std::string> OwnSounds(const char* file, const std::vector<SoundEventType>& moments) {
    BuiltInResources resources;
    resources.AddFolder(InstallationFolder() / "client/resources");
    std::map<int, std::string> sounds;
    for (const SoundEventsList& list : resources.Load<SoundsCollection>(file)->EventsById) {
        for (const SoundEventData& data : list.EventDatas) {
            // One moment in common is enough for an entry to count.
            if (std::ranges::find_first_of(data.EventTypes, moments) == data.EventTypes.end()) continue;
            // The first entry for a kind wins, as emplace leaves an existing one alone. Lists
            // without identifiers add nothing, so a kind missing from the result has no sound of
            // its own.
            for (const int id : list.Ids) sounds.emplace(id, data.EventReference);
        }
    }
    return sounds;
}

// Goes through the weapons of all building levels; each needs its own entry for the spawning
// bullet. A weapon used by several levels is reported once for each.
TEST(GameSoundsTest, WhatATowerShootsSoundsLikeNoSword) {
    const auto shots = OwnSounds("Sounds/Weapons", {SoundEventType::BulletSpawn});
    std::vector<std::string> missing;
    for (const Ref<BuildingType>& building : server::Content::Standard().Rules().BuildingTypes) {
        for (const Ref<BuildingLevelType>& level : building->Levels) {
            for (const Ref<WeaponType>& weapon : level->Weapons) {
                if (!shots.contains(weapon->Id))
                    missing.push_back(fmt::format("{}: {}", building->ModelName, weapon->Id));
            }
        }
    }
    EXPECT_THAT(missing, testing::IsEmpty());
}

/// What is swung or thrown by hand needs no more than the whoosh of all weapons.
TEST(GameSoundsTest, WhoeverShootsSoundsLikeItAndOnlyArrowsTwang) {
    const std::set<std::string_view> byHand{"Blow", "Axe", "Acid"};
    auto shots = OwnSounds("Sounds/Units", {SoundEventType::UnitFlare, SoundEventType::UnitShoot});
    std::vector<std::string> wrong;
    for (const Ref<UnitType>& unit : server::Content::Standard().Rules().UnitTypes) {
        // The subscript yields an empty text for a unit without a sound of its own, which the
        // check below relies on.
        const std::string& sound = shots[unit->Id];
        for (const Ref<UnitStateType>& state : unit->States) {
            for (const Ref<WeaponType>& weapon : state->Weapons) {
                const std::string_view shot = weapon->Visual->TemplateBullet.Str();
                // No sound with "Axe" is right, no sound with "Arrow" is wrong. The bow with
                // anything but "Arrow" is wrong, while another sound goes with any bullet.
                const bool isRight =
                    sound.empty() ? byHand.contains(shot) : sound != "event:/field/bow" || shot == "Arrow";
                if (!isRight)
                    wrong.push_back(
                        fmt::format("{} ({}): {} for {}", unit->ModelName, unit->Id, sound, shot));
            }
        }
    }
    EXPECT_THAT(wrong, testing::IsEmpty());
}

TEST(GameSoundsTest, NoMachineCriesOutAndNoneLeapsButThoseThatTakeOff) {
    const auto deaths = OwnSounds("Sounds/Units", {SoundEventType::UnitDeath});
    const auto changes = OwnSounds("Sounds/Units", {SoundEventType::UnitSpecialTo});
    std::vector<std::string> crying, leaping;
    for (const Ref<UnitType>& unit : server::Content::Standard().Rules().UnitTypes) {
        if (unit->Nature != NatureEnum::VEHICLE) continue;
        // Heroes are exempt here, but not from the check of changes below, which concerns vehicles
        // that can change and are no aircraft.
        if (!unit->Hero() && !deaths.contains(unit->Id)) crying.push_back(unit->ModelName.Str());
        const bool staysDown = unit->Category != UnitCategoryEnum::AIRCRAFT;
        if (staysDown && unit->TickToSpec > 0 && !changes.contains(unit->Id))
            leaping.push_back(unit->ModelName.Str());
    }
    EXPECT_THAT(crying, testing::IsEmpty());
    EXPECT_THAT(leaping, testing::IsEmpty());
}

/// Each of their victims is hurt at each tick.
TEST(GameSoundsTest, CaltropsPrickOneAtATime) {
    const auto blows = OwnSounds("Sounds/Weapons", {SoundEventType::BulletDamage});
    const auto& units = server::Content::Standard().Rules().UnitTypes;
    const auto spikes = std::ranges::find(units, "Spikes", &UnitType::ModelName);
    // The iterator is dereferenced below, so the test has to end here if the unit is gone.
    ASSERT_NE(spikes, units.end());
    const SoundBank bank = Bank("battle");
    // Goes from the unit's first weapon to its damage sound and on to the event of that path; at()
    // throws if the weapon has no sound of its own.
    const auto prick =
        std::ranges::find(bank.Events, blows.at((*spikes)->States[0]->Weapons[0]->Id), &SoundEvent::Path);
    ASSERT_NE(prick, bank.Events.end());
    EXPECT_EQ((*prick)->Most, 1);
}

TEST(GameSoundsTest, AnEntityHasOneMaterial) {
    using enum EntityMaterial;
    std::string message;
    // Type and identifier make the key together: 11/5 and 8/5 are two entities, while 11/5 given
    // twice is refused even with differing materials.
    EXPECT_TRUE(ImpactSoundSystemConfig::ValidateInput({{11, 5, Alive}, {8, 5, Stone}}, message));
    EXPECT_FALSE(
        ImpactSoundSystemConfig::ValidateInput({{11, 5, Alive}, {11, 5, Metal}, {8, 2, Stone}}, message));
    EXPECT_EQ(message, "Дублирующиеся сущности: (тип/id)\n11/5");
}

}  // namespace
}  // namespace zarn
