#pragma once
#include "core/logging/HVException.h"
#include "shared/protocol/dictionaries/Resources.h"
#include "shared/wire/records/Message.h"

namespace zarn {

/// The server refused a request. The parameters tell the answer's class and status.
class ServerNotConfirmedException : public HVException {
 public:
    TYPE_NAME("Holmvik.Common.Network.ServerNotConfirmedException")

    /// Without a message, so that reports are grouped by the class alone.
    ServerNotConfirmedException() : HVException("") {}
    explicit ServerNotConfirmedException(const ConfirmationMessage& answer);

    void SetStatusAndParametersByMessage(const ConfirmationMessage& answer);
    int Status() const { return m_status; }

 private:
    int m_status = 0;
};

namespace MessageHelper {

/// Throws the exception of the request unless the server has agreed.
template <std::derived_from<ServerNotConfirmedException> Reject = ServerNotConfirmedException>
void ThrowIfNotConfirmed(const ConfirmationMessage& answer) {
    if (answer.Confirm()) return;
    if constexpr (std::same_as<Reject, ServerNotConfirmedException>) {
        throw ServerNotConfirmedException(answer);
    } else {
        Reject reject;
        reject.SetStatusAndParametersByMessage(answer);
        throw reject;
    }
}
/// Logs a refusal; says whether the server has agreed.
bool CheckConfirmationMessage(const ConfirmationMessage& answer);
/// Whether the description names a file and its content.
inline bool IsValid(const ResourceDescription* resource) {
    return resource && !resource->Filename.IsEmpty() && !resource->Crc.IsEmpty();
}

}  // namespace MessageHelper

// One class for each request, so that a feature can catch its own refusal and reports are told apart.

#define REQUEST_REJECT(Name)                        \
    HV_EXCEPTION(Name, ServerNotConfirmedException, \
                 "Holmvik.Zarn.ZarnCommon.Exceptions.RequestRejects." #Name)

REQUEST_REJECT(HVAccountsOnlineException);
REQUEST_REJECT(HVBattleCardRequestException);
REQUEST_REJECT(HVBuyAvatarElementException);
REQUEST_REJECT(HVBuyGoodsException);
REQUEST_REJECT(HVCancelJoinToPvPException);
REQUEST_REJECT(HVChangeAvatarElementException);
REQUEST_REJECT(HVEquipmentCheckNewException);
REQUEST_REJECT(HVEquipmentPuOnException);
REQUEST_REJECT(HVEquipmentPutOffException);
REQUEST_REJECT(HVEquipmentSellException);
REQUEST_REJECT(HVEquipmentUpgradeException);
REQUEST_REJECT(HVFindAccountsException);
REQUEST_REJECT(HVGetAllLettersRewardException);
REQUEST_REJECT(HVGetInboxException);
REQUEST_REJECT(HVGetLetterException);
REQUEST_REJECT(HVGetLetterRewardException);
REQUEST_REJECT(HVGetLobbyListException);
REQUEST_REJECT(HVGetPublicAccountsException);
REQUEST_REJECT(HVInboxUpdateException);
REQUEST_REJECT(HVJoinBattleException);
REQUEST_REJECT(HVJoinToPvPException);
REQUEST_REJECT(HVLobbyInviteDeclineException);
REQUEST_REJECT(HVPlayerNameChangeException);
REQUEST_REJECT(HVPrototypeCheckNewException);
REQUEST_REJECT(HVQuestAllRewardsException);
REQUEST_REJECT(HVQuestRewardException);
REQUEST_REJECT(HVReactiveRewardGiveException);
REQUEST_REJECT(HVReactiveRewardInfoException);
REQUEST_REJECT(HVReadAllLettersException);
REQUEST_REJECT(HVRefreshQuestException);
REQUEST_REJECT(HVUpgradeException);

#undef REQUEST_REJECT

HV_EXCEPTION(HVDebugDowngradeException, ServerNotConfirmedException,
             "Holmvik.Zarn.ZarnCommon.Exceptions.Debug.HVDebugDowngradeException");
HV_EXCEPTION(HVDebugUpgradeResourceException, ServerNotConfirmedException,
             "Holmvik.Zarn.ZarnCommon.Exceptions.Debug.HVDebugUpgradeResourceException");

/// A request about a friend or somebody who may become one.
class HVFriendRelationsException : public ServerNotConfirmedException {
 public:
    TYPE_NAME("Holmvik.Zarn.ZarnCommon.Exceptions.RequestRejects.HVFriendRelationsException")
    HVFriendRelationsException(const ConfirmationMessage& answer, int accountId)
        : ServerNotConfirmedException(answer), AccountId(accountId) {}
    const int AccountId;
};

HV_EXCEPTION(HVPingCheckingException, HVException,
             "Holmvik.Zarn.ZarnCommon.Exceptions.HVPingCheckingException");
/// The request never left the client.
HV_EXCEPTION(HVRequestHasNotBeenSentException, HVException,
             "Holmvik.Zarn.ZarnCommon.Exceptions.HVRequestHasNotBeenSentException");

}  // namespace zarn
