#include "server/game/Accounts.h"

#include <nlohmann/json.hpp>

#include "core/logging/HVLogger.h"
#include "core/text/ConvertUtils.h"
#include "platform/device/Files.h"
#include "platform/values/Digest.h"
#include "server/Secrets.h"

namespace zarn::server {

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(StoredAccount, Id, TokenDigest, Name, WonMissions)

namespace {

std::string DigestOf(std::string_view token) { return ConvertUtils::ToHexString(Sha256(token)); }

}  // namespace

Accounts::Accounts(std::filesystem::path folder) : m_folder(std::move(folder)) {
    std::error_code noFolderYet;
    for (const auto& file : std::filesystem::directory_iterator(m_folder, noFolderYet)) {
        if (file.path().extension() != ".json") continue;
        m_highestId = std::max(m_highestId, std::atoi(file.path().stem().c_str()));
        try {
            const auto account = nlohmann::json::parse(ReadFile(file).value_or("")).get<StoredAccount>();
            m_accounts[account.Id] = account;
        } catch (const nlohmann::json::exception& failure) {
            HVLogger::WarningFmt("Server::The account in {} cannot be read: {}", file.path().string(),
                                 failure.what());
        }
    }
}

Accounts::Registration Accounts::Register() {
    const int id = ++m_highestId;
    std::string token = RandomName();
    const StoredAccount account{
        .Id = id, .TokenDigest = DigestOf(token), .Name = fmt::format("Commander {}", id)};
    Save(account);
    return {m_accounts[id] = account, std::move(token)};
}

StoredAccount* Accounts::FindByToken(std::string_view token) {
    const std::string digest = DigestOf(token);
    const auto found = std::ranges::find_if(
        m_accounts, [&](const auto& entry) { return entry.second.TokenDigest == digest; });
    return found == m_accounts.end() ? nullptr : &found->second;
}

void Accounts::Save(const StoredAccount& account) const {
    WriteFile(m_folder / fmt::format("{}.json", account.Id), nlohmann::json(account).dump(4));
}

}  // namespace zarn::server
