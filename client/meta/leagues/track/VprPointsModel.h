#pragma once
#include <memory>
#include <optional>

#include "platform/reactive/ReactiveProperty.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class ClientPrefs;
}

namespace zarn::leagues {

/// What the two bars of the track show. The device remembers for each faction how far the active one had come
/// when the player looked away; there both begin the next time.
class VprPointsModel final {
 public:
    explicit VprPointsModel(std::shared_ptr<ClientPrefs> prefs) : m_clientPrefsService(std::move(prefs)) {}

    /// Both are 0 while no faction is shown.
    float ActiveValue = 0, LastSeenValue = 0;
    /// From the opening of the track until nothing moves on it any more, or the player has left.
    ReactiveProperty<bool> IsAnimating;

    /// Keeps the values of the former faction, and takes those of this one.
    void Reinitialize(FactionEnum faction, int defaultRating);
    void SaveAndClear();

 private:
    void Save() const;

    const std::shared_ptr<ClientPrefs> m_clientPrefsService;
    std::optional<FactionEnum> m_faction;
};

}  // namespace zarn::leagues
