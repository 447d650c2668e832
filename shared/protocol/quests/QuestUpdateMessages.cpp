/*
 * Gives each quest message its wire layout and its log text: a record number, a number for each
 * field, the domain it belongs to and a template with member names in angle brackets. The client
 * sends a RefreshQuestRequest or a NextDayRequest with lists of scale and group ids, and ANSWERS
 * ties the reply to it. A refresh is answered with the new scales, groups and rewards, but
 * NextDayAnswer has only a status and the sequence numbers. The three other messages bring quest
 * data without being tied to a request. SetAccountQuests asks RecordText for the "Message" text in
 * toShortString, instead of its long template with six groups.
 */
#include "shared/protocol/quests/QuestUpdateMessages.h"

#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/wire/records/RecordText.h"

namespace zarn {

// Field numbers belong to one record and can't be carried over to another. PrizeScaleRewards is 6
// in RefreshQuestAnswer but 3 in RefreshQuestNotification, and QuestGroupsById is 3 in the first
// and 4 in the second, though both structs declare the same three maps. The sequence numbers and
// Status are inherited, yet each record lists them with numbers of its own: ClientSequenceNumber
// is 1 here and 3 in SetAccountQuests. The order of a template is free of the numbers, so
// SetAccountQuests prints its quests (2) before its prize steps (1). SetAccountQuests is also the
// one record here in the BILLING domain; the others are in QUEST.
RECORD(RefreshQuestRequest, PlayerMessages, "com.holmvik.zarn.messages.quest", 1402,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PrizeScaleId),
           FIELD(3, QuestGroupId),
           FIELD(4, ServerSequenceNumber),
           DOMAINS(DomainEnum::QUEST),
           TEXT("RefreshQuestRequest{prizeScaleId=<PrizeScaleId>, questGroupId=<QuestGroupId>} "
                "<Message>"),
       })

RECORD(RefreshQuestAnswer, PlayerMessages, "com.holmvik.zarn.messages.quest", 1403,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PrizeScaleById),
           FIELD(3, QuestGroupsById),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, Status),
           FIELD(6, PrizeScaleRewards),
           ANSWERS(RefreshQuestRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("RefreshQuestAnswer{prizeScaleById=<PrizeScaleById>, "
                "questGroupsById=<QuestGroupsById>, prizeScaleRewards=<PrizeScaleRewards>} "
                "<ConfirmationMessage>"),
       })

RECORD(RefreshQuestNotification, PlayerMessages, "com.holmvik.zarn.messages.daily_update", 6006,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PrizeScaleById),
           FIELD(3, PrizeScaleRewards),
           FIELD(4, QuestGroupsById),
           FIELD(5, ServerSequenceNumber),
           DOMAINS(DomainEnum::QUEST),
           TEXT("RefreshQuestNotification{prizeScaleById=<PrizeScaleById>, "
                "questGroupsById=<QuestGroupsById>, prizeScaleRewards=<PrizeScaleRewards>} <Message>"),
       })

RECORD(NextDayRequest, PlayerMessages, "com.holmvik.zarn.messages.daily_update", 6004,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PrizeScaleId),
           FIELD(3, QuestGroupId),
           FIELD(4, ServerSequenceNumber),
           DOMAINS(DomainEnum::QUEST),
           TEXT("NextDayRequest{prizeScaleId=<PrizeScaleId>, questGroupId=<QuestGroupId>} <Message>"),
       })

RECORD(NextDayAnswer, PlayerMessages, "com.holmvik.zarn.messages.daily_update", 6005,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(NextDayRequest),
           DOMAINS(DomainEnum::QUEST),
           TEXT("NextDayAnswer{} <ConfirmationMessage>"),
       })

RECORD(SetAccountQuests, PlayerMessages, "com.holmvik.zarn.messages.billing", 1004,
       {
           FIELD(1, AccountPrizeSteps),
           FIELD(2, AccountQuests),
           FIELD(3, ClientSequenceNumber),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, AccountQuestReplaces),
           FIELD(6, PrizeScaleRewards),
           FIELD(7, AccountMainScreenQuests),
           FIELD(8, AccountUpgradeQuests),
           DOMAINS(DomainEnum::BILLING),
           TEXT("SetAccountQuests{accountQuests=<AccountQuests>, "
                "accountPrizeSteps=<AccountPrizeSteps>, accountQuestReplaces=<AccountQuestReplaces>, "
                "prizeScaleRewards=<PrizeScaleRewards>, "
                "accountMainScreenQuests=<AccountMainScreenQuests>, "
                "accountUpgradeQuests=<AccountUpgradeQuests>} <Message>"),
       })

RECORD(OpenQuestsAndOffersNotification, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1407,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PrizeScaleById),
           FIELD(3, PrizeScaleRewards),
           FIELD(4, QuestGroupsById),
           FIELD(5, Sales),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, MainScreenQuestsById),
           FIELD(8, AccountUpgradeQuestsById),
           DOMAINS(DomainEnum::QUEST),
           TEXT("OpenQuestsAndOffersNotification{questGroupsById=<QuestGroupsById>, "
                "mainScreenQuestsById=<MainScreenQuestsById>, "
                "accountUpgradeQuestsById=<AccountUpgradeQuestsById>, "
                "prizeScaleById=<PrizeScaleById>, prizeScaleRewards=<PrizeScaleRewards>, "
                "sales=<Sales>} <Message>"),
       })

std::string SetAccountQuests::toShortString() const { return RecordText(*this, "Message"); }

}  // namespace zarn
