#include "client/data/locations/LocationConverter.h"

#include "client/app/ParamNames.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/army/PersistentEquipmentData.h"
#include "client/data/locations/DataToGo.h"
#include "core/parameters/ParamNames.h"
#include "core/values/ParseLoosely.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

using Location = LocationConverter::Location;

// Who refuses, as the reports know them.
constexpr std::string_view kArmy = "ArmyEntityInfoLocationArgumentsValidator";
constexpr std::string_view kBattlePass = "BattlePassLocationArgumentsValidator";
constexpr std::string_view kUrl = "UrlLocationArgumentsValidator";

[[noreturn]] void Refuse(std::string_view who, std::string_view why, ParamsPairList parameters = {}) {
    throw HVLocationConverterException(fmt::format("{}.{}", who, why), std::move(parameters));
}

/// A refusal shows the item under that name.
template <class T>
T Read(const Text& item, std::string_view who, std::string_view why,
       CEParamNameS::Name name = CEParamNameS::Args) {
    const std::optional<T> value = ParseLoosely<T>(item);
    if (!value) Refuse(who, why, {{name, item}});
    return *value;
}

int EntityTypeOf(ArmyItemType itemType) {
    switch (itemType) {
        case ArmyItemType::Hero:
        case ArmyItemType::Unit:
            return UnitType::Record.Id;
        case ArmyItemType::Building:
            return BuildingType::Record.Id;
        case ArmyItemType::Scroll:
            return ScrollType::Record.Id;
    }
    throw ArgumentOutOfRangeException("itemType");
}

/// A scheme, and behind it only what may stand in an address.
bool IsWellFormedAbsoluteUri(std::string_view url) {
    const std::size_t colon = url.find(':');
    if (colon == url.npos || colon + 1 == url.size() || !IsLetterOrDigit(url[0]) || IsDigit(url[0]))
        return false;
    const auto isHexAt = [url](std::size_t place) {
        return place < url.size() && std::isxdigit(static_cast<unsigned char>(url[place]));
    };
    for (std::size_t place = 0; place < url.size(); ++place) {
        const std::string_view signs = place < colon ? "+-." : "-._~:/?#[]@!$&'()*+,;=";
        const bool isEscape = place > colon && url[place] == '%' && isHexAt(place + 1) && isHexAt(place + 2);
        if (!IsLetterOrDigit(url[place]) && !signs.contains(url[place]) && !isEscape) return false;
    }
    return true;
}

std::shared_ptr<const IDataToGo> ToUrl(Location arguments) {
    if (arguments.empty()) Refuse(kUrl, "GetArguments:: Location hasn't url to go");
    const Text& url = arguments[0];
    if (!IsWellFormedAbsoluteUri(url))
        Refuse(kUrl, "CheckArgumentValid:: Incorrect url", {{CEParamNameS::Url, url}});
    return std::make_shared<UrlDataToGo>(url.Str());
}

std::shared_ptr<const IDataToGo> ToBattlePass(Location arguments) {
    if (arguments.empty()) return nullptr;
    const auto tab = Read<BattlePassTabEnum>(arguments[0], kBattlePass,
                                             "GetBattlePassTabEnum:: Incorrect BattlePass Tab type",
                                             CEParamNameS::BattlePassTabType);
    if (arguments.size() == 1) return std::make_shared<BattlePassDataToGo>(tab, std::nullopt);
    return std::make_shared<BattlePassDataToGo>(
        tab, Read<QuestGroupEnum>(arguments[1], kBattlePass, "TryGetQuestGroup:: Incorrect Quest group type",
                                  CEParamNameS::QuestGroupType));
}

}  // namespace

ScreenLocationData LocationConverter::GetScreenLocationData(Location location) const {
    if (location.empty())
        Refuse("LocationConverter", "CheckLocationTypeEmpty:: Location type can't be empty");
    const auto type =
        Read<LocationType>(location[0], "LocationConverter",
                           "GetScreenLocationData:: Incorrect location type", CEParamNameS::LocationType);
    return {type, GetArguments(type, location.subspan(1))};
}

auto LocationConverter::GetArguments(LocationType type, Location arguments) const -> Arguments {
    switch (type) {
        case LocationType::Mission:
            return ToMission("MissionLocationArgumentsValidator", m.Missions->Missions(), arguments);
        case LocationType::Academy:
            if (arguments.empty() || !m.Academy) return nullptr;
            return ToMission("AcademyLocationArgumentsValidator", m.Academy->AcademyMissions(), arguments);
        case LocationType::BattlePass:
            return ToBattlePass(arguments);
        case LocationType::EntityInfo:
            return ToEntityInfo(arguments);
        case LocationType::Url:
            return ToUrl(arguments);
        default:
            return nullptr;
    }
}

auto LocationConverter::ToMission(std::string_view validator, const List<Ref<MissionDescription>>& missions,
                                  Location arguments) const -> Arguments {
    if (arguments.empty()) return nullptr;
    const int id = Read<int>(arguments[0], validator, "CheckArgumentValid:: Incorrect missionId");
    const auto mission = std::ranges::find(missions, id, [](const auto& one) { return one->Id; });
    if (mission == missions.end()) {
        Refuse(validator, "CheckMissionId:: Incorrect missionId to go", {{CEParamNameI::MissionId, id}});
    }
    const auto feature = static_cast<CommonFeature>((*mission)->FeatureToggle);
    if (!m.Features->IsFeatureEnabled(feature)) {
        Refuse(validator, "CheckMissionId:: Mission is unavailable",
               {{CEParamNameI::MissionId, id}, {CEParamNameS::CommonFeature, feature}});
    }
    return std::make_shared<MissionDataToGo>(id);
}

auto LocationConverter::ToEntityInfo(Location arguments) const -> Arguments {
    if (arguments.size() < 2) Refuse(kArmy, "CheckArgumentsCount:: Location hasn't enough data to go");
    const Ref<Prototype> prototype = GetPrototype(arguments[0], arguments[1]);
    return std::make_shared<EntityInfoDataToGo>(
        prototype, arguments.size() == 3 ? GetEquipment(*prototype, arguments[2]) : nullptr);
}

Ref<Prototype> LocationConverter::GetPrototype(const Text& itemType, const Text& id) const {
    const auto type = Read<ArmyItemType>(itemType, kArmy, "GetItemType:: Incorrect army item type");
    const int prototypeId = Read<int>(id, kArmy, "GetId:: Incorrect prototypeId");
    const auto prototype =
        boost::dynamic_pointer_cast<Prototype>(m.Entities->GetEntity(EntityTypeOf(type), prototypeId));
    const ParamsPairList parameters{{CEParamNameI::PrototypeId, prototypeId}};
    if (!prototype) Refuse(kArmy, "GetPrototype:: Could not find Prototype", parameters);
    if (m.States->GetEntityState(*prototype) != EntityAvailabilityState::Open) {
        Refuse(kArmy, "GetPrototype:: Prototype is not available for upgrade", parameters);
    }
    return prototype;
}

Ref<EquipmentLevelType> LocationConverter::GetEquipment(const Prototype& prototype, const Text& id) const {
    if (prototype.EntityType() != UnitType::Record.Id)
        Refuse(kArmy, "GetEquipment:: Incorrect prototype type for equipment");
    if (!m.Equipment) Refuse(kArmy, "GetEquipment:: There is no equipment in this scene");
    const int equipmentId = Read<int>(id, kArmy, "GetId:: Incorrect equipmentLevelTypeId");
    for (const Ref<EquipmentLevelType>& worn : m.Equipment->GetEquippedItemsForPrototype(prototype)) {
        if (worn->Id == equipmentId) return worn;
    }
    for (const auto& [stored, count] : m.Equipment->EquipmentStorage()) {
        if (stored->Id == equipmentId) return stored;
    }
    Refuse(kArmy, "CheckEquipmentNotNull:: No equip item", {{CEParamNameI::EquipmentId, equipmentId}});
}

}  // namespace zarn
