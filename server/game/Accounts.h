#pragma once
#include <filesystem>
#include <map>
#include <set>

namespace zarn::server {

/// What is kept of a player. A feature that keeps more adds a member, and its name to the list in
/// Accounts.cpp.
struct StoredAccount {
    int Id = 0;
    std::string TokenDigest;  // the token itself is the client's alone
    std::string Name;
    std::set<int> WonMissions;
};

/// The accounts, a file for each; a kill at any moment loses none.
class Accounts {
 public:
    struct Registration {
        StoredAccount& Account;
        std::string Token;
    };

    /// A file that is damaged is logged and left alone.
    explicit Accounts(std::filesystem::path folder);

    Registration Register();
    /// Null when nobody has that token.
    StoredAccount* FindByToken(std::string_view token);
    StoredAccount& Get(int id) { return m_accounts.at(id); }
    /// Throws IOException.
    void Save(const StoredAccount& account) const;

 private:
    std::filesystem::path m_folder;
    std::map<int, StoredAccount> m_accounts;
    int m_highestId = 0;
};

}  // namespace zarn::server
