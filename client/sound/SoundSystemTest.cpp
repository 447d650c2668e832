/*
 * Runs the sound system inside a test application and checks which events are heard, by their
 * paths, after given stretches of time. A test raises sounds, lets time go by with Pass, then
 * compares Playing and sometimes the log. Settings come either from entering a scene or from Use,
 * which swaps in data made by the test. The lengths and limits of events belong to the test's
 * banks, so the times here hold only together with those.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/sound/SoundData.h"
#include "client/sound/testing/AppWithSound.h"
#include "core/testing/TestLog.h"

namespace zarn {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class SoundSystemTest : public testing::Test, protected AppWithSound {
 protected:
    using enum SoundEventType;
    using enum SoundsGroupType;

    void Use(SoundsSceneSettings settings) {
        BeginToUse(std::move(settings));
        AwaitSounds();
    }
    // Starts the change without waiting for it, so a test can act while the banks are still
    // loading. Use is the same followed by the wait.
    void BeginToUse(SoundsSceneSettings settings) {
        Forget(
            Sound().ReinitializeSoundSystemAsync(std::make_shared<SoundsSceneSettings>(std::move(settings))));
    }
    // One collection of the group Common, with a single list under the id 7.
    static SoundsCollectionRefs CommonSounds(std::vector<SoundEventData> sounds) {
        return {std::make_shared<SoundsCollection>(SoundsCollection{Common, {{{7}, std::move(sounds)}}})};
    }

    TestLog m_log;
};

TEST_F(SoundSystemTest, AButtonIsHeardToItsEndAtThePlayersVolume) {
    PlaySound(UIHint);
    // Stopping does not cut off a sound that ends by itself: it lasts 300 ms, so it is still heard
    // after 0.25 s and gone after 0.35 s.
    Sound().StopEvent(UIHint);
    Pass(Seconds(0.25));
    EXPECT_THAT(Playing(), ElementsAre("event:/ui/hint"));
    Pass(Seconds(0.1));
    EXPECT_THAT(Playing(), IsEmpty());
    EXPECT_EQ(ISoundSystem::TryGetEventLength("event:/ui/hint"), 300);
    EXPECT_EQ(ISoundSystem::TryGetEventLength("event:/nothing"), 0);

    // A change of the setting reaches its own group at once and leaves the other alone.
    Get<PersistentDeviceSoundRepository>().MusicVolume = 0;
    EXPECT_EQ(Platform.Audio.Group("vca:/music").Volume, 0);
    EXPECT_EQ(Platform.Audio.Group("vca:/effects").Volume, 0.8f);

    // Ten raises with no time between them leave three instances, the most that this event allows
    // at once.
    for (int i = 0; i < 10; ++i) PlaySound(UIHint);
    EXPECT_EQ(Playing().size(), 3u);
}

// The sixth card comes 0.5 s after the first and all six are still playing, so the event has to
// last longer than that and allow six instances at once.
TEST_F(SoundSystemTest, EachCardOfAChestIsHeard) {
    for (std::size_t card = 1; card <= 6; ++card) {
        PlaySound(UIMetaChestCardReveal);
        EXPECT_EQ(Playing().size(), card);
        Pass(Seconds(0.1));
    }
}

// Does without the fixture because the application has to be built with waits=false: the volume
// must be right before loading is over.
TEST(SoundVolumeTest, HoldsFromTheFirstSoundOn) {
    AppWithSound app(/*waits=*/false);
    EXPECT_EQ(app.Platform.Audio.Group("vca:/effects").Volume, 0.8f);
}

TEST_F(SoundSystemTest, KeptSoundsAreKnownByTheirTargetsAndOutliveOneScene) {
    Enter(ZarnScene::Battle);
    Transform &one = SceneObject::Create("One").GetTransform(),
              &other = SceneObject::Create("Other").GetTransform();
    Sound().RaiseEvent(4, Buildings, BuildingTraining, one);
    // Same target and type as the line above, so it replaces that sound although the identifier
    // differs. The one raised at the other target is separate, which makes two workshops in the
    // list below.
    Sound().RaiseEvent(5, Buildings, BuildingTraining, one);
    Pass(Seconds(0.5));
    Sound().RaiseEvent(4, Buildings, BuildingTraining, other);
    Sound().RaiseGlobalMusicEvent(0, Music, SceneMusicStarted);
    Sound().RaiseEvent(3, Units, UnitFlare, one);
    // No list names the unit 777, so the list without ids supplies the sound.
    Sound().RaiseEvent(777, Units, UnitDeath, one);
    EXPECT_THAT(Playing(), ElementsAre("event:/field/workshop", "event:/field/workshop", "event:/music/march",
                                       "event:/field/bow", "event:/field/death"));

    // Identifier 0 was not used for raising, yet this ends the workshop at the first target, since
    // the target decides.
    Sound().StopEvent(0, Buildings, BuildingTraining, one);
    Pass(Seconds(0.5));
    Sound().PauseEventsByGroup({Buildings, Chests});
    // The remaining workshop is paused and the bow and the death have run out, which leaves the
    // music. Resuming brings the workshop back, hence two.
    EXPECT_THAT(Playing(), ElementsAre("event:/music/march"));
    Sound().ResumeAllEvents();
    EXPECT_EQ(Playing().size(), 2u);
    EXPECT_THROW(Sound().UpdateEventParams(0, Music, UIHint, {}), HVKeyNotFoundException);

    Enter(ZarnScene::BattleLogout);
    // The music belongs to the scene before, so this stop does not reach it. It ends only when the
    // next scene is entered, and its bank goes with it.
    Sound().StopGlobalMusicEvent(0, Music, SceneMusicStarted);
    Pass(Seconds(0.5));
    EXPECT_THAT(Playing(), Contains("event:/music/march"));
    Enter(ZarnScene::Logon);
    EXPECT_THAT(Playing(), IsEmpty());
    EXPECT_FALSE(ISoundSystem::TryGetEventPath("event:/music/march"));
}

TEST_F(SoundSystemTest, TheLanguagesOwnSoundWinsAndAMissingBankStopsNothing) {
    // UIHint has a common sound and an English one, and the English one wins. UITab has only a
    // German one, so it is not found in English.
    Use({.SoundsCollections = CommonSounds({{{UIHint}, {}, "event:/ui/no"}}),
         .DependentBanks = {"missing"},
         .LocalizedSoundsCollections = {{SystemLanguage::German,
                                         CommonSounds({{{UITab}, {}, "event:/ui/up"}})},
                                        {SystemLanguage::English,
                                         CommonSounds({{{UIHint}, {}, "event:/ui/yes"}})}},
         .DependentLocalizedBanks = {},
         .LogNotFoundEvents = true});
    PlaySound(UIHint);
    PlaySound(UITab);
    EXPECT_THAT(Playing(), ElementsAre("event:/ui/yes"));
    // In the order of events: the bank fails first, then the second entry for UIHint is ignored,
    // then UITab is looked up in vain.
    EXPECT_THAT(m_log.Entries, ElementsAre(HasSubstr("Exception while trying to load bank: missing"),
                                           HasSubstr("Ignoring duplicate unique sound data"),
                                           HasSubstr("EventData not found")));
}

TEST_F(SoundSystemTest, WhatCannotBePlacedOrSetIsLoggedAndNotPlayed) {
    const SoundEventParams material{"Material", SoundEventParamType::Labeled}, power{"Power"};
    SoundsSceneSettings settings;
    settings.DependentBanks = {"battle"};
    settings.SoundsCollections = CommonSounds({{{BulletDamage}, {}, "event:/field/hit", {material, power}}});
    Use(settings);
    SceneObject& hidden = SceneObject::Create("Hidden");
    hidden.SetActive(false);
    Sound().RaiseEvent(BulletDamage, hidden.GetTransform());
    // One value for two parameters: Material is set, but nothing is left for Power, and the sound
    // is not played.
    Sound().RaiseEvent(BulletDamage, SoundValues{"Stone"});
    // An unknown label fails at the first parameter already, so there is no further entry about
    // Power.
    Sound().RaiseEvent(BulletDamage, SoundValues{"Cheese"});
    EXPECT_THAT(Playing(), IsEmpty());
    EXPECT_THAT(m_log.Entries,
                ElementsAre(HasSubstr("Tried to attach event to inactive object!"),
                            HasSubstr("Failed to set dynamic parameter: Power"),
                            HasSubstr("Failed to set parameter Material. Result: LabelNotFound")));
}

TEST_F(SoundSystemTest, WhatGoesOnIsHeardAsSoonAsItsSceneHasItsSounds) {
    SoundsSceneSettings settings;
    settings.DependentBanks = {"battle"};
    settings.SoundsCollections =
        CommonSounds({{{FlagIdleLoop, UIHint}, SoundEventPlayType::Play, "event:/field/banner"},
                      {{UIButtonDown}, {}, "event:/field/order"},
                      {{UITab}, {}, "event:/ui/page"}});
    BeginToUse(settings);
    SceneObject &flag = SceneObject::Create("Flag"), &former = SceneObject::Create("Former"),
                &hidden = SceneObject::Create("Hidden");
    // Raised while the battle bank is still loading, so these loops have to wait for it.
    for (const SceneObject* object : {&flag, &former, &hidden})
        Sound().RaiseEvent(FlagIdleLoop, object->GetTransform());
    for (const SoundEventType type : {UIHint, UIButtonDown, UITab}) PlaySound(type);
    // The page comes from a bank that is already loaded, so it does not wait.
    EXPECT_THAT(Playing(), ElementsAre("event:/ui/page")) << "the application has it";
    // Three of the four waiting loops lose their reason to play: one is stopped, one has its
    // object destroyed, one has it made inactive. Only the flag is left.
    StopSound(UIHint);
    former.Destroy();
    hidden.SetActive(false);
    AwaitSounds();
    Pass(Seconds(1));
    EXPECT_THAT(Playing(), ElementsAre("event:/field/banner"));
    // An object that becomes inactive during the wait is passed over without an entry, unlike one
    // that is inactive when its sound is raised.
    EXPECT_THAT(m_log.Entries, IsEmpty());
}

TEST_F(SoundSystemTest, ALoopEndsAfterItsTimeOrWithItsToken) {
    SoundsSceneSettings settings;
    settings.DependentBanks = {"battle"};
    settings.SoundsCollections =
        CommonSounds({{{UITab, UIHint}, SoundEventPlayType::Play, "event:/field/hum"}});
    Use(settings);
    CancellationTokenSource window;
    // Both types play the same event, but they are timed apart: at 2.9 s both are heard, at 3.4 s
    // only the one with 100 s left, which then ends through its token.
    Sound().RaiseLoopedEventForDuration(UITab, 3, {});
    Sound().RaiseLoopedEventForDuration(UIHint, 100, window.Token());
    Pass(Seconds(2.9));
    EXPECT_EQ(Playing().size(), 2u);
    Pass(Seconds(0.5));
    EXPECT_EQ(Playing().size(), 1u);
    window.Cancel();
    Pass(Seconds(0.5));
    EXPECT_THAT(Playing(), IsEmpty());

    // Raised at 0 s and again at 2 s. At 4 s the first would be over, but the second runs until 5
    // s; at 5.5 s it has faded out too.
    for (int i = 0; i < 2; ++i) {
        Sound().RaiseLoopedEventForDuration(UITab, 3, {});
        Pass(Seconds(2));
    }
    EXPECT_EQ(Playing().size(), 1u) << "the second goes on after the end of the first";
    Pass(Seconds(1.5));
    EXPECT_THAT(Playing(), IsEmpty());
}

}  // namespace
}  // namespace zarn
