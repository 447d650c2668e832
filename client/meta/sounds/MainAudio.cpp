#include "client/meta/sounds/MainAudio.h"

#include "client/app/config/DeviceQuality.h"
#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/app/data/account/PersistentCurrencyRepository.h"
#include "client/app/data/account/SelectedFactionRepository.h"
#include "client/app/sound/SoundEventType.h"
#include "client/app/sound/SoundSystem.h"
#include "client/battle/entry/matching/MatchingService.h"

namespace zarn::sounds {
namespace {

using enum SoundEventType;

class Reactor : public IInitializable, public IDisposable {
 public:
    void Dispose() final { Subscriptions.Dispose(); }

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

class CurrencyChangeReactor final : public Reactor {
 public:
    explicit CurrencyChangeReactor(std::shared_ptr<PersistentCurrencyRepository> purse)
        : m_purse(std::move(purse)) {}
    void Initialize() override {
        Subscriptions += SubscribeToAllDataReady([this] { Follow(); }, m_purse);
    }

 private:
    void Follow() {
        m_soft = PlayAtChange(m_purse->SoftCurrency(), [this](int amount) {
            return amount > m_purse->PreviousSoftCurrencyValue() ? UIMetaGoldReceived : UIMetaCoinsSpend;
        });
        m_hard = PlayAtChange(m_purse->HardCurrency(), [this](int amount) {
            return amount > m_purse->PreviousHardCurrencyValue() ? UIMetaCrystalsReceived : UIMetaCoinsSpend;
        });
    }

    const std::shared_ptr<PersistentCurrencyRepository> m_purse;
    Subscription m_soft, m_hard;
};

class FactionChangedReactor final : public Reactor {
 public:
    explicit FactionChangedReactor(std::shared_ptr<IPersistentSelectedFactionRepository> factions)
        : m_factions(std::move(factions)) {}

    void Initialize() override {
        Subscriptions += PlayAtChange(m_factions->SelectedFaction(), [](FactionEnum faction) {
            return faction == FactionEnum::LIGHT ? UIMetaLightFaction : UIMetaDarkFaction;
        });
    }

 private:
    const std::shared_ptr<IPersistentSelectedFactionRepository> m_factions;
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
    MatchingStateEventReactor(std::shared_ptr<IPersistentSelectedFactionRepository> factions,
                              std::shared_ptr<view::IMatchingStateModel> matching,
                              std::shared_ptr<IClientRemoteParams> remoteParams)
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

    const std::shared_ptr<IPersistentSelectedFactionRepository> m_factions;
    const std::shared_ptr<view::IMatchingStateModel> m_matching;
    const std::shared_ptr<IClientRemoteParams> m_remoteParams;
};

}  // namespace

void UseMainAudio(Container& scene) {
    scene.BindInterfacesTo<CurrencyChangeReactor>();
    scene.BindInterfacesTo<FactionChangedReactor>();
    scene.BindInterfacesTo<SettingsChangedReactor>();
    scene.BindInterfacesTo<MatchingStateEventReactor>();
}

}  // namespace zarn::sounds
