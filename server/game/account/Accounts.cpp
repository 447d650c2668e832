#include "server/game/account/Accounts.h"

#include "core/logging/HVLogger.h"
#include "platform/device/Files.h"
#include "server/Secrets.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {
namespace {

constexpr int kBestResult = 1;

}  // namespace

void Accounts::Import(const std::filesystem::path& folder) {
    std::error_code noFolder;
    for (const auto& file : std::filesystem::directory_iterator(folder, noFolder)) {
        if (file.path().extension() != ".json") continue;
        try {
            const nlohmann::json old = nlohmann::json::parse(ReadFile(file).value_or(""));
            const int id = old.at("Id");
            if (m_store.Find<KeptAccount>(id)) continue;
            m_store.Step([&] {
                KeptAccount& kept = Add(id, old.value("Name", ""));
                kept.TokenDigest = old.at("TokenDigest");
                for (const int won : old.value("WonMissions", std::vector<int>())) {
                    const auto mission = Content::Standard().Find<MissionDescription>(won);
                    if (mission) kept.State->Missions->PveMissionsResult.Add(mission, kBestResult);
                }
            });
        } catch (const nlohmann::json::exception& failure) {
            HVLogger::WarningFmt("Server::The account in {} cannot be read: {}", file.path().string(),
                                 failure.what());
        }
    }
}

KeptAccount& Accounts::Add(int id, std::string name) {
    KeptAccount& kept = m_store.Edit<KeptAccount>(id);
    kept.State = NewAccount(id, std::move(name), Content::Standard());
    return kept;
}

Accounts::Registration Accounts::Register() {
    Registration registration{m_store.NextNumber<KeptAccount>(), RandomName()};
    Add(registration.Id, fmt::format("Commander {}", registration.Id)).TokenDigest =
        DigestOf(registration.Token);
    return registration;
}

int Accounts::AddResident(std::string name) {
    const int id = m_store.NextNumber<KeptAccount>();
    Add(id, std::move(name));
    return id;
}

int Accounts::FindByToken(std::string_view token) {
    const std::string digest = DigestOf(token);
    for (const int id : All()) {
        if (m_store.Find<KeptAccount>(id)->TokenDigest == digest) return id;
    }
    return 0;
}

const Account& Accounts::Get(int id) {
    const KeptAccount* const kept = m_store.Find<KeptAccount>(id);
    if (!kept) throw ArgumentException(fmt::format("There is no account {}", id));
    return *kept->State;
}

Account& Accounts::Edit(int id) {
    if (!Exists(id)) throw ArgumentException(fmt::format("There is no account {}", id));
    return *m_store.Edit<KeptAccount>(id).State;
}

}  // namespace zarn::server
