#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

struct AccountSales;
struct Offer;

/// Asks for the offers of a new day; they come in a DailyOffersUpdate.
struct DailyOffersRequest : Message {
    RECORD_CLASS(DailyOffersRequest)
};

struct DailyOffersUpdate : OutgoingMessage {
    RECORD_CLASS(DailyOffersUpdate)
    Ref<AccountSales> Sales;
};

/// Asks for new offers; they come in an OffersUpdateNotification.
struct OffersUpdateRequest : Message {
    RECORD_CLASS(OffersUpdateRequest)
    using Answer = struct OffersUpdateAnswer;
};

struct OffersUpdateAnswer : ConfirmationMessage {
    RECORD_CLASS(OffersUpdateAnswer)
};

/// All offers that the player has now.
struct OffersUpdateNotification : OutgoingMessage {
    RECORD_CLASS(OffersUpdateNotification)
    List<Ref<Offer>> Offers;
};

}  // namespace zarn
