#pragma once
#include <filesystem>
#include <optional>
#include <vector>

#include "client/net/messages/IProtocolMockMessageHandler.h"
#include "platform/values/Enum.h"

namespace zarn {
class DataFields;
class RecordType;
}  // namespace zarn

namespace zarn::tools {

ENUM(ProtocolMockAction, Ignore, ChangeStatus)

/// What happens to the messages of one class. Those of classes that derive from it are others.
struct ProtocolMockRuleRecord {
    ProtocolMockAction MockAction{};
    const RecordType* Message = nullptr;
    int Status = 0;  // for ChangeStatus

    /// Throws FormatException for a class that no server sends, and for a status that it does not have.
    void DataParts(DataFields& data);
};

/// Keeps messages of the servers from the client, or lets answers arrive with another status, as a file says:
///
///     {"Rules": [
///         {"Message": "SetAccountFeatures"},
///         {"Message": "BuyGoodsAnswer", "Action": "ChangeStatus", "Status": "STATUS_EXCEPTION"}
///     ]}
class ProtocolMockMessageHandler final : public net::IProtocolMockMessageHandler {
 public:
    explicit ProtocolMockMessageHandler(std::vector<ProtocolMockRuleRecord> rules)
        : m_rules(std::move(rules)) {}
    static std::vector<ProtocolMockRuleRecord> ReadRules(const std::filesystem::path& file);

    /// The first rule for the message counts.
    bool HandleMessage(Message& message) override;

 private:
    std::vector<ProtocolMockRuleRecord> m_rules;
};

}  // namespace zarn::tools
