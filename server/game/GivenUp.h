#pragma once

// Battles that somebody has given up or left to the other, and how much they still bring.

namespace zarn::server {

class GameServer;
struct Outcome;

bool HasGivenUp(const Outcome& outcome);
/// Everybody had left, and the player was only not the first.
bool HasWonWhileAway(GameServer& server, const Outcome& outcome);
/// Less and less where somebody gives up early, or the same two against each other, again and again, or where
/// many do so against one.
float ShareWhenGivenUp(GameServer& server, const Outcome& outcome);
/// What part of the usual a battle brings: that share, and none where the battle ended before anything was
/// fought.
float WorthOf(GameServer& server, const Outcome& outcome);

}  // namespace zarn::server
