#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "shared/wire/records/Record.h"
#include "shared/wire/types/ObjectTypes.h"

namespace zarn {
namespace {

std::vector<std::string> Agreed() {
    std::ifstream file("shared/protocol/RecordClasses.txt");
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with('#')) lines.push_back(line);
    }
    return lines;
}

std::string Describe(const RecordType& type) {
    const std::string id = type.Id == NOT_REGISTERED ? "-" : std::to_string(type.Id);
    const std::string version = type.Version == 0 ? "-" : std::to_string(type.Version);
    return fmt::format("{} {} {} {} {}", type.Domain,
                       type.Form == Wire::Object   ? "Object"
                       : type.Form == Wire::Entity ? "Entity"
                                                   : "Message",
                       id, version, type.FullName);
}

TEST(RecordClassesTest, AreThoseThatTheServersKnow) {
    std::vector<std::string> registered;
    for (const RecordType* type : RecordType::All()) {
        if (!type->FullName.starts_with("com.holmvik.zarn.test.")) registered.push_back(Describe(*type));
    }
    const std::vector<std::string> agreed = Agreed();
    ASSERT_FALSE(agreed.empty());
    std::vector<std::string> missing, unknown;
    std::ranges::copy_if(agreed, std::back_inserter(missing), [&](const std::string& line) {
        return std::ranges::find(registered, line) == registered.end();
    });
    std::ranges::copy_if(registered, std::back_inserter(unknown), [&](const std::string& line) {
        return std::ranges::find(agreed, line) == agreed.end();
    });
    EXPECT_THAT(missing, testing::IsEmpty()) << "RecordClasses.txt has them, and the code does not";
    EXPECT_THAT(unknown, testing::IsEmpty()) << "RecordClasses.txt lacks these lines";
    if (!missing.empty() || !unknown.empty()) return;
    // Peers are told the versions in this order.
    ASSERT_EQ(registered.size(), agreed.size());
    for (std::size_t line = 0; line < agreed.size(); ++line)
        ASSERT_EQ(registered[line], agreed[line]) << "is what RecordClasses.txt has to have there";
}

TEST(RecordClassesTest, ObjectsHaveTheNumbersOfTheirNames) {
    std::map<int, std::string> classes;
    for (const RecordType* type : RecordType::All()) {
        if (type->Form == Wire::Object)
            classes[type->Id] = type->FullName.substr(type->FullName.rfind('.') + 1);
    }
    std::vector<std::string> withoutClass;
    for (const NamedValues* domain :
         {&ObjectTypesBattleDictionary::Constants(), &ObjectTypesMissionDictionary::Constants(),
          &ObjectTypesShopDictionary::Constants(), &ObjectTypesBattleLogic::Constants(),
          &ObjectTypesBattleMessages::Constants(), &ObjectTypesCore::Constants(),
          &ObjectTypesCommon::Constants(), &ObjectTypesEquipmentDictionary::Constants(),
          &ObjectTypesPlayerMessages::Constants(), &ObjectTypesQuestDictionary::Constants(),
          &ObjectTypesUtils::Constants(), &ObjectTypesMetaDictionary::Constants(),
          &ObjectTypesOffer::Constants(), &ObjectTypesSalePresetDictionary::Constants(),
          &ObjectTypesTalentsDictionary::Constants()}) {
        for (const auto& [name, id] : domain->Members()) {
            if (classes.contains(id)) {
                EXPECT_EQ(classes[id], name) << id;
            } else {
                withoutClass.emplace_back(name);
            }
        }
    }
    // Peers count with these numbers, though nothing has them.
    EXPECT_THAT(withoutClass, testing::UnorderedElementsAre("InitializeSpawnZoneMarker", "StageChangedMarker",
                                                            "UnitDiscardMarker", "UnitDropMarker",
                                                            "ClientLog", "ProxyEntity", "Stub", "SaleData"));
}

}  // namespace
}  // namespace zarn
