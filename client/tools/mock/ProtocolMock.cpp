/*
 * Reads from a JSON file what is to happen to single classes of server messages, and applies it to
 * messages as they come in. DataParts resolves the names in a rule to a record type and a number
 * while the file is read, so a rule that fits nothing ends the reading with an exception.
 * HandleMessage then needs just a search by record type; false from it means that the message is
 * not passed on.
 */
#include "client/tools/mock/ProtocolMock.h"

#include <nlohmann/json.hpp>

#include "platform/device/Files.h"
#include "platform/scene/DataFields.h"
#include "shared/wire/records/Message.h"

namespace zarn::tools {
namespace {

/// Null for a class that the servers do not send.
Ref<OutgoingMessage> MakeMessage(std::string_view className) {
    // Direction shows in the C++ class, so a sample is created and cast: a request of the client
    // is found by name but still yields null.
    for (const RecordType* type : RecordType::All()) {
        if (type->Name == className && type->Form == Wire::Message)
            return boost::dynamic_pointer_cast<OutgoingMessage>(type->Create());
    }
    return nullptr;
}

int ReadStatus(const ConfirmationMessage& answer, const std::string& status) {
    std::vector<std::string_view> names;
    // The answer's own statuses are asked first and win over a general one of the same name.
    for (const NamedValues* constants : {&answer.statuses(), &ConfirmationMessage::Constants()}) {
        if (const std::optional<int> value = constants->ValueOf(status)) return *value;
        for (const auto& [name, value] : constants->Members()) names.push_back(name);
    }
    throw FormatException(fmt::format("'{}' is none of the statuses {}", status, fmt::join(names, ", ")));
}

}  // namespace

void ProtocolMockRuleRecord::DataParts(DataFields& data) {
    data("Action", MockAction);
    const std::string name = data.Get<std::string>("Message").value_or("");
    const Ref<OutgoingMessage> message = MakeMessage(name);
    if (!message) throw FormatException(fmt::format("The servers send no message '{}'", name));
    Message = &message->recordType();
    if (MockAction != ProtocolMockAction::ChangeStatus) return;

    const auto* answer = dynamic_cast<const ConfirmationMessage*>(message.get());
    if (!answer) {
        throw FormatException(fmt::format(
            "ProtocolMockRules contains incorrect rule for ChangeStatus::message with type - {} not "
            "child of ConfirmationMessage",
            name));
    }
    Status = ReadStatus(*answer, data.Get<std::string>("Status").value_or(""));
}

std::vector<ProtocolMockRuleRecord> ProtocolMockMessageHandler::ReadRules(const std::filesystem::path& file) {
    const std::optional<std::string> text = ReadFile(file);
    if (!text) throw IOException(fmt::format("There is no file {}", file.string()));
    std::vector<ProtocolMockRuleRecord> rules;
    DataFields::Within(file.string(), [&] {
        DataFields::ReadAll(DataFields::Json::parse(*text), [&](DataFields& data) { data("Rules", rules); });
    });
    return rules;
}

bool ProtocolMockMessageHandler::HandleMessage(Message& message) {
    const auto rule = std::ranges::find(m_rules, &message.recordType(), &ProtocolMockRuleRecord::Message);
    if (rule == m_rules.end()) return true;
    if (rule->MockAction == ProtocolMockAction::Ignore) return false;
    // The cast is unchecked. It holds because DataParts admits ChangeStatus just for classes
    // derived from ConfirmationMessage; rules built by hand must keep to that.
    static_cast<ConfirmationMessage&>(message).Status = rule->Status;
    return true;
}

}  // namespace zarn::tools
