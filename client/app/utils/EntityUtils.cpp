#include "client/app/utils/EntityUtils.h"

#include "client/app/config/ClientContext.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"

namespace zarn {

bool EntityUtils::EntityEquals(const Entity* one, const Entity* other) {
    return one == other || (one && other && one->EntityType() == other->EntityType() && one->Id == other->Id);
}

std::string EntityUtils::ToStringEntity(const Entity* entity) {
    return entity ? fmt::format("{}({})", entity->recordType().Name, entity->Id) : "null";
}

std::string EntityUtils::ToStringEntityId(const Entity* entity) {
    return entity ? std::to_string(entity->Id) : "null";
}

FactionEnum EntityUtils::GetFactionByPrototype(const Prototype& prototype) {
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype)) return unit->Fraction->Type();
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype))
        return building->Fraction->Type();
    if (const auto* scroll = dynamic_cast<const ScrollType*>(&prototype)) return scroll->Faction;
    throw ArgumentOutOfRangeException(fmt::format("Unsupported entity type: {}", prototype.EntityType()));
}

int EntityUtils::GetEntityTypeByCardType(CardTypeEnum cardType) {
    switch (cardType) {
        case CardTypeEnum::UNIT:
        case CardTypeEnum::HERO:
            return UnitType::Record.Id;
        case CardTypeEnum::BUILDING:
            return BuildingType::Record.Id;
        case CardTypeEnum::SCROLL:
            return ScrollType::Record.Id;
        case CardTypeEnum::RANDOM:
            return NULL_ID;
    }
    throw ArgumentOutOfRangeException("cardTypeEnum");
}

bool EntityUtils::IsOurAccount(const PublicAccount& account) {
    const Ref<Account>& own = ClientContext::Account();
    return account.Id == (own ? own->Id : ClientContext::AccountIdLast());
}

}  // namespace zarn
