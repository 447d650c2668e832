/*
 * Describes the messages that lead a player to a battle as records, and builds the text of one of
 * them by hand. A join request for PvE or PvP gets its answer by ANSWERS; later notifications tell
 * that matching has finished or been cancelled, or call the player to the battle. The join pairs
 * belong to the domain BATTLE_JOIN, the cancel pair and the notifications to MATCHING.
 * GoToBattleProposal and GoToBattleConfirmation name no domain, and the confirmation is not tied
 * to the proposal by ANSWERS.
 */
#include "shared/protocol/matching/MatchingMessages.h"

#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/session/HostAddress.h"
#include "shared/wire/records/RecordText.h"

namespace zarn {

// Field numbers are separate for each record, even for messages that look alike: HostAddresses is
// 11 in GoToBattleNotification but 9 in GoToBattleProposal, and Description is 5 in the one and 4
// in the other. Both also skip numbers, so fields must not be renumbered to close the gaps. The
// patterns differ in detail too: this one names the whole Mission, JoinToPvpRequest only its id.
// PlayerSessionId is marked secret in both patterns that name it, and a new pattern with that
// field needs the same mark.
RECORD(JoinToPveRequest, PlayerMessages, "com.holmvik.zarn.messages.matching", 2600,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Difficulty),
           FIELD(3, Mission),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, GaiName),
           DOMAINS(DomainEnum::BATTLE_JOIN),
           TEXT("JoinToPveRequest{mission=<Mission>, difficulty=<Difficulty>, gaiName=<GaiName>} "
                "<Message>"),
       })

RECORD(JoinToPveAnswer, PlayerMessages, "com.holmvik.zarn.messages.matching", 2601,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(JoinToPveRequest),
           DOMAINS(DomainEnum::BATTLE_JOIN),
           TEXT("JoinToPveAnswer{} <ConfirmationMessage>"),
       })

RECORD(JoinToPvpRequest, PlayerMessages, "com.holmvik.zarn.messages.matching", 2602,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, DebugState),
           FIELD(3, FactionId),
           FIELD(4, Mission),
           FIELD(5, Players),
           FIELD(6, ServerSequenceNumber),
           FIELD(7, MissionType),
           FIELD(8, GaiName),
           FIELD(9, CompetitionId),
           DOMAINS(DomainEnum::BATTLE_JOIN),
           TEXT("JoinToPvpRequest{debugState=<DebugState>, players=<Players>, factionId=<FactionId>, "
                "mission=MissionDescription{<Mission:id>}, missionType=<MissionType>, "
                "gaiName=<GaiName>, competitionId=<CompetitionId>} <Message>"),
       })

RECORD(JoinToPvpAnswer, PlayerMessages, "com.holmvik.zarn.messages.matching", 2603,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(JoinToPvpRequest),
           DOMAINS(DomainEnum::BATTLE_JOIN),
           TEXT("JoinToPvpAnswer{} <ConfirmationMessage>"),
       })

RECORD(CancelJoinToPvpRequest, PlayerMessages, "com.holmvik.zarn.messages.matching", 2640,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("CancelJoinToPvpRequest{} <Message>"),
       })

RECORD(CancelJoinToPvpAnswer, PlayerMessages, "com.holmvik.zarn.messages.matching", 2641,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(CancelJoinToPvpRequest),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("CancelJoinToPvpAnswer{} <ConfirmationMessage>"),
       })

RECORD(MatchingFinishedNotification, PlayerMessages, "com.holmvik.zarn.messages.matching", 2659,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Start),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("MatchingFinishedNotification{start=<Start>} <Message>"),
       })

RECORD(MatchingCancellationNotification, PlayerMessages, "com.holmvik.zarn.messages.matching", 2750,
       {
           FIELD(1, Cause),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::MATCHING),
       })

RECORD(GoToBattleNotification, PlayerMessages, "com.holmvik.zarn.messages.matching", 2660,
       {
           FIELD(4, ClientSequenceNumber),
           FIELD(5, Description),
           FIELD(8, ServerSequenceNumber),
           FIELD(9, PlayerSessionId),
           FIELD(10, BattleUrls),
           FIELD(11, HostAddresses),
           FIELD(12, MinimapId),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("GoToBattleNotification{hostAddresses=<HostAddresses>, description=<Description>, "
                "playerSessionId='<PlayerSessionId:secret>', battleUrls=<BattleUrls>, "
                "minimapId=<MinimapId>} <Message>"),
       })

RECORD(GoToBattleProposal, PlayerMessages, "com.holmvik.zarn.messages.matching", 2680,
       {
           FIELD(3, ClientSequenceNumber),
           FIELD(4, Description),
           FIELD(7, ServerSequenceNumber),
           FIELD(8, PlayerSessionId),
           FIELD(9, HostAddresses),
           FIELD(10, Started),
           FIELD(11, Incompatible),
           TEXT("GoToBattleProposal{hostAddresses=<HostAddresses>, description=<Description>, "
                "playerSessionId='<PlayerSessionId:secret>', started='<Started>', "
                "incompatible='<Incompatible>'} <Message>"),
       })

RECORD(GoToBattleConfirmation, PlayerMessages, "com.holmvik.zarn.messages.matching", 2681,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Confirm),
           FIELD(3, ServerSequenceNumber),
           TEXT("GoToBattleConfirmation{confirm=<Confirm>} <Message>"),
       })

std::string MatchingCancellationNotification::ToString() const {
    // The record of this type has no TEXT, so its string is made here. Doubled braces print as
    // single ones, the first {} takes the text for Cause and the second the text that RecordText
    // gives for the Message part. ConstantText gets the type's constants and the prefix CANCEL_; a
    // cause of 7, for example, is CANCEL_ENEMY_NOT_FOUND. Causes 10 to 12 have names without that
    // prefix.
    return fmt::format("MatchingCancellationNotification{{cause={}}} {}",
                       ConstantText(Constants(), "CANCEL_", Cause), RecordText(*this, "Message"));
}

}  // namespace zarn
