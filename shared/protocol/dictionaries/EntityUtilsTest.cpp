#include "shared/protocol/dictionaries/EntityUtils.h"

#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/protocol/dictionaries/ChangeEntity.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class EntityPatches : public testing::Test {
 protected:
    Ref<ChangeEntity> Patch(Map<Text, int> values) {
        return New<ChangeEntity>(m_faction, std::move(values), Map<Text, Map<StageEnum, int>>());
    }
    static void Apply(List<Ref<ChangeEntity>> patches) {
        EntityUtils::ChangeEntities(ChangeEntityNotification(std::move(patches)));
    }

    TestLog m_log;
    const Ref<Fraction> m_faction = New<Fraction>(1);
};

TEST_F(EntityPatches, SetWhatFitsAndLogTheRest) {
    Apply({nullptr, Patch({{"ChestRadius", 300},
                           {"supplyLimit", 1},
                           {"Type", 2},
                           {"SupplyLimit", 300},
                           {"Name", 5},
                           {"Id", 7}})});
    EXPECT_EQ(m_faction->ChestRadius, 0);
    EXPECT_EQ(m_faction->SupplyLimit, 300);
    EXPECT_EQ(m_faction->Name, "5");
    EXPECT_EQ(m_faction->Id, 7);
    const auto failedConversion = HasSubstr("ChangeEntity::Exception while changing type of property value");
    EXPECT_THAT(m_log.Entries,
                ElementsAre(failedConversion, HasSubstr("ChangeEntity::Unknown property"), failedConversion));
}

TEST_F(EntityPatches, EndAtAPropertyThatCannotBeSet) {
    EXPECT_THROW(
        Apply({Patch({{"ManaMax", 1}, {"EntityType", 3}, {"ManaRegen", 2}}), Patch({{"ManaStart", 3}})}),
        ArgumentException);
    EXPECT_THAT((std::array{m_faction->ManaMax, m_faction->ManaRegen, m_faction->ManaStart}),
                ElementsAre(1, 0, 0));
}

TEST_F(EntityPatches, NeedAList) {
    Apply({});
    EXPECT_THAT(m_log.Entries, ElementsAre(HasSubstr("ChangeEntities::Entities is null")));
}

}  // namespace
}  // namespace zarn
