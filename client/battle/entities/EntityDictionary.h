#pragma once

#include <span>
#include <unordered_map>
#include <vector>

#include "client/battle/logic/ClientBattleContext.h"
#include "client/sound/ParamNames.h"
#include "core/logging/DebugUtils.h"
#include "platform/reactive/Event.h"

namespace zarn::view {

/// The views of one kind by their ids. One that leaves gives its place in the order to the last.
template <class T>
class EntityDictionary {
 public:
    Event<T&> Added, Removed;

    auto begin() const { return m_entities.begin(); }
    auto end() const { return m_entities.end(); }
    int Count() const { return static_cast<int>(m_entities.size()); }
    bool Contains(int id) const { return m_byId.contains(id); }
    /// Grows whenever one comes or goes.
    int Version() const { return m_version; }

    T* GetValueOrNull(int id) const {
        const auto found = m_byId.find(id);
        return found == m_byId.end() ? nullptr : found->second;
    }

    T& GetValue(int id) const {
        T* const entity = GetValueOrNull(id);
        if (!entity) ThrowNotFound(id);
        return *entity;
    }

    void GetValues(std::span<const int> ids, std::vector<T*>& toList, bool isUnitsMayNotExist) const {
        for (const int id : ids) {
            if (!isUnitsMayNotExist || Contains(id)) toList.push_back(&GetValue(id));
        }
    }

    void Add(T& entity) {
        DebugUtils::AssertMainThread();
        if (Contains(entity.Id())) return LogDuplicate("The id", fmt::format("id={}", entity.Id()));
        if (m_places.contains(&entity)) return LogDuplicate("Value", "entity=" + entity.ToString());
        m_byId[entity.Id()] = &entity;
        m_places[&entity] = m_entities.size();
        m_entities.push_back(&entity);
        m_version = ClientBattleContext::NextVersion();
        Added.Raise(entity);
    }

    void Remove(T& entity) {
        DebugUtils::AssertMainThread();
        if (GetValueOrNull(entity.Id()) != &entity) ThrowNotFound(entity.Id());
        const std::size_t place = m_places[m_entities.back()] = m_places[&entity];
        m_entities[place] = m_entities.back();
        m_entities.pop_back();
        m_places.erase(&entity);
        m_byId.erase(entity.Id());
        m_version = ClientBattleContext::NextVersion();
        Removed.Raise(entity);
    }

 private:
    static std::string_view Kind() { return Named::ShortNameOf<T>(); }

    [[noreturn]] static void ThrowNotFound(int id) {
        throw HVException(fmt::format("{} is not found in the dictionary", Kind()),
                          {{CEParamNameI::EntityId, id}});
    }

    static void LogDuplicate(std::string_view what, std::string_view details) {
        const std::string message = fmt::format("{} of {} is already in the dictionary", what, Kind());
        HVLogger::Error(fmt::format("{} ({})", message, details), message);
    }

    std::vector<T*> m_entities;
    std::unordered_map<int, T*> m_byId;
    std::unordered_map<const T*, std::size_t> m_places;
    int m_version = 0;
};

}  // namespace zarn::view
