#pragma once
#include "client/data/daily/EntranceRewardsScales.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"

namespace zarn::daily {

/// Testers move a calendar on, or begin it anew. There is one of these for each of the two windows.
class CalendarCheats : public cheats::DebugCheatButtonControllerBase {
 protected:
    using Scales = std::shared_ptr<PersistentEntranceRewardsScalesRepository>;

    CalendarCheats(Needs needs, Scales scales)
        : DebugCheatButtonControllerBase(std::move(needs)), m_scales(std::move(scales)) {}

    void AddButtons(const UIElement& window) {
        const auto add = [&](const char* caption, const char* command) {
            AddButton(window,
                      {caption, [this, command] { return SendAsync(command); }, "The calendar has not moved",
                       [this] { return Calendar().has_value(); }},
                      "Cheats/WindowPanel");
        };
        add("Next day", "skipOneDayOfEntrance");
        add("Begin anew", "updateEntrance");
    }
    /// None while the player has no such calendar.
    virtual std::optional<EntranceEnum> Calendar() const = 0;

    const Scales m_scales;

 private:
    Task<> SendAsync(const char* command) const {
        if (const auto calendar = Calendar())
            co_await SendCheatCommandAsync(cheats::DebugCheatCommandType::Action,
                                           fmt::format(R"("{}", "accountId": {}, "entranceEnum": "{}")",
                                                       command, AccountId(), *calendar));
    }
};

}  // namespace zarn::daily
