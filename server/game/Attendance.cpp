#include "server/game/Attendance.h"

#include "server/battle/Outcome.h"
#include "server/content/Balance.h"
#include "server/game/GoesWithAccount.h"

namespace zarn::server {
namespace {

struct KeptAttendance {
    static constexpr std::string_view kShelf = "attendance";

    bool HasCome = false;  // to the last battle
    DateTime AloneUntil;
    DateTime Day;
    int Absences = 0;  // on that day
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptAttendance, HasCome, AloneUntil, Day, Absences)
const GoesWithAccount<KeptAttendance> kKeptAttendance;

const Feature kAttendance({.OnOutcome = [](GameServer& server, const Outcome& outcome) {
    if (outcome.Mission->MissionType == MissionTypeEnum::MULTI_PLAYER)
        NoteAttendance(server, outcome.AccountId, /*hasCome=*/true);
}});

}  // namespace

Company CompanyFor(GameServer& server, int accountId) {
    const KeptAttendance* const kept = server.Kept.Find<KeptAttendance>(accountId);
    if (!kept) return Company::Newcomers;
    // What was noted while the date was ahead is left out.
    const DateTime now = server.Calendar.Now();
    if (now < kept->AloneUntil && kept->Day <= now) return Company::Bots;
    return kept->HasCome ? Company::Regulars : Company::Newcomers;
}

void NoteAttendance(GameServer& server, int accountId, bool hasCome) {
    KeptAttendance& kept = server.Kept.Edit<KeptAttendance>(accountId);
    kept.HasCome = hasCome;
    if (hasCome) return;
    if (std::exchange(kept.Day, server.Calendar.Today()) != server.Calendar.Today()) kept.Absences = 0;
    const TimeSpan alone =
        server.Rules.Balance().Matching.OnlyBotsAfterAbsence * (1 << std::min(kept.Absences++, 10));
    kept.AloneUntil = server.Calendar.Now() + alone;
}

}  // namespace zarn::server
