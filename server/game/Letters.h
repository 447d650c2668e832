#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "platform/values/Ref.h"

namespace zarn {
struct Letter;
struct Products;
}  // namespace zarn

// The mail that an account gets from the servers.

namespace zarn::server {

class GameServer;
struct PlannedLetter;
enum class NewsKind : int;

/// Under which its reward is granted.
std::string ReasonOf(const Letter& letter);

/// The newest first, without those that have expired.
std::vector<Ref<Letter>> LettersOf(GameServer& server, int accountId);
/// To change them, within a step.
std::vector<Ref<Letter>> EditLetters(GameServer& server, int accountId);

/// Puts a letter into the account's mail, and says so. Its id and date are given here; it is deleted when it
/// expires.
void SendLetter(GameServer& server, int accountId, const Ref<Letter>& letter);
/// One of content/Letters.json. Says no where the account has had it before.
bool SendPlannedLetter(GameServer& server, int accountId, const PlannedLetter& plan);
/// The letter of content/Letters.json that has the name of these news, as often as there are any. Its text
/// has a place for what it is about.
void SendNews(GameServer& server, int accountId, NewsKind kind, std::string_view subject,
              const Ref<Products>& gift = nullptr);
/// Sends those whose day has come; an account that has been away gets all of them. Expired ones go, and
/// what was not collected from them is given.
void RenewLetters(GameServer& server, int accountId);

}  // namespace zarn::server
