#pragma once

#include <unordered_map>

#include "client/battle/entities/Neighbours.h"
#include "platform/reactive/Subscription.h"

namespace zarn::view {

/// Hangs widgets over units, buildings, plans and gold mines, and takes them down again.
class WorldContextsController final : public IWorldContexts {
 public:
    WorldContextsController();

    void ShowContext(ClientUnit& unit) override;
    void HideContext(ClientUnit& unit) override;
    void Recolor(ClientUnit& unit, ClientBattleSide& toSide) override;
    void SetSaturation(ClientGoldMine& goldMine, int current, int optimal) override;

 private:
    /// Copies of one template, at most one for an entity. Those that are put away serve the next.
    class Widgets {
     public:
        Widgets(const char* templateName, Transform& parent);

        template <class T>
        T& Of(const ClientEntity& entity) {
            return *Take(entity).GetComponent<T>();
        }
        void PutAway(const ClientEntity& entity);

     private:
        SceneObject& Take(const ClientEntity& entity);

        Live<SceneObject> m_template;
        Transform& m_parent;
        std::unordered_map<const ClientEntity*, Live<SceneObject>> m_shown;
        std::vector<Live<SceneObject>> m_spare;
    };

    void OpenPanel(ClientBuilding& building);

    Widgets m_units, m_buildings, m_plans, m_goldMines;
    CompositeDisposable m_subscriptions;
};

}  // namespace zarn::view
