#pragma once

#include "client/battle/entities/ClientEntity.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

/// The name of what the player has tapped. It follows that for five seconds, unless it dies or is lost in the
/// fog. Only spectators get one for a gold mine or a flag.
class UIBattleEntityInfoPanel final : public UIElement {
 public:
    void Initiate(ClientEntity& entity);

 private:
    void OnLateUpdate() override;
    bool IsStillWanted() const;

    Part<TextLabel> m_labelName{this, "Name"};
    std::optional<ClientEntityReference> m_entity;
    Seconds m_deadline{0};
};

}  // namespace zarn::view
