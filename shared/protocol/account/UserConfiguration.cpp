#include "shared/protocol/account/UserConfiguration.h"

#include "shared/protocol/account/Account.h"
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/competitions/Competition.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/lobby/Lobby.h"
#include "shared/protocol/session/Locale.h"

namespace zarn {

RECORD(RarityConfig, PlayerMessages, "com.holmvik.zarn.messages.authorization", 8063,
       {
           FIELD(1, MaxEquipmentLevel),
           FIELD(2, MaxUnitLevel),
           FIELD(3, MinEquipmentLevel),
       })

RECORD(EquipmentConfiguration, PlayerMessages, "com.holmvik.zarn.messages.authorization", 8050,
       {
           FIELD(1, CommonMaxLvl),
           FIELD(2, EpicMaxLvl),
           FIELD(3, RareMaxLvl),
           FIELD(4, RarityConfigs),
           TEXT("EquipmentConfiguration{commonMaxLvl=<CommonMaxLvl>, rareMaxLvl=<RareMaxLvl>, "
                "epicMaxLvl=<EpicMaxLvl>, rarityConfigs=<RarityConfigs>}"),
       })

RECORD(FriendsConfiguration, PlayerMessages, "com.holmvik.zarn.messages.authorization", 8036,
       {
           FIELD(1, FriendsListLimit),
           FIELD(2, IgnoreListLimit),
           FIELD(3, RelationFriendLists),
           TEXT("FriendsConfiguration{relationFriendLists=<RelationFriendLists>, "
                "ignoreListLimit=<IgnoreListLimit>, friendsListLimit=<FriendsListLimit>}"),
       })

RECORD(UserConfiguration, PlayerMessages, "com.holmvik.zarn.messages.authorization", 8037,
       {
           FIELD(1, Account),
           FIELD(3, DeviceQualityConfiguration),
           FIELD(4, Locale),
           FIELD(5, PingHosts),
           FIELD(6, FriendsConfiguration),
           FIELD(7, InboxConfiguration),
           FIELD(9, LobbyConfiguration),
           FIELD(11, ChatConfiguration),
           FIELD(12, GroupMatchingConfiguration),
           FIELD(13, MetaConfiguration),
           FIELD(14, BillingConfiguration),
           FIELD(15, EquipmentConfiguration),
           FIELD(16, ClanConfiguration),
           FIELD(17, AdsConfiguration),
           FIELD(18, AccountCompetitions),
           TEXT("UserConfiguration{account=<Account>, pingHosts=<PingHosts>, "
                "deviceQualityConfiguration=<DeviceQualityConfiguration>, "
                "friendsConfiguration=<FriendsConfiguration>, "
                "inboxConfiguration=<InboxConfiguration>, chatConfiguration=<ChatConfiguration>, "
                "billingConfiguration=<BillingConfiguration>, "
                "equipmentConfiguration=<EquipmentConfiguration>, "
                "metaConfiguration=<MetaConfiguration>, lobbyConfiguration=<LobbyConfiguration>, "
                "groupMatchingConfiguration=<GroupMatchingConfiguration>, "
                "clanConfiguration=<ClanConfiguration>, adsConfiguration=<AdsConfiguration>, "
                "accountCompetitions=<AccountCompetitions>}"),
       })

RECORD(OnlineProfileRequest, PlayerMessages, "com.holmvik.zarn.messages.authorization", 16,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("OnlineProfileRequest{} <Message>"),
       })

RECORD(OnlineProfileAnswer, PlayerMessages, "com.holmvik.zarn.messages.authorization", 17,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(4, UserConfiguration),
           FIELD(5, Status),
           ANSWERS(OnlineProfileRequest),
           TEXT("OnlineProfileAnswer{userConfiguration=<UserConfiguration>} <ConfirmationMessage>"),
       })

}  // namespace zarn
