#include "client/meta/sounds/Installer.h"

#include "client/app/config/DeviceQuality.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/pass/RewardRequests.h"
#include "client/meta/queue/ReactiveRewardsStorage.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/tasks/Period.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::sounds {
namespace {

using enum SoundEventType;

class Reactor : public IInitializable, public IDisposable {
 public:
    void Dispose() override { Subscriptions.Dispose(); }

 protected:
    /// The value that the scene begins with makes no sound.
    template <class T>
    static Subscription PlayAtChange(IReadOnlyReactiveProperty<T>& property,
                                     std::function<SoundEventType(std::type_identity_t<T>)> soundFor) {
        return property.AsObservable().Skip(1).Subscribe(
            [soundFor](const T& value) { PlaySound(soundFor(value)); });
    }

    CompositeDisposable Subscriptions;
};

/// Every tenth level is a great one.
class ArmyReactor final : public Reactor {
 public:
    ArmyReactor(std::shared_ptr<PersistentEntitiesManipulator> manipulator,
                std::shared_ptr<entity::EntityInfoScreenModel> screen)
        : m_manipulator(std::move(manipulator)), m_screen(std::move(screen)) {}

    void Initialize() override {
        Subscriptions += m_manipulator->OnUpgradeChanged.Subscribe([this](const UpgradeChangedData& change) {
            if (!m_screen->IsOnScreenNow().Value()) return;
            const bool isMajor = change.NewUpgradeLvl && *change.NewUpgradeLvl % 10 == 0;
            PlaySound(isMajor ? UIMetaArmyMajorEntityUpgrade : UIMetaArmyMinorEntityUpgrade);
        });
    }

 private:
    const std::shared_ptr<PersistentEntitiesManipulator> m_manipulator;
    const std::shared_ptr<entity::EntityInfoScreenModel> m_screen;
};

/// What came out of a chest is not heard while others wait to be opened.
class CurrencyChangeReactor final : public Reactor {
 public:
    CurrencyChangeReactor(std::shared_ptr<PersistentCurrencyRepository> purse,
                          std::shared_ptr<queue::ReactiveRewardsStorage> queue)
        : m_purse(std::move(purse)), m_queue(std::move(queue)) {}
    void Initialize() override {
        Subscriptions += SubscribeToAllDataReady([this] { Follow(); }, m_purse);
    }
    void Dispose() override {
        Reactor::Dispose();
        m_amounts.End();
    }

 private:
    void Follow() {
        m_amounts.BeginAnew();
        Follow(m_purse->SoftCurrency(), UIMetaGoldReceived);
        Follow(m_purse->HardCurrency(), UIMetaCrystalsReceived);
    }
    void Follow(PersistentCurrencyRepository::Amount& amount, SoundEventType received) {
        m_amounts += PlayAtChange(amount, [=, this, last = amount.Value()](int now) mutable {
            if (now <= std::exchange(last, now)) return UIMetaCoinsSpend;
            return m_queue->CountOf(queue::ReactiveQueueItemType::Chest) > 0 ? None : received;
        });
    }

    const std::shared_ptr<PersistentCurrencyRepository> m_purse;
    const std::shared_ptr<queue::ReactiveRewardsStorage> m_queue;
    Period m_amounts;
};

class BattlePassReactor final : public Reactor {
 public:
    explicit BattlePassReactor(std::shared_ptr<pass::BPRequestRewardUIService> requests)
        : m_requests(std::move(requests)) {}
    void Initialize() override {
        Subscriptions += m_requests->RewardTaken.Subscribe([] { PlaySound(UIMetaItemTaken); });
    }

 private:
    const std::shared_ptr<pass::BPRequestRewardUIService> m_requests;
};

class FactionChangedReactor final : public Reactor {
 public:
    explicit FactionChangedReactor(std::shared_ptr<PersistentSelectedFactionRepository> factions)
        : m_factions(std::move(factions)) {}

    void Initialize() override {
        Subscriptions += PlayAtChange(m_factions->SelectedFaction(), [](FactionEnum faction) {
            return faction == FactionEnum::LIGHT ? UIMetaLightFaction : UIMetaDarkFaction;
        });
    }

 private:
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
};

class SettingsChangedReactor final : public Reactor {
 public:
    explicit SettingsChangedReactor(std::shared_ptr<PersistentDeviceQualityRepository> quality)
        : m_quality(std::move(quality)) {}

    void Initialize() override {
        const auto click = [](auto) { return UIFlatButton; };
        Subscriptions += PlayAtChange(m_quality->BattleGraphicsLevel, click);
        Subscriptions += PlayAtChange(m_quality->Shadows, click);
        Subscriptions += PlayAtChange(m_quality->Clouds, click);
        Subscriptions += PlayAtChange(m_quality->TargetFrameRate(), click);
    }

 private:
    const std::shared_ptr<PersistentDeviceQualityRepository> m_quality;
};

/// A matching in the background sounds when the countdown begins, any other when the battle calls.
class MatchingStateEventReactor final : public Reactor {
 public:
    MatchingStateEventReactor(std::shared_ptr<PersistentSelectedFactionRepository> factions,
                              std::shared_ptr<view::MatchingStateModel> matching,
                              std::shared_ptr<ClientRemoteParams> remoteParams)
        : m_factions(std::move(factions)),
          m_matching(std::move(matching)),
          m_remoteParams(std::move(remoteParams)) {}

    void Initialize() override {
        Subscriptions += m_matching->FoundBattle.Subscribe([this] { PlayIfInBackgroundIs(false); });
        Subscriptions +=
            m_matching->ReceivedBattleStartTime.Subscribe([this](DateTime) { PlayIfInBackgroundIs(true); });
    }

 private:
    void PlayIfInBackgroundIs(bool wanted) const {
        if (m_remoteParams->GetValueBool(ClientRemoteParameters::Matching_UseBackgroundMatching, false) !=
            wanted)
            return;
        PlaySound(m_factions->SelectedFaction().Value() == FactionEnum::LIGHT ? UIMetaLightSideEnemyFound
                                                                              : UIMetaDarkSideEnemyFound);
    }

    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
    const std::shared_ptr<view::MatchingStateModel> m_matching;
    const std::shared_ptr<ClientRemoteParams> m_remoteParams;
};

class MenuMusic final : public IInitializable, public DisposableWithCts {
 public:
    explicit MenuMusic(std::shared_ptr<ISoundSystem> sounds) : m_sounds(std::move(sounds)) {}
    void Initialize() override { TaskUtils::HVForgetWithCancelling(Play(Cts.Token())); }

 private:
    static constexpr int kAnyTune = 0;

    Task<> Play(CancellationToken token) {
        // Until the scene has been loaded, the sounds that are ready are those of the former one.
        co_await NextFrame(token);
        co_await WaitUntil([this] { return m_sounds->GetSoundSystemState(); }, token);
        m_sounds->RaiseGlobalMusicEvent(kAnyTune, SoundsGroupType::Music, SceneMusicStarted);
    }
    void DisposeInternal() override {
        m_sounds->StopGlobalMusicEvent(kAnyTune, SoundsGroupType::Music, SceneMusicStarted);
    }

    const std::shared_ptr<ISoundSystem> m_sounds;
};

}  // namespace

void UseMainAudio(Container& scene) {
    scene.BindInterfacesTo<MenuMusic>();
    scene.BindInterfacesTo<ArmyReactor>();
    scene.BindInterfacesTo<CurrencyChangeReactor>();
    scene.BindInterfacesTo<FactionChangedReactor>();
    scene.BindInterfacesTo<SettingsChangedReactor>();
    scene.BindInterfacesTo<BattlePassReactor>();
    scene.BindInterfacesTo<MatchingStateEventReactor>();
}

}  // namespace zarn::sounds
