/*
 * Checks the dispatcher through what its listeners hear and what it logs. The fixture's ears write
 * into one shared list, so a single comparison covers both who was called and in what order.
 * Errors are read from a captured log that is emptied at each reading. Several tests change
 * listeners from inside a callback, to pin down what still applies to the message being
 * dispatched.
 */
#include "client/net/messages/MessageDispatcher.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "shared/protocol/session/HandshakeMessages.h"
#include "shared/protocol/session/PingMessages.h"
#include "shared/wire/frames/NetworkErrors.h"

namespace zarn::net {
namespace {

using testing::ElementsAre;

// The order of the members matters: Heard stands before the ears that refer to it, and the
// dispatcher is destroyed before the ears.
class MessageDispatcherTest : public testing::Test {
 protected:
    /// Notes what it hears as "name:type".
    struct Ear : EventListener {
        Ear(std::string name, std::vector<std::string>& heard) : Name(std::move(name)), Heard(heard) {}
        void Hear(Message& message) { Heard.push_back(fmt::format("{}:{}", Name, message.Type())); }
        void HearPing(Ping& ping) { Hear(ping); }
        void Fail(Message& message) {
            Hear(message);
            throw Exception("A careless listener");
        }
        std::string Name;
        std::vector<std::string>& Heard;
    };

    // By default the message carries no number, so tests that are not about the sequence do not
    // trip its check.
    void Dispatch(Ref<Message> message, int number = Message::NOT_ENUMERATED_MESSAGE) {
        message->ServerSequenceNumber = number;
        Dispatcher.Dispatch(*message);
    }
    /// What went wrong since the last call.
    std::vector<std::string> Errors() {
        // Takes the entries out of the log, so the next call starts afresh. Other levels are
        // dropped, since each dispatch also writes an info line.
        std::vector<std::string> errors = std::exchange(m_log.Entries, {});
        std::erase_if(errors, [](const std::string& entry) { return entry[0] != 'E'; });
        return errors;
    }

    TestLog m_log;
    std::vector<std::string> Heard;
    Ear One{"one", Heard}, Two{"two", Heard};
    MessageDispatcher Dispatcher;
    const int PingType = Ping::Record.Id, GreetingType = GreetingMessage::Record.Id;
};

// The second list names PingType twice and the global handler is registered twice, yet each is
// called once per message. The first "one:100" comes from the global handler, the second from
// HearPing.
TEST_F(MessageDispatcherTest, CallsListenersInTheirOrderAndTheGlobalOnesFirst) {
    Dispatcher.Register(&One, &Ear::HearPing);
    Dispatcher.Register({PingType, PingType, GreetingType}, {&Two, &Ear::Hear});
    const Subscription third = Dispatcher.Subscribe<Ping>([this](Ping&) { Heard.push_back("third"); });
    Dispatcher.RegisterGlobalMessageHandler({&One, &Ear::Hear});
    Dispatcher.RegisterGlobalMessageHandler({&One, &Ear::Hear});
    Dispatch(New<Ping>());
    Dispatch(New<GreetingMessage>());
    EXPECT_THAT(Heard, ElementsAre("one:100", "one:100", "two:100", "third", "one:3", "two:3"));
}

// The listener is refused for GreetingType although it only listens for PingType: the registration
// is looked up by object and function, not by type.
TEST_F(MessageDispatcherTest, AListenerStandsInOneRegistration) {
    Dispatcher.Register(PingType, {&One, &Ear::Hear});
    EXPECT_FALSE(Dispatcher.SafeRegister(GreetingType, {&One, &Ear::Hear}));
    EXPECT_THROW(Dispatcher.Register(GreetingType, {&One, &Ear::Hear}), NetworkException);
    EXPECT_THROW(Dispatcher.Register(std::vector<int>{}, {&Two, &Ear::Hear}), NetworkException);
    EXPECT_TRUE(Dispatcher.SafeUnregister({&One, &Ear::Hear}));
    EXPECT_FALSE(Dispatcher.SafeUnregister({&One, &Ear::Hear}));
    Dispatcher.Unregister({&One, &Ear::Hear});
    EXPECT_THAT(Errors(), ElementsAre("E Failed to unregister the listener, it has not been registered"));
}

// The failing global handler keeps One's global handler from being called, but not the listeners.
// Hence "two:100" from the global row, then "one:100" and "two:100" from the listeners, with one
// error for each failure.
TEST_F(MessageDispatcherTest, AFailingListenerDoesNotStopTheOthers) {
    Dispatcher.Register(PingType, {&One, &Ear::Fail});
    Dispatcher.Register(PingType, {&Two, &Ear::Hear});
    Dispatcher.RegisterGlobalMessageHandler({&Two, &Ear::Fail});
    Dispatcher.RegisterGlobalMessageHandler({&One, &Ear::Hear});  // behind one that fails
    Dispatch(New<Ping>());
    EXPECT_THAT(Heard, ElementsAre("two:100", "one:100", "two:100"));
    EXPECT_THAT(Errors(), ElementsAre("E Global message handling caused an exception :> Exception",
                                      "E Message handling caused an exception :> Exception"));
}

// During the first ping Two is already unregistered but still called, and One is registered but
// not yet called. The callback uses the Safe variants because it runs twice, and the second time
// Register would throw.
TEST_F(MessageDispatcherTest, ChangesOfTheListenersCountFromTheNextMessage) {
    const Subscription first = Dispatcher.Subscribe<Ping>([&](Ping&) {
        Heard.push_back("first");
        Dispatcher.SafeUnregister({&Two, &Ear::Hear});
        Dispatcher.SafeRegister(PingType, {&One, &Ear::Hear});
    });
    Dispatcher.Register(PingType, {&Two, &Ear::Hear});
    Dispatch(New<Ping>());
    Dispatch(New<Ping>());
    EXPECT_THAT(Heard, ElementsAre("first", "two:100", "first", "one:100"));
}

// The global handler of One hears nothing throughout, as nobody listens for the type. Only the
// first and third pings are logged as errors; the second goes to Two.
TEST_F(MessageDispatcherTest, MessagesThatNobodyListensForAreErrorsOrGoToTheirHandlers) {
    Dispatcher.RegisterGlobalMessageHandler({&One, &Ear::Hear});
    Dispatch(New<Ping>());
    EXPECT_THAT(Errors(), ElementsAre("E Message was not handled"));
    Dispatcher.RegisterUnhandledMessageHandler({&Two, &Ear::Hear});
    Dispatch(New<Ping>());
    Dispatcher.UnregisterUnhandledMessageHandler({&Two, &Ear::Hear});
    Dispatch(New<Ping>());
    EXPECT_THAT(Heard, ElementsAre("two:100"));
    EXPECT_THAT(Errors(), ElementsAre("E Message was not handled"));
}

TEST_F(MessageDispatcherTest, GapsInTheServersNumbersAreErrors) {
    const Subscription listening = Dispatcher.Subscribe<Ping>([](Ping&) {});
    // Here -1 is a message without a number, so 3 still follows 2. Only the step from 3 to 5 is an
    // error.
    for (const int number : {1, 2, -1, 3, 5, 6}) Dispatch(New<Ping>(), number);
    // Without the reset, the 1 after 6 would be a second error.
    Dispatcher.ResetServerSequenceNumber();
    Dispatch(New<Ping>(), 1);
    EXPECT_THAT(
        Errors(),
        ElementsAre("E MessageDispatcher::Inconsistent server sequence number of the dispatched message"));
}

// The hook withholds number 1, so only number 2 is heard. That no error is logged shows that the
// withheld number was noted as the last one.
TEST_F(MessageDispatcherTest, AHookMayKeepAMessageAndClearForgetsTheListeners) {
    MessageDispatcher dispatcher([](Message& message) { return message.ServerSequenceNumber != 1; });
    dispatcher.Register(&One, &Ear::HearPing);
    const auto ping = New<Ping>();
    for (const int number : {1, 2}) {
        ping->ServerSequenceNumber = number;
        dispatcher.Dispatch(*ping);
    }
    EXPECT_THAT(Heard, ElementsAre("one:100"));
    EXPECT_THAT(Errors(), ElementsAre());
    dispatcher.Clear();
    dispatcher.Dispatch(*ping);
    EXPECT_THAT(Heard, ElementsAre("one:100"));
}

// The first callback ends both others while the dispatch already holds them in its copied list.
// The subscription is skipped by its HasEnded flag, the ear by the expired life of its object.
TEST_F(MessageDispatcherTest, WhatHasEndedIsNotCalledForTheSameMessage) {
    auto ear = std::make_unique<Ear>("ended", Heard);
    // Declared ahead and filled in later, so that the first callback can refer to it and still
    // stands before it in the list.
    Subscription second;
    const Subscription first = Dispatcher.Subscribe<Ping>([&](Ping&) {
        second.Dispose();
        ear.reset();
    });
    second = Dispatcher.Subscribe<Ping>([this](Ping& ping) { Two.Hear(ping); });
    Dispatcher.Register(ear.get(), &Ear::HearPing);
    Dispatch(New<Ping>());
    EXPECT_THAT(Heard, ElementsAre());
}

// The second registration names the same address and function as the first, and is accepted only
// because an ended listener does not equal a living one. After the reset nobody is left for the
// type, so the last ping goes to the unhandled handler.
TEST_F(MessageDispatcherTest, AnObjectThatHasEndedHoldsNoPlace) {
    Dispatcher.RegisterUnhandledMessageHandler({&One, &Ear::Hear});
    std::optional<Ear> ear;  // each one stands at the same address
    Dispatcher.Register(&ear.emplace("first", Heard), &Ear::HearPing);
    Dispatcher.Register(&ear.emplace("second", Heard), &Ear::HearPing);
    Dispatch(New<Ping>());
    ear.reset();
    Dispatch(New<Ping>());
    EXPECT_THAT(Heard, ElementsAre(testing::StartsWith("second"), testing::StartsWith("one")));
}

}  // namespace
}  // namespace zarn::net
