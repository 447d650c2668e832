#pragma once

#include <span>
#include <string>
#include <vector>

#include "core/geometry/Points.h"
#include "platform/scene/DataFields.h"
#include "platform/tasks/Clock.h"

namespace zarn {
enum class MissionPlayersConfigEnum : int;
}

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::view {

struct SpectatorParams {
    /// An alliance shows the army of one side at a time: each for so long, and one that is chosen by hand.
    Seconds ArmyCyclePeriod{15}, ArmyCycleSelectionPause{15};
    /// How long a combat goes on after each of these.
    int UnitDamagedCombatProlongationTicks = 100, UnitDiedCombatProlongationTicks = 150,
        ScrollUsedCombatProlongationTicks = 100;

    void DataParts(DataFields& data);
};

struct SpectatorSideModel {
    int SideId = 0;
    std::optional<Point2I> Headquarters;  // the first that it had
};

struct SpectatorAllianceModel {
    int AllianceId = 0;
    std::vector<SpectatorSideModel> Sides;
    std::size_t Selected = 0;  // the side whose army is shown
};

/// The alliances and sides that a spectator is shown, which are all but the neutral ones, in the order in
/// which they lie on the map.
class SpectatorModel {
 public:
    static std::vector<SpectatorAllianceModel> AlliancesOf(const Battle& battle);

    /// None stands for a battle without a description.
    SpectatorModel(std::vector<SpectatorAllianceModel> alliances, MissionPlayersConfigEnum config,
                   SpectatorParams params);

    std::vector<SpectatorAllianceModel> Alliances;
    const MissionPlayersConfigEnum Config;

    /// Lets the selection go round.
    void Pass(Seconds time);
    /// The player has chosen that side. After a pause the round begins anew.
    void ToggleArmyCycling(std::size_t alliance, std::size_t side);

 private:
    void SortAlliancesAndSides();

    const SpectatorParams m_params;
    Seconds m_untilNextSide;
    bool m_isPaused = false;
};

}  // namespace zarn::view
