#include "shared/protocol/tutorial/TutorialMessages.h"

namespace zarn {

RECORD(TutorialChain, PlayerMessages, "com.holmvik.zarn.entities.tutorial", 8047,
       {
           FIELD(1, CompletedTaskIndex),
           FIELD(2, Id),
           FIELD(3, Version),
           TEXT("TutorialChain{id=<Id>, version=<Version>, completedTaskIndex=<CompletedTaskIndex>}"),
       })

RECORD(SetTutorialDataRequest, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1012,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, TutorialData),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("SetTutorialDataRequest{tutorialData='<TutorialData>'}"),
       })

RECORD(SetTutorialDataAnswer, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1013,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(SetTutorialDataRequest),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("SetTutorialDataAnswer{} <ConfirmationMessage>"),
       })

RECORD(ActivateTutorialChainRequest, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1014,
       {
           FIELD(1, ChainId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Version),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("ActivateTutorialChainRequest{chainId=<ChainId>, version=<Version>}"),
       })

RECORD(ActivateTutorialChainAnswer, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1015,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ActivateTutorialChainRequest),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("ActivateTutorialChainAnswer{} <ConfirmationMessage>"),
       })

RECORD(CompleteTutorialTaskRequest, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1016,
       {
           FIELD(1, ChainId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("CompleteTutorialTaskRequest{chainId=<ChainId>}"),
       })

RECORD(CompleteTutorialTaskAnswer, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 1017,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(CompleteTutorialTaskRequest),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("CompleteTutorialTaskAnswer{} <ConfirmationMessage>"),
       })

RECORD(UnlockSectionsAndSkipTutorialNotification, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 6007,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("UnlockSectionsAndSkipTutorialNotification{accountId=<AccountId>}"),
       })

RECORD(CompleteMetaTutorialNotification, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 6013,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("CompleteMetaTutorialNotification{accountId=<AccountId>}"),
       })

RECORD(SkipCurrentTutorialTaskNotification, PlayerMessages, "com.holmvik.zarn.messages.tutorial", 6014,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::TUTORIAL),
           TEXT("SkipCurrentTutorialTaskNotification{accountId=<AccountId>}"),
       })

}  // namespace zarn
