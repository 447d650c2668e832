#pragma once
#include "server/store/Store.h"
#include "shared/protocol/account/Account.h"

namespace zarn::server {

/// What is kept of a player. Other features keep what only they know on shelves of their own, under the same
/// number.
struct KeptAccount {
    static constexpr std::string_view kShelf = "accounts";

    std::string TokenDigest;  // the token itself is the client's alone; a resident has none
    Ref<Account> State;       // as the client knows it
    DateTime LastSeen;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptAccount, TokenDigest, State, LastSeen)

class Accounts {
 public:
    struct Registration {
        int Id;
        std::string Token;
    };

    explicit Accounts(Store& store) : m_store(store) {}

    /// Takes over the accounts that earlier servers kept in a file each.
    void Import(const std::filesystem::path& folder);

    Registration Register();
    /// An account that no client has; the servers play for it.
    int AddResident(std::string name);
    /// 0 when nobody has that token.
    int FindByToken(std::string_view token);

    /// Then nobody can say that a token has never been anybody's.
    bool HasUnreadable() { return m_store.HasDamaged<KeptAccount>(); }

    bool IsResident(int id) {
        const KeptAccount* const kept = m_store.Find<KeptAccount>(id);
        return kept && kept->TokenDigest.empty();
    }
    bool Exists(int id) { return m_store.Find<KeptAccount>(id) != nullptr; }
    /// Throws ArgumentException where there is none.
    const Account& Get(int id);
    /// To change, within a step.
    Account& Edit(int id);
    std::vector<int> All() { return m_store.All<KeptAccount>(); }

 private:
    KeptAccount& Add(int id, std::string name);

    Store& m_store;
};

}  // namespace zarn::server
