/*
 * Tests the mock from the text of its rules to what listeners hear. One test sends three messages
 * through a real dispatcher with the mock bound in the container; the other feeds single faulty
 * rules to the reader and looks at the exception text. Both write their rules to a file in a
 * temporary folder, so ReadRules is covered as well.
 */
#include "client/tools/mock/ProtocolMock.h"

#include <gmock/gmock.h>

#include "client/connector/services/NetworkInstaller.h"
#include "core/testing/TestLog.h"
#include "platform/device/Files.h"
#include "platform/testing/TestFolder.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/matching/MatchingMessages.h"
#include "shared/protocol/session/PingMessages.h"

namespace zarn::tools {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ProtocolMockTest : public testing::Test {
 protected:
    std::vector<ProtocolMockRuleRecord> Read(std::string_view rules) {
        const auto file = m_folder.Path / "mock.json";
        // Doubled braces are how fmt writes single ones, and the pair in the middle takes the
        // rules. Braces inside the rules are left alone, as they come in as an argument.
        WriteFile(file, fmt::format(R"({{"Rules": [{}]}})", rules));
        return ProtocolMockMessageHandler::ReadRules(file);
    }
    std::string FaultOf(std::string_view rule) {
        try {
            Read(rule);
        } catch (const FormatException& fault) {
            return fault.what();
        }
        // Reached when the rule was accepted; the empty text then fails each HasSubstr below.
        return "";
    }

    TestLog m_log;
    TestFolder m_folder;
};

TEST_F(ProtocolMockTest, MessagesAreLostAndAnswersChangedOnTheirWayToTheListeners) {
    Container services;
    services.Bind<net::IProtocolMockMessageHandler>().FromInstance(
        std::make_shared<ProtocolMockMessageHandler>(Read(R"(
            {"Message": "Ping"},
            {"Message": "JoinToPveAnswer", "Action": "ChangeStatus", "Status": "STATUS_SERVICE_UNAVAILABLE"},
            {"Message": "JoinToPveAnswer"})")));
    const auto network = net::NetworkInstaller::UseNetworking(services, "Main", 1000);
    std::vector<std::string> heard;
    const Subscription listening = network->Dispatcher().Subscribe(
        {Ping::Record.Id, SetAccountFeatures::Record.Id, JoinToPveAnswer::Record.Id}, [&](Message& message) {
            const auto* answer = dynamic_cast<const ConfirmationMessage*>(&message);
            heard.push_back(answer ? answer->StatusText() : std::string(message.recordType().Name));
        });
    int number = 0;
    for (const Ref<Message>& message : std::initializer_list<Ref<Message>>{
             New<Ping>(), New<SetAccountFeatures>(), New<JoinToPveAnswer>()}) {
        message->ServerSequenceNumber = ++number;
        network->Dispatcher().Dispatch(*message);
    }
    // Ping has a rule without Action, which means Ignore, so it is missing. SetAccountFeatures has
    // no rule and passes. JoinToPveAnswer arrives because its first rule counts; the second would
    // have dropped it.
    EXPECT_THAT(heard, ElementsAre("SetAccountFeatures", "STATUS_SERVICE_UNAVAILABLE (101)"));
    EXPECT_THAT(m_log.Copy(), testing::Not(testing::Contains(testing::StartsWith("E "))));
    network->Dispose();
}

TEST_F(ProtocolMockTest, ARuleThatFitsNothingIsRefused) {
    EXPECT_THAT(FaultOf(R"({"Message": "Pong"})"), HasSubstr("no message 'Pong'"));
    EXPECT_THAT(FaultOf(R"({"Message": "JoinToPveRequest"})"), HasSubstr("no message 'JoinToPveRequest'"));
    // The class is checked before the status, so the absent Status is not what gets reported.
    EXPECT_THAT(FaultOf(R"({"Message": "SetAccountFeatures", "Action": "ChangeStatus"})"),
                HasSubstr("type - SetAccountFeatures not child of ConfirmationMessage"));
    EXPECT_THAT(FaultOf(R"({"Message": "JoinToPveAnswer", "Action": "ChangeStatus", "Status": "NO"})"),
                HasSubstr("STATUS_CONFIRMED, STATUS_EXCEPTION"));
}

}  // namespace
}  // namespace zarn::tools
