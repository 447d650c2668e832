/*
 * Lays out the queue of things to show a player and the messages that work through it.
 * NewReactiveRewardItems brings the items, and the client sends a whole item back, first to ask
 * for its content and then to report that it was seen. The info answer has only a status, while
 * the give answer also returns the items that remain, so the client can go on from there.
 */
#include "shared/protocol/rewards/ReactiveRewards.h"

namespace zarn {

// The template prints Type alone, so Caption and Description are sent but don't show up in the
// text. Type is an int with named constants and not an enum, hence no :enum mark.
// ReactiveRewardItem is an IObject with an Id of its own, which is why Id has a field number
// there.
RECORD(ReactiveRewardTypes, CommonCore, "com.holmvik.zarn.entities.reward", 5014,
       {
           FIELD(1, Caption),
           FIELD(2, Description),
           FIELD(3, Type),
           TEXT("ReactiveRewardTypes{type=<Type>}"),
       })

RECORD(ReactiveRewardItem, CommonCore, "com.holmvik.zarn.entities.reward", 5013,
       {
           FIELD(1, CreateTime),
           FIELD(2, Id),
           FIELD(3, Type),
           TEXT("ReactiveRewardItem{id=<Id>, type=<Type>, createTime=<CreateTime:time>}"),
       })

RECORD(NewReactiveRewardItems, PlayerMessages, "com.holmvik.zarn.messages.reward", 1300,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Items),
           FIELD(3, ServerSequenceNumber),
           TEXT("NewReactiveRewardItems{items=<Items>} <Message>"),
       })

RECORD(ReactiveRewardInfoRequest, PlayerMessages, "com.holmvik.zarn.messages.reward", 1301,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Item),
           FIELD(3, ServerSequenceNumber),
           TEXT("ReactiveRewardInfoRequest{item=<Item>} <Message>"),
       })

RECORD(ReactiveRewardInfoAnswer, PlayerMessages, "com.holmvik.zarn.messages.reward", 1302,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ReactiveRewardInfoRequest),
           TEXT("ReactiveRewardInfoAnswer{} <ConfirmationMessage>"),
       })

RECORD(ReactiveRewardGiveRequest, PlayerMessages, "com.holmvik.zarn.messages.reward", 1303,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Item),
           FIELD(3, ServerSequenceNumber),
           TEXT("ReactiveRewardGiveRequest{item=<Item>} <Message>"),
       })

RECORD(ReactiveRewardGiveAnswer, PlayerMessages, "com.holmvik.zarn.messages.reward", 1304,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           FIELD(4, NextReactiveRewardItems),
           ANSWERS(ReactiveRewardGiveRequest),
           TEXT("ReactiveRewardGiveAnswer{nextReactiveRewardItems=<NextReactiveRewardItems>} "
                "<ConfirmationMessage>"),
       })

}  // namespace zarn
