#include "client/sound/AudioEngineSoundSystem.h"

#include "client/sound/ParamNames.h"
#include "client/sound/SoundEventType.h"
#include "core/parameters/ParamNames.h"

namespace zarn {
namespace {

template <class T>
const T* FirstFor(SystemLanguage language, const std::vector<T>& entries) {
    const auto found = std::ranges::find(entries, language, &T::Language);
    return found == entries.end() ? nullptr : &*found;
}

AudioResult SetParameter(SoundInstance& instance, const SoundEventParams& parameter,
                         const SoundValues::value_type* given) {
    const std::string& name = parameter.ParamName;
    if (parameter.ParamType == SoundEventParamType::Labeled) {
        const auto textOf = [](const auto& value) { return fmt::format("{}", value); };
        return instance.SetParameter(name, given ? std::visit(textOf, *given) : parameter.LabeledValue);
    }
    const float* number = given ? std::get_if<float>(given) : &parameter.Value;
    return number ? instance.SetParameter(name, *number) : AudioResult::LabelNotFound;
}

}  // namespace

AudioEngineSoundSystem::AudioEngineSoundSystem(std::shared_ptr<const SoundsSceneSettings> settings,
                                               std::shared_ptr<AudioEngineAssetCatalogBankLoader> bankLoader,
                                               std::shared_ptr<HVPackagesLoggerAdapter> logger)
    : m_settings(settings ? std::move(settings) : std::make_shared<const SoundsSceneSettings>()),
      m_bankLoader(std::move(bankLoader)),
      m_logger(std::move(logger)) {}

Task<> AudioEngineSoundSystem::InitializeAsync(SystemLanguage language, CancellationToken token) {
    Task<> loading = LoadBanksSafeAsync(language, token);
    if (const auto* localized = FirstFor(language, m_settings->LocalizedSoundsCollections))
        AddCollections(localized->SoundsCollection);
    AddCollections(m_settings->SoundsCollections);
    co_await std::move(loading);
    if (m_isDisposed) co_return;
    m_isReady = true;
    for (const auto& [key, request] : std::exchange(m_early, {})) {
        const bool hadTarget = std::holds_alternative<const SceneObject*>(key.second.first);
        if (hadTarget && !(request.Target && request.Target->IsActiveSelf())) continue;
        if (Lasts(request)) Raise(request);
    }
}

Task<> AudioEngineSoundSystem::LoadBanksSafeAsync(SystemLanguage language, CancellationToken token) {
    // They count as its own from the request on: it may be disposed of before they are there.
    m_loadedBanks = m_settings->DependentBanks;
    if (const auto* pair = FirstFor(language, m_settings->DependentLocalizedBanks))
        m_loadedBanks.insert(m_loadedBanks.end(), pair->BanksReferences.begin(), pair->BanksReferences.end());
    try {
        co_await m_bankLoader->LoadBanksAsync(m_loadedBanks, true, token);
    } catch (const OperationCanceledException&) {
    } catch (...) {
        m_logger->Exception("Exception while trying to load AudioEngine banks", std::current_exception());
    }
}

void AudioEngineSoundSystem::AddCollections(const SoundsCollectionRefs& collections) {
    for (const auto& collection : collections) {
        if (!collection) continue;
        const SoundsGroupType group = collection->GroupType;
        for (const SoundEventsList& list : collection->EventsById) {
            for (const SoundEventData& data : list.EventDatas) {
                if (group == SoundsGroupType::Common) {
                    AddEventData(group, COMMON_SOUNDS_GROUP_ID, data);
                } else if (list.Ids.empty()) {
                    AddEventData(group, std::nullopt, data);
                } else {
                    for (const int id : list.Ids) AddEventData(group, id, data);
                }
            }
        }
    }
}

void AudioEngineSoundSystem::AddEventData(SoundsGroupType group, std::optional<int> id,
                                          const SoundEventData& data) {
    for (const SoundEventType type : data.EventTypes) {
        if (m_groups[group].Described.try_emplace({id, type}, &data).second) continue;
        HVLogger::Warning("Ignoring duplicate unique sound data",
                          {{CEParamNameI::SoundEntityId, id.value_or(COMMON_SOUNDS_GROUP_ID)},
                           {CEParamNameS::SoundEventReference, data.EventReference},
                           {CEParamNameS::EventType, type}});
    }
}

void AudioEngineSoundSystem::Dispose() {
    m_isDisposed = true;
    m_bankLoader->UnloadBanks(std::exchange(m_loadedBanks, {}));
    StopAllEvents();
    m_groups.clear();
}

AudioEngineSoundSystem::SoundEventInfo AudioEngineSoundSystem::KeyOf(const Request& request) {
    if (request.Target) return {&*request.Target, request.SoundEventType};
    return {request.Identifier, request.SoundEventType};
}

AudioEngineSoundSystem::Group* AudioEngineSoundSystem::FindGroup(const Request& request) {
    const auto found = m_groups.find(request.SoundGroupType);
    return found == m_groups.end() ? nullptr : &found->second;
}

const SoundEventData* AudioEngineSoundSystem::FindEventData(const Request& request) {
    const Group* group = FindGroup(request);
    if (!group) return nullptr;
    auto found = group->Described.find({request.Identifier, request.SoundEventType});
    if (found == group->Described.end())
        found = group->Described.find({std::nullopt, request.SoundEventType});
    return found == group->Described.end() ? nullptr : found->second;
}

Task<> AudioEngineSoundSystem::RaiseEventAsync(Request request, CancellationToken token) {
    if (!m_isReady) {
        if (IsHeardAtOnce(request)) {
            Raise(request);
        } else {
            m_early.insert_or_assign({request.SoundGroupType, KeyOf(request)}, std::move(request));
        }
        co_return;
    }
    const bool hadTarget = static_cast<bool>(request.Target);
    co_await WaitUntil(&AllBanksLoaded, token);
    if (!hadTarget || request.Target) Raise(request);
}

bool AudioEngineSoundSystem::IsHeardAtOnce(const Request& request) {
    const SoundEventData* const data = FindEventData(request);
    if (!data || data->PlayType != SoundEventPlayType::PlayOneShot) return false;
    const auto event = AudioEngine::Current().Find(data->EventReference);
    return event && AudioEngine::Current().IsLoaded(*event);
}

void AudioEngineSoundSystem::Raise(const Request& request) {
    if (!FindGroup(request)) return;
    StopEvent(request);
    try {
        if (const SoundEventData* data = FindEventData(request)) {
            Play(*data, request);
        } else if (m_settings->LogNotFoundEvents) {
            m_logger->Warning("EventData not found", {{CEParamNameI::SoundEntityId, request.Identifier},
                                                      {CEParamNameS::EventType, request.SoundEventType}});
        }
    } catch (...) {
        m_logger->Exception(std::current_exception());
    }
}

Task<> AudioEngineSoundSystem::PlayEventInternalAsync(std::string soundEventReference, Request request,
                                                      SoundEventPlayType playType, CancellationToken token) {
    co_await WaitUntil(&AllBanksLoaded, token);
    if (!m_isDisposed) Play({{}, playType, std::move(soundEventReference)}, request);
}

void AudioEngineSoundSystem::Play(const SoundEventData& data, const Request& request) {
    AudioEngine& engine = AudioEngine::Current();
    const SoundInstanceRef instance = engine.Create(engine.Find(data.EventReference));
    if (!Place(*instance, request) || !SetParameters(*instance, data, request.DynamicValues)) {
        instance->Release();
        return;
    }
    if (request.NeedCallback)
        instance->SoundSource = [&engine, key = std::to_string(request.Identifier)] {
            return engine.FindSound(key);
        };
    instance->Start();
    if (data.PlayType == SoundEventPlayType::PlayOneShot) {
        instance->Release();
    } else if (Group* group = FindGroup(request)) {
        StopEvent(request);
        group->Active[KeyOf(request)] = instance;
    }
}

bool AudioEngineSoundSystem::Place(SoundInstance& instance, const Request& request) const {
    if (!request.Target) {
        instance.SetPosition(request.Position);
    } else if (request.Target->IsActive()) {
        instance.Follow(*request.Target);
    } else if (request.Target->IsActiveSelf()) {
        instance.SetPosition(request.Target->GetTransform().Position());
    } else {
        m_logger->Error("Tried to attach event to inactive object!",
                        {{CEParamNameS::SceneObjectName, request.Target->Name}});
        return false;
    }
    return true;
}

bool AudioEngineSoundSystem::SetParameters(SoundInstance& instance, const SoundEventData& data,
                                           const SoundValues& values) const {
    for (std::size_t i = 0; i < data.Params.size(); ++i) {
        const SoundEventParams& parameter = data.Params[i];
        if (!values.empty() && i >= values.size()) {
            m_logger->Error("Failed to set dynamic parameter: " + parameter.ParamName);
            return false;
        }
        const AudioResult result = SetParameter(instance, parameter, values.empty() ? nullptr : &values[i]);
        if (result != AudioResult::Ok) {
            m_logger->Warning(
                fmt::format("Failed to set parameter {}. Result: {}", parameter.ParamName, result));
            return false;
        }
    }
    return true;
}

void AudioEngineSoundSystem::StopEvent(const Request& request) {
    m_early.erase({request.SoundGroupType, KeyOf(request)});
    Group* group = FindGroup(request);
    if (!group) return;
    if (const auto kept = group->Active.extract(KeyOf(request)))
        StopAndRelease(*kept.mapped(), SoundStop::FadeOut);
}

void AudioEngineSoundSystem::StopAllEvents() {
    m_early.clear();
    for (auto& [type, group] : m_groups) {
        for (const auto& [key, instance] : std::exchange(group.Active, {}))
            StopAndRelease(*instance, SoundStop::Immediately);
    }
}

void AudioEngineSoundSystem::UpdateEvent(const Request& request) {
    const SoundEventData* data = FindEventData(request);
    if (!data) throw HVKeyNotFoundException("The key is not found in the dictionary", request.SoundEventType);
    const ActiveSoundEvents& active = FindGroup(request)->Active;
    const auto kept = active.find(KeyOf(request));
    if (kept != active.end() && Place(*kept->second, request))
        SetParameters(*kept->second, *data, request.DynamicValues);
}

bool AudioEngineSoundSystem::Lasts(const Request& request) {
    const SoundEventData* const data = FindEventData(request);
    return data && data->PlayType == SoundEventPlayType::Play;
}

void AudioEngineSoundSystem::SetPaused(const std::vector<SoundsGroupType>& groups, bool isPaused) {
    for (const auto& [type, group] : m_groups) {
        if (std::ranges::find(groups, type) == groups.end()) continue;
        for (const auto& [key, instance] : group.Active) instance->SetPaused(isPaused);
    }
}

void AudioEngineSoundSystem::StopAndRelease(SoundInstance& instance, SoundStop stop) const {
    if (!instance.IsValid()) return;
    const auto report = [&](std::string_view message, AudioResult result) {
        if (result == AudioResult::Ok) return;
        m_logger->Error(fmt::format("{}{}", message, result),
                        {{CEParamNameS::SoundEventReference, instance.Event().Path}});
    };
    instance.Detach();
    report("Event stopped with error: ", instance.Stop(stop));
    report("Event released with error: ", instance.Release());
}

}  // namespace zarn
