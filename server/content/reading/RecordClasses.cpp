/*
 * Finds record classes by name, by the kind of a field or by the type of a good, and finds the
 * members of a class. The first two draw on RecordType::All() and keep what they worked out for
 * later calls, so the answers are pointers and references that callers need not free.
 */
#include "server/content/reading/RecordClasses.h"

#include <map>
#include <mutex>

#include "shared/battle/rules/Battery.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/protocol/account/Avatar.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {
namespace {

/// A kind can only be asked about a record, so here is one of each class.
const std::vector<Ref<HolmvikSerializable>>& Specimens() {
    static const auto specimens = [] {
        std::vector<Ref<HolmvikSerializable>> records;
        for (const RecordType* type : RecordType::All()) {
            // Messages are left out, so ClassesOf never offers one.
            if (type->Form != Wire::Message) records.push_back(type->Create());
        }
        return records;
    }();
    return specimens;
}

}  // namespace

const RecordType* FindRecordClass(std::string_view name) {
    static const auto classes = [] {
        std::map<std::string_view, const RecordType*> byName;
        for (const RecordType* type : RecordType::All()) byName.emplace(type->Name, type);
        return byName;
    }();
    const auto found = classes.find(name);
    return found == classes.end() ? nullptr : found->second;
}

// The answer is worked out once for a kind, known by its address, by asking it about each
// specimen. The reference stays good after the lock is released, because a map does not move its
// entries and a filled list is not changed again. A kind that accepts no specimen gets an empty
// list.
const std::vector<const RecordType*>& ClassesOf(const Kind& reference) {
    static std::mutex mutex;
    static std::map<const Kind*, std::vector<const RecordType*>> known;
    const std::scoped_lock lock(mutex);
    const auto [entry, isNew] = known.try_emplace(&reference);
    if (isNew) {
        for (const Ref<HolmvikSerializable>& specimen : Specimens()) {
            if (reference.Accepts(*specimen)) entry->second.push_back(&specimen->recordType());
        }
    }
    return entry->second;
}

const RecordType* ClassOfGood(ProductItemTypeEnum type) {
    switch (type) {
        case ProductItemTypeEnum::CURRENCY:
            return &Currency::Record;
        case ProductItemTypeEnum::CARD:
            return &CardType::Record;
        case ProductItemTypeEnum::EQUIPMENT:
            return &EquipmentLevelType::Record;
        case ProductItemTypeEnum::SCROLL:
            return &ScrollType::Record;
        case ProductItemTypeEnum::BATTERY:
            return &Battery::Record;
        case ProductItemTypeEnum::AVATAR_ELEMENT:
            return &AvatarElement::Record;
        case ProductItemTypeEnum::FEATURE_PACK:
            return &FeaturePackType::Record;
        case ProductItemTypeEnum::CHEST:
            return &ChestType::Record;
        case ProductItemTypeEnum::UNIVERSAL_REWARD:
            return &UniversalReward::Record;
    }
    // An enum can hold a number that none of the cases names; callers have to check for null.
    return nullptr;
}

const Row* FindMember(const RecordType& type, std::string_view name) {
    for (const Row& row : type.Rows) {
        // Rows that are no members are passed over even if the name fits.
        if (row.IsMember() && row.Name == name) return &row;
    }
    return nullptr;
}

}  // namespace zarn::server
