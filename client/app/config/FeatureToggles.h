#pragma once
#include <set>
#include <utility>
#include <vector>

#include "client/app/config/ClientConfiguration.h"
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/wire/types/Features.h"

namespace zarn {

class DataFields;

/// The settings asset that says which features this build can do. The file names them.
class ClientFeatureTogglesConfig {
 public:
    static constexpr const char* NAME = "ClientFeatureTogglesConfig";

    /// Supports everything.
    ClientFeatureTogglesConfig();

    Set<CommonFeature> SupportedCommonFeatures{Present};
    Set<BattleLogicFeature> BattleLogicFeaturesExceptions{Present};
    Set<BattleLogicFeature> SupportedBattleLogicFeatures() const;

    void DataParts(DataFields& data);
};

/// The features that the server has switched on for this session.
class FeatureToggleDataSource : public IAsyncDataSource {
 public:
    FeatureToggleDataSource() : IAsyncDataSource({.OnPostReset = [this] { m_commonFeatures.Clear(); }}) {}

    const Set<CommonFeature>& CommonFeatures() const { return m_commonFeatures; }
    void SetCommonFeatures(Set<CommonFeature> enabledCommonFeatures);

 private:
    Set<CommonFeature> m_commonFeatures;
};

/// Answers whether a feature is on. Asking before the login throws DataSourceNotReadyException.
class PersistentFeatureToggleRepository : public IAsyncDataSource,
                                          public IInitializable,
                                          public DisposableWithCts {
 public:
    explicit PersistentFeatureToggleRepository(std::shared_ptr<FeatureToggleDataSource> dataSource);

    void Initialize() override;

    bool IsFeatureEnabled(CommonFeature feature) const;
    bool AreFeaturesEnabled(const std::vector<CommonFeature>& features) const;
    /// False before the login.
    bool IsFeatureEnabledSafe(CommonFeature feature) const { return IsReady() && IsFeatureEnabled(feature); }
    /// For code without services; it does not ask whether the data is ready.
    static bool IsFeatureEnabledUnsafe(CommonFeature feature);

 private:
    const std::shared_ptr<FeatureToggleDataSource> m_dataSource;
};

/// The switches of this device: those of the configuration, and over them what a tester has stored.
class PersistentClientFeatureToggleRepository : public IAsyncDataSource {
 public:
    using Choices = std::vector<std::pair<ClientFeatureToggleTypes, bool>>;

    explicit PersistentClientFeatureToggleRepository(std::shared_ptr<ClientConfiguration> configuration);

    bool IsFeatureEnabled(ClientFeatureToggleTypes toggle) const { return m_enabled.contains(toggle); }
    void OverrideClientFeatureTogglesByMagicWindow(const Choices& choices);

    /// What the next start reads. Damaged choices are logged and count as none.
    static Choices LoadChoices();
    static void StoreChoices(const Choices& choices);

 private:
    std::set<ClientFeatureToggleTypes> m_enabled;
};

/// Lets the server decide whether quitting ends the process at once.
class IsForceExitOnAndroidSetter : public IInitializable, public DisposableWithCts {
 public:
    explicit IsForceExitOnAndroidSetter(std::shared_ptr<PersistentFeatureToggleRepository> features)
        : m_features(std::move(features)) {}

    void Initialize() override;

 private:
    const std::shared_ptr<PersistentFeatureToggleRepository> m_features;
};

}  // namespace zarn
