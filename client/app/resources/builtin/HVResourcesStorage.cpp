/*
 * Gives access to the battle, the base configuration and the locales through three resource
 * wrappers held by one built-in asset. The base configuration is read and deserialized once, in a
 * task that is kept and shared by its getters; battle and locales go through their wrapper on each
 * call.
 */
#include "client/app/resources/builtin/HVResourcesStorage.h"

#include <nlohmann/json.hpp>

#include "client/app/utils/SerializationHelpers.h"
#include "core/text/ConvertUtils.h"
#include "platform/scene/DataFields.h"
#include "shared/protocol/dictionaries/BaseConfiguration.h"

namespace zarn {
namespace {

const BuiltInResources::Registration kStorage =
    BuiltInResources::Asset(HVResourcesStorage::NAME, [] { return std::make_shared<HVResourcesStorage>(); });

}  // namespace

std::shared_ptr<HVResourcesStorage> HVResourcesStorage::Instance() {
    return BuiltInResources::Current().Load<HVResourcesStorage>(NAME);
}

void HVResourcesStorage::DataParts(DataFields& data) {
    data("Battle", BattleDescription);
    data("BaseConfiguration", BaseConfigurationDescription);
    data("Locales", LocalesDescription);
}

Task<Ref<BaseConfiguration>> HVResourcesStorage::GetBaseConfigurationAsync(CancellationToken token) {
    // The task is kept even if it fails, so later callers get the same failure and no second load
    // starts.
    if (!m_loadTask) m_loadTask = LoadAllInternalAsync();
    return WithCancellation(m_loadTask, std::move(token));
}

Ref<BaseConfiguration> HVResourcesStorage::GetBaseConfiguration() const {
    if (!m_loadTask || !m_loadTask.IsDone())
        throw HVResourceNotLoadedException("The base configuration is not loaded");
    // A load that failed is done too, and its failure is thrown here instead.
    return m_loadTask.Result();
}

Task<Ref<BaseConfiguration>> HVResourcesStorage::LoadAllInternalAsync() {
    const auto self = shared_from_this();
    // Runs without a token, because the result is shared by callers who may cancel separately.
    const std::string bytes = co_await BaseConfigurationDescription.GetAsBytesAsync({});
    HolmvikByteBuffer buffer(ConvertUtils::BytesOf(bytes));
    co_return SerializationHelpers::DeserializeObject<BaseConfiguration>(buffer);
}

Task<std::string> HVResourcesStorage::GetBattleAsBytesAsync(CancellationToken token,
                                                            DatasetEnum dataset) const {
    return BattleDescription.GetAsBytesAsync(token,
                                             dataset == DatasetEnum::DEV ? "DEV_battle" : "BALANCE_battle");
}

Task<> HVResourcesStorage::EnsureLocalesLoadedAsync(CancellationToken token) const {
    // The bytes are dropped; what counts is the update, and that a missing resource throws.
    co_await LocalesDescription.GetAsBytesAsync(token);
}

}  // namespace zarn
