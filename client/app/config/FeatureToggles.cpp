/*
 * Decides which features are on, from three sides: what the build supports, what the server
 * enables, and what this device has switched. The server's set goes into FeatureToggleDataSource,
 * whose readiness PersistentFeatureToggleRepository passes on after Initialize; its ordinary
 * queries throw until then. The device's switches need no such wait, because the constructor works
 * them out from the configuration and the stored choices. Stored choices travel as JSON through
 * the preferences, so StoreChoices and LoadChoices have to agree on its shape.
 */
#include "client/app/config/FeatureToggles.h"

#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "client/app/config/ClientPrefs.h"
#include "core/app/ApplicationUtils.h"
#include "core/values/EnumUtils.h"
#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

// Set by the latest repository to be constructed, for the static query. Being weak, it does not
// keep a data source alive after its owners have let it go.
std::weak_ptr<const FeatureToggleDataSource> newestDataSource;

template <NamedEnum E>
Set<E> AllOf() {
    Set<E> members{Present};
    for (const int value : GetEnumIntValues<E>()) members.Add(static_cast<E>(value));
    return members;
}

/// A feature that has been removed from the code does not keep the client from starting.
template <NamedEnum E>
void ReadNames(DataFields& data, std::string_view field, Set<E>& members) {
    const auto names = data.Get<std::vector<std::string>>(field);
    // Without a list in the data the set keeps what it had, which for the common features is
    // everything. A list that is there replaces the set, so an empty one leaves no feature.
    if (!names) return;
    members.Clear();
    std::vector<std::string> unknown;
    for (const std::string& name : *names) {
        if (const std::optional<E> member = EnumFromName<E>(name)) {
            members.Add(*member);
        } else {
            // Collected so that one warning names them together: of a known A and an unknown X,
            // the set gets A and the log gets X.
            unknown.push_back(name);
        }
    }
    if (unknown.empty()) return;
    HVLogger::Warning(
        fmt::format("Some of serialized values in ClientFeatureTogglesConfig doesn't exist in the T: {}",
                    fmt::join(unknown, ", ")));
}

}  // namespace

ClientFeatureTogglesConfig::ClientFeatureTogglesConfig() : SupportedCommonFeatures(AllOf<CommonFeature>()) {}

Set<BattleLogicFeature> ClientFeatureTogglesConfig::SupportedBattleLogicFeatures() const {
    Set<BattleLogicFeature> features = AllOf<BattleLogicFeature>();
    // The data lists what is not supported, so a member newly added to the enum counts as
    // supported until it is listed.
    for (const BattleLogicFeature exception : BattleLogicFeaturesExceptions) features.Remove(exception);
    return features;
}

void ClientFeatureTogglesConfig::DataParts(DataFields& data) {
    ReadNames(data, "SupportedCommonFeatures", SupportedCommonFeatures);
    ReadNames(data, "BattleLogicFeaturesExceptions", BattleLogicFeaturesExceptions);
}

void FeatureToggleDataSource::SetCommonFeatures(Set<CommonFeature> enabledCommonFeatures) {
    // The set has to be in place before readiness is announced, since subscribers may query it at
    // once.
    m_commonFeatures = std::move(enabledCommonFeatures);
    SetDataReady();
}

PersistentFeatureToggleRepository::PersistentFeatureToggleRepository(
    std::shared_ptr<FeatureToggleDataSource> dataSource)
    : m_dataSource(std::move(dataSource)) {
    newestDataSource = m_dataSource;
}

void PersistentFeatureToggleRepository::Initialize() {
    // The callback captures this, so the subscription is given the token of Cts.
    SubscribeToAllDataReady([this] { SetDataReady(); }, Cts.Token(), m_dataSource);
}

bool PersistentFeatureToggleRepository::IsFeatureEnabled(CommonFeature feature) const {
    if (!IsReady()) {
        throw DataSourceNotReadyException(
            fmt::format("{0}::{1}::try to check feature toggle when repository is not ready, toggle={2}",
                        TypeName(), "IsFeatureEnabled", feature));
    }
    return m_dataSource->CommonFeatures().Contains(feature);
}

bool PersistentFeatureToggleRepository::AreFeaturesEnabled(const std::vector<CommonFeature>& features) const {
    // Checked here too, although IsFeatureEnabled does it for each feature: an empty list would
    // otherwise answer true before the data is ready.
    if (!IsReady()) {
        throw DataSourceNotReadyException(fmt::format(
            "{}::IsFeatureEnabled::try to check feature toggle when repository is not ready, toggles=[{}]",
            TypeName(), fmt::join(features, ", ")));
    }
    return std::ranges::all_of(features, [this](CommonFeature feature) { return IsFeatureEnabled(feature); });
}

bool PersistentFeatureToggleRepository::IsFeatureEnabledUnsafe(CommonFeature feature) {
    const auto source = newestDataSource.lock();
    return source && source->CommonFeatures().Contains(feature);
}

PersistentClientFeatureToggleRepository::PersistentClientFeatureToggleRepository(
    std::shared_ptr<ClientConfiguration> configuration)
    : IAsyncDataSource({.Resettable = false, .EnabledByDefault = true}) {
    const auto& configured = configuration->ConfigClientFeatureTogglesMap;
    // The order gives the stored choices the last word: a toggle configured as on and stored as
    // off ends up off.
    OverrideClientFeatureTogglesByMagicWindow({configured.begin(), configured.end()});
    OverrideClientFeatureTogglesByMagicWindow(LoadChoices());
}

void PersistentClientFeatureToggleRepository::OverrideClientFeatureTogglesByMagicWindow(
    const Choices& choices) {
    for (const auto& [toggle, isEnabled] : choices) {
        if (isEnabled) {
            // Only enabled toggles are in the set. One that is not among the choices keeps its
            // state, and of duplicates the last wins.
            m_enabled.insert(toggle);
        } else {
            m_enabled.erase(toggle);
        }
    }
}

auto PersistentClientFeatureToggleRepository::LoadChoices() -> Choices {
    const ClientPrefs& prefs = ClientPrefs::Instance();
    if (!prefs.HasKey(PrefKeysS::ClientFeatureToggleTypes)) return {};
    try {
        // Gathered in a local list, so a damaged third entry discards the first two as well
        // instead of applying half of the choices.
        Choices choices;
        for (const auto& pair : DataFields::Json::parse(prefs.GetKey(PrefKeysS::ClientFeatureToggleTypes))) {
            choices.emplace_back(pair.at("Item1").get<ClientFeatureToggleTypes>(),
                                 pair.at("Item2").get<bool>());
        }
        return choices;
    } catch (const DataFields::Json::exception&) {
        HVLogger::Exception("The stored feature toggles cannot be read", std::current_exception());
        return {};
    }
}

void PersistentClientFeatureToggleRepository::StoreChoices(const Choices& choices) {
    auto pairs = DataFields::Json::array();
    for (const auto& [toggle, isEnabled] : choices)
        pairs.push_back({{"Item1", toggle}, {"Item2", isEnabled}});
    ClientPrefs::Instance().SetKey(PrefKeysS::ClientFeatureToggleTypes, pairs.dump());
    ClientPrefs::Instance().Save();
}

void IsForceExitOnAndroidSetter::Initialize() {
    const auto follow = [this] {
        // Negated because the feature says not to force the exit: with it on, the flag becomes
        // false.
        ApplicationUtils::IsForceExitOnAndroid =
            !m_features->IsFeatureEnabled(CommonFeature::NOT_FORCE_EXIT_APP_ON_ANDROID);
    };
    SubscribeToAllDataReady(follow, Cts.Token(), m_features);
}

}  // namespace zarn
