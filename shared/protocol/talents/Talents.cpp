#include "shared/protocol/talents/Talents.h"

#include "shared/protocol/account/AccountArmy.h"

namespace zarn {

RECORD(TalentType, Talents, "com.holmvik.zarn.entities", 1500,
       {
           FIELD(1, Description),
           FIELD(3, Name),
           FIELD(4, Rarity),
           FIELD(5, RealEffectValue),
           FIELD(6, VisualEffectValue),
           TEXT("TalentType{name=<Name>, description=<Description>, rarity=<Rarity>, "
                "realEffectValue=<RealEffectValue>, visualEffectValue=<VisualEffectValue>} <Entity>"),
       })

RECORD(Milestone, Talents, "com.holmvik.zarn.entities", 1501,
       {
           FIELD(1, DivisionNumber),
           MAP_VERSION(2),
           TEXT("Milestone{, divisionNumber=<DivisionNumber>} <Entity>"),
       })

RECORD(MilestoneElement, Talents, "com.holmvik.zarn.entities", 1502,
       {
           FIELD(1, Column),
           FIELD(2, Contrib),
           FIELD(3, CostMap),
           FIELD(5, MilestoneId),
           FIELD(6, Row),
           FIELD(7, TalentTypeId),
           TEXT("MilestoneElement{, row=<Row>, column=<Column>, talentTypeId=<TalentTypeId>, "
                "costMap=<CostMap>, contrib=<Contrib>, milestoneId=<MilestoneId>} <Entity>"),
       })

RECORD(SetAccountTalents, PlayerMessages, "com.holmvik.zarn.messages.talent", 6010,
       {
           FIELD(1, AccountTalents),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("SetAccountTalents{accountTalents=<AccountTalents>} <Message>"),
       })

RECORD(TalentUpgradeRequest, PlayerMessages, "com.holmvik.zarn.messages.talent", 6011,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, MilestoneElementId),
           TEXT("TalentUpgradeRequest{milestoneElementId=<MilestoneElementId>} <Message>"),
       })

RECORD(TalentUpgradeAnswer, PlayerMessages, "com.holmvik.zarn.messages.talent", 6012,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(TalentUpgradeRequest),
           TEXT("TalentUpgradeAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn
