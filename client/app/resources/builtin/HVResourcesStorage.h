// Ready, but the game does not use it yet.
#pragma once
#include "client/app/resources/builtin/HVResourceDescription.h"
#include "platform/values/Ref.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct BaseConfiguration;

/// The settings asset that names what the client carries along for tools and for play without servers: a
/// battle, the rules and the locales. Main thread only.
class HVResourcesStorage : public std::enable_shared_from_this<HVResourcesStorage> {
 public:
    static constexpr const char* NAME = "HVResourcesStorage";
    static std::shared_ptr<HVResourcesStorage> Instance();

    HVResourceDescriptionWrapper BattleDescription{"DEV_battle"};
    HVResourceDescriptionWrapper BaseConfigurationDescription{"BaseConfiguration"};
    HVResourceDescriptionWrapper LocalesDescription{"Config/Locales"};
    void DataParts(DataFields& data);

    /// Loaded once, when it is first asked for: all callers get the same rules, or the same failure.
    Task<Ref<BaseConfiguration>> GetBaseConfigurationAsync(CancellationToken token);
    /// Throws HVResourceNotLoadedException unless that has happened.
    Ref<BaseConfiguration> GetBaseConfiguration() const;

    Task<std::string> GetBattleAsBytesAsync(CancellationToken token, DatasetEnum dataset) const;
    /// Brings them up to date, where they have a description.
    Task<> EnsureLocalesLoadedAsync(CancellationToken token) const;

 private:
    Task<Ref<BaseConfiguration>> LoadAllInternalAsync();

    Task<Ref<BaseConfiguration>> m_loadTask;
};

}  // namespace zarn
