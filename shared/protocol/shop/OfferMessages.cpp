#include "shared/protocol/shop/OfferMessages.h"

#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/shop/Offers.h"

namespace zarn {

RECORD(DailyOffersRequest, PlayerMessages, "com.holmvik.zarn.messages.sales", 2100,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::OFFERS),
           TEXT("DailyOffersRequest{} <Message>"),
       })

RECORD(DailyOffersUpdate, PlayerMessages, "com.holmvik.zarn.messages.sales", 2101,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Sales),
           FIELD(3, ServerSequenceNumber),
           DOMAINS(DomainEnum::OFFERS),
           TEXT("DailyOffersUpdate{sales=<Sales>} <Message>"),
       })

RECORD(OffersUpdateRequest, PlayerMessages, "com.holmvik.zarn.messages.sales", 2102,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::OFFERS),
           TEXT("OffersUpdateRequest{} <Message>"),
       })

RECORD(OffersUpdateAnswer, PlayerMessages, "com.holmvik.zarn.messages.sales", 2103,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(OffersUpdateRequest),
           DOMAINS(DomainEnum::OFFERS),
           TEXT("OffersUpdateAnswer{} <ConfirmationMessage>"),
       })

RECORD(OffersUpdateNotification, Offer, "com.holmvik.zarn.messages", 9000,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Offers),
           FIELD(3, ServerSequenceNumber),
           TEXT("OffersUpdateNotification{offers=<Offers>} <Message>"),
       })

}  // namespace zarn
