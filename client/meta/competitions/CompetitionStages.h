#pragma once
#include <map>
#include <set>

#include "client/data/leagues/CompetitionsRepository.h"

namespace zarn {
struct CompetitionAccountRatingInfo;
}

namespace zarn::net {
class IServerMessagesService;
}

namespace zarn::competitions {

struct StageId {
    int CompetitionId = 0;
    FactionEnum Faction{};
    int StageIndex = 0;  // among those of the faction

    friend auto operator<=>(const StageId&, const StageId&) = default;
};

/// Asks the server for what changes in a stage. That of a stage which is not active is kept until the state
/// of the stage changes.
class CompetitionStagesService final : public DisposableWithCts {
 public:
    using Rankings = std::vector<Ref<CompetitionAccountRatingInfo>>;

    CompetitionStagesService(std::shared_ptr<net::IServerMessagesService> messages,
                             std::shared_ptr<PersistentCompetitionsRepository> competitions)
        : m_messages(std::move(messages)), m_competitions(std::move(competitions)) {}

    // Both throw where there is no such stage, and where the server refuses.

    /// The best first.
    Task<Rankings> GetRankingsForStage(StageId id, CancellationToken token);
    /// Brings the player's place, points and battles up to date.
    Task<> SendCompetitionStageUpdateRequestAsync(StageId id, CancellationToken token);

 private:
    using Moment = std::pair<StageId, ClientCompetitionStageState>;

    ClientCompetitionData::Stage StageOf(StageId id) const {
        return m_competitions->GetCompetitionDataById(id.CompetitionId)
            ->GetStageDataByIndex(id.Faction, id.StageIndex);
    }

    const std::shared_ptr<net::IServerMessagesService> m_messages;
    const std::shared_ptr<PersistentCompetitionsRepository> m_competitions;
    std::map<Moment, Rankings> m_cachedRankings;
    std::set<Moment> m_updated;
};

}  // namespace zarn::competitions
