#pragma once
#include "shared/wire/records/Message.h"

// The tutorial outside battles is made of chains of tasks.

namespace zarn {

/// How far a player is on a chain.
struct TutorialChain : IObject {
    RECORD_CLASS(TutorialChain)
    int Id{};
    int Version{};
    int CompletedTaskIndex{};  // the last task that is done

    TutorialChain() = default;
    TutorialChain(int id, int version, int completedTaskIndex)
        : Id(id), Version(version), CompletedTaskIndex(completedTaskIndex) {}
};

struct SetTutorialDataRequest : Message {
    RECORD_CLASS(SetTutorialDataRequest)
    using Answer = struct SetTutorialDataAnswer;
    Text TutorialData;
};

struct SetTutorialDataAnswer : ConfirmationMessage {
    RECORD_CLASS(SetTutorialDataAnswer)
    STATUSES(STATUS_ERROR = 1)
};

/// A chain begins.
struct ActivateTutorialChainRequest : Message {
    RECORD_CLASS(ActivateTutorialChainRequest)
    using Answer = struct ActivateTutorialChainAnswer;
    int ChainId{};
    int Version{};
};

struct ActivateTutorialChainAnswer : ConfirmationMessage {
    RECORD_CLASS(ActivateTutorialChainAnswer)
    STATUSES(TUTORIAL_CHAIN_ALREADY_ACTIVATED = 1)
};

/// The chain's current task is done.
struct CompleteTutorialTaskRequest : Message {
    RECORD_CLASS(CompleteTutorialTaskRequest)
    using Answer = struct CompleteTutorialTaskAnswer;
    int ChainId{};
};

struct CompleteTutorialTaskAnswer : ConfirmationMessage {
    RECORD_CLASS(CompleteTutorialTaskAnswer)
    STATUSES(TUTORIAL_CHAIN_NOT_EXIST = 1)
};

struct UnlockSectionsAndSkipTutorialNotification : OutgoingMessage {
    RECORD_CLASS(UnlockSectionsAndSkipTutorialNotification)
    int AccountId{};

    UnlockSectionsAndSkipTutorialNotification() = default;
    explicit UnlockSectionsAndSkipTutorialNotification(int accountId) : AccountId(accountId) {}
};

struct CompleteMetaTutorialNotification : OutgoingMessage {
    RECORD_CLASS(CompleteMetaTutorialNotification)
    int AccountId{};

    CompleteMetaTutorialNotification() = default;
    explicit CompleteMetaTutorialNotification(int accountId) : AccountId(accountId) {}
};

struct SkipCurrentTutorialTaskNotification : OutgoingMessage {
    RECORD_CLASS(SkipCurrentTutorialTaskNotification)
    int AccountId{};

    SkipCurrentTutorialTaskNotification() = default;
    explicit SkipCurrentTutorialTaskNotification(int accountId) : AccountId(accountId) {}
};

}  // namespace zarn
