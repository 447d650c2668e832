#pragma once

// Whether players come to the battles that they are called to. Those who do not let others wait for nothing.

namespace zarn::server {

class GameServer;

/// Whom a player meets in battles.
enum class Company {
    Regulars,   // who have come to their last battle, too
    Newcomers,  // as nobody knows yet whether they come
    Bots,
};

Company CompanyFor(GameServer& server, int accountId);
/// For who was called to a battle in which others waited, or waited for others.
void NoteAttendance(GameServer& server, int accountId, bool hasCome);

}  // namespace zarn::server
