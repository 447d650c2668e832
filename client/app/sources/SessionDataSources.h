#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "shared/protocol/account/UserConfiguration.h"

// What the server has told of the player. After a reset most of them still give what they had.

namespace zarn {

struct AccountQuests;
struct AccountSales;
struct AdsInfo;
enum class AdsType : int;
struct PublicClanInfo;

/// Holds one record.
template <class T>
class RecordDataSource : public IAsyncDataSource {
 public:
    void SetData(Ref<T> record) {
        m_record = std::move(record);
        SetDataReady();
    }

 protected:
    enum class OnReset { Keep, Forget, StayReady };

    explicit RecordDataSource(OnReset onReset = OnReset::Keep)
        : IAsyncDataSource({.Resettable = onReset != OnReset::StayReady, .OnPostReset = [this, onReset] {
                                if (onReset == OnReset::Forget) m_record = nullptr;
                            }}) {}

    Ref<T> m_record;
};

class AccountDataSource : public RecordDataSource<Account> {
 public:
    /// The account as it was at the logon, but for its results in battles. What changes later is known to the
    /// keepers in `account/` and their neighbours: the purse to PersistentCurrencyRepository, for example.
    const Ref<zarn::Account>& Account() const { return m_record; }
};

class QuestsDataSource : public RecordDataSource<AccountQuests> {
 public:
    const Ref<AccountQuests>& Quests() const { return m_record; }
};

class SalesDataSource : public RecordDataSource<AccountSales> {
 public:
    const Ref<AccountSales>& Sales() const { return m_record; }
    /// Sales without daily offers never make it ready.
    void SetData(Ref<AccountSales> sales, bool isSetDataReady);
};

/// The parts of the configuration that have no source of their own.
class UserConfigurationDataSource : public RecordDataSource<UserConfiguration> {
 public:
    UserConfigurationDataSource() { m_record = New<UserConfiguration>(); }

    const auto& InboxConfiguration() const { return m_record->InboxConfiguration; }
    const auto& LobbyConfiguration() const { return m_record->LobbyConfiguration; }
    const auto& GroupMatchingConfiguration() const { return m_record->GroupMatchingConfiguration; }
    const auto& FriendsConfiguration() const { return m_record->FriendsConfiguration; }
    const auto& MetaConfiguration() const { return m_record->MetaConfiguration; }
};

class ChatConfigurationDataSource : public RecordDataSource<ChatConfiguration> {
 public:
    ChatConfigurationDataSource() : RecordDataSource(OnReset::Forget) {}

    const Ref<zarn::ChatConfiguration>& ChatConfiguration() const { return m_record; }
    /// None changes nothing.
    void SetChatConfiguration(Ref<zarn::ChatConfiguration> configuration) {
        if (configuration) SetData(std::move(configuration));
    }

 private:
    using RecordDataSource::SetData;
};

class BillingConfigurationDataSource : public RecordDataSource<BillingConfiguration> {
 public:
    const Ref<zarn::BillingConfiguration>& BillingConfiguration() const { return m_record; }
};

class EquipmentConfigurationDataSource : public RecordDataSource<EquipmentConfiguration> {
 public:
    EquipmentConfigurationDataSource() : RecordDataSource(OnReset::Forget) {}

    const Ref<zarn::EquipmentConfiguration>& EquipmentConfiguration() const { return m_record; }
    /// None changes nothing.
    void SetData(Ref<zarn::EquipmentConfiguration> configuration) {
        if (configuration) RecordDataSource::SetData(std::move(configuration));
    }
};

class ClanConfigurationDataSource : public RecordDataSource<ClanConfiguration> {
 public:
    ClanConfigurationDataSource() : RecordDataSource(OnReset::StayReady) {}

    const Ref<ClanConfiguration>& GetClanConfiguration() const { return m_record; }
};

class CompetitionConfigurationDataSource : public RecordDataSource<CompetitionConfiguration> {
 public:
    CompetitionConfigurationDataSource() : RecordDataSource(OnReset::Forget) {}

    const Ref<zarn::CompetitionConfiguration>& CompetitionConfiguration() const { return m_record; }
};

class AdsConfigurationDataSource : public RecordDataSource<AdsConfiguration> {
 public:
    AdsConfigurationDataSource() : RecordDataSource(OnReset::StayReady) {}

    /// Empty where the server has named none; throws until the source is ready.
    Map<AdsType, Ref<AdsInfo>> AdsInfos() const;
};

class PublicClanDataSource : public RecordDataSource<PublicClanInfo> {
 public:
    PublicClanDataSource() : RecordDataSource(OnReset::StayReady) {}

    /// None for a player without a clan.
    const Ref<PublicClanInfo>& PublicClan() const { return m_record; }
};

/// Gives every source its part of the player's profile, as it comes with the logon.
class OnlineProfileDataSources {
 public:
    struct Needs {
        std::shared_ptr<UserConfigurationDataSource> User;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<QuestsDataSource> Quests;
        std::shared_ptr<SalesDataSource> Sales;
        std::shared_ptr<ChatConfigurationDataSource> Chat;
        std::shared_ptr<BillingConfigurationDataSource> Billing;
        std::shared_ptr<EquipmentConfigurationDataSource> Equipment;
        std::shared_ptr<PublicClanDataSource> PublicClan;
        std::shared_ptr<ClanConfigurationDataSource> Clan;
        std::shared_ptr<AdsConfigurationDataSource> Ads;
        std::shared_ptr<CompetitionConfigurationDataSource> Competitions;
    };

    explicit OnlineProfileDataSources(Needs needs) : m(std::move(needs)) {}

    void SetData(const Ref<UserConfiguration>& profile) const;

 private:
    const Needs m;
};

}  // namespace zarn
