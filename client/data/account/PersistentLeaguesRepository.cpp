/*
 * Joins the rules about leagues, divisions and cards with the player's ratings, so that callers
 * can ask where the player stands with each faction and what a division opens. Once its three data
 * sources are ready, OnDataReady builds a DivisionInfo per division into m_divisionInfos, points
 * the light and dark standings at entries of that map, and then reports readiness. Later rating
 * messages go through the same Place step. Questions about progress compare a standing's rating
 * with the thresholds of a division and of the one its NextId names, so they depend on the map
 * being filled.
 */
#include "client/data/account/PersistentLeaguesRepository.h"

#include <limits>

#include "client/app/ParamNames.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/app/utils/EntityUtils.h"
#include "client/data/ParamNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/LocalizationUtils.h"
#include "core/collections/DictionaryUtils.h"
#include "core/values/EnumUtils.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/wire/records/ProxyEntity.h"
#include "shared/wire/types/Features.h"

namespace zarn {
namespace {

// A building with fewer levels than this gets NO_LEVEL instead of a level index.
constexpr int MIN_LEVEL_COUNT_TO_DRAW = 2;
constexpr int kFirstDarkId = League::START_LEAGUE_DARK_ID, kSharedLeagueId = 10'000;

std::string WithFaction(const Text& name, FactionEnum faction) {
    return fmt::format(
        "{} {}", Localization::Instance().ParseLocalizationString(name),
        Localized(LocalizationStringIds::BRACKETS, LocalizationUtils::GetFactionName(faction)));
}

/// Finds the cards that a division opens.
class CardsByEntity {
 public:
    // Keeps a reference to the entities, so the object must not outlive them; OnDataReady uses it
    // as a local.
    CardsByEntity(const List<Ref<CardType>>& cards, const BattleDictionaryDataSource& entities)
        : m_entities(entities) {
        for (const Ref<CardType>& card : cards) {
            if (card->EntityId < 1) continue;  // stands for a random one
            const CardTypeEnum type = card->Type;
            // Units and heroes share one map, so OpenedBy treats them alike.
            if (type == CardTypeEnum::UNIT || type == CardTypeEnum::HERO) m_units.Add(card->EntityId, card);
            if (type == CardTypeEnum::BUILDING) m_buildings.Add(card->EntityId, card);
            if (type == CardTypeEnum::SCROLL) m_scrolls.Add(card->EntityId, card);
        }
    }

    std::vector<CardInfo> OpenedBy(const Division& division) const {
        std::vector<CardInfo> cards;
        // Units and heroes match by division alone, while a scroll below must match the division's
        // faction too.
        for (const auto& [id, card] : m_units) {
            if (card->Division == division.Id) cards.push_back({card});
        }
        for (const auto& [id, card] : m_scrolls) {
            if (card->Division == division.Id && card->Faction == division.Faction) cards.push_back({card});
        }
        // Buildings are matched through their levels, not through the card's own division. One
        // card can therefore appear several times for a division, once for each level that it
        // opens.
        for (const auto& [level, building] : m_entities.BuildingsByBuildingLevelsDictionary()) {
            const Ref<CardType>* card = m_buildings.Find(building->Id);
            if (!card || !level->DivisionProxy || level->DivisionProxy->EntityId != division.Id) continue;
            // The index counts from 0: the second of three levels gives 1, while the single level
            // of a one-level building gives NO_LEVEL, which is -1.
            const bool hasLevels = building->Levels.Count() >= MIN_LEVEL_COUNT_TO_DRAW;
            cards.push_back({*card, hasLevels ? building->Levels.IndexOf(level) : CardInfo::NO_LEVEL});
        }
        return cards;
    }

 private:
    const BattleDictionaryDataSource& m_entities;
    ById<CardType> m_units, m_buildings, m_scrolls;
};

template <class Type>
CommonFeature FeatureOf(const ById<Type>& types, int id) {
    // An id without a type gives the smallest int as the feature. The cast is well defined because
    // CommonFeature has int as its fixed underlying type.
    const Ref<Type>* type = types.Find(id);
    return static_cast<CommonFeature>(type ? (*type)->FeatureToggle : std::numeric_limits<int>::min());
}

}  // namespace

// The parameter is moved from first, so the other initializers read the Division member. That
// works because Division is declared before them. Both the division and its league must be
// non-null.
DivisionInfo::DivisionInfo(Ref<zarn::Division> division, std::vector<CardInfo> cards)
    : Division(std::move(division)),
      Cards(std::move(cards)),
      IconBig(Division->League->IconBig),
      IconSmall(Division->League->IconSmall),
      Description(Division->Desc),
      NormalizedId(LeagueExtension::GetNormalizedId(*Division)) {
    // The rules hold the colour without the leading "#". A text that cannot be parsed is logged
    // and replaced by a colour with all four components at 1, so one bad entry does not stop the
    // loading.
    const std::optional<Color> color = ParseColor("#" + Division->League->HintColor.Str());
    if (!color) HVLogger::Error("DivisionInfo.DivisionInfo::Wrong color format");
    HintColor = color.value_or(Color{1, 1, 1, 1});
}

// Maps both factions' ids to one scale: kFirstDarkId becomes 1 and the id after it 2, like the
// light leagues 1 and 2. The shared league keeps 10000, although it lies above the dark start, and
// so compares higher than the low levels.
int LeagueExtension::GetLevel(const League& league) {
    return league.Id == kSharedLeagueId || league.Id < kFirstDarkId ? league.Id
                                                                    : league.Id - kFirstDarkId + 1;
}

int LeagueExtension::GetNormalizedId(const Entity& entity) {
    return EntityUtils::NormalizeFactlessPrototypeId(entity.Id);
}

std::string LeagueExtension::GetNameWithFaction(const League& league) {
    return WithFaction(league.Name, league.Faction);
}

std::string LeagueExtension::GetNameWithFaction(const Division& division) {
    return WithFaction(division.Name, division.Faction);
}

void PersistentLeaguesRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_meta, m_account, m_entities);
}

// The order matters: Place looks divisions up in m_divisionInfos, so the map is filled before the
// standings, and readiness comes last so that whoever waits for it finds both. Clearing first lets
// the method run again without keeping old divisions; readers that hold an Info keep theirs alive
// through the shared pointer.
void PersistentLeaguesRepository::OnDataReady() {
    const CardsByEntity cards(m_meta->CardTypes(), *m_entities);
    m_divisionInfos.Clear();
    for (const Ref<Division>& division : m_meta->Divisions()) {
        m_divisionInfos.Add(division->Id,
                            std::make_shared<DivisionInfo>(division, cards.OpenedBy(*division)));
    }
    Place(m_light, *m_account->Account()->AccountLightFactionInfo);
    Place(m_dark, *m_account->Account()->AccountDarkFactionInfo);
    SetDataReady();
}

void PersistentLeaguesRepository::SetAccountRating(const zarn::SetAccountRating& message) {
    // A message for neither army is logged and dropped, since the choice below would otherwise
    // count it as light.
    if (message.Faction != FactionEnum::LIGHT && message.Faction != FactionEnum::DARK) {
        return HVLogger::Error("Can't set account rating",
                               {{CEParamNameI::FactionId, static_cast<int>(message.Faction)}});
    }
    Place(message.Faction == FactionEnum::DARK ? m_dark : m_light, *message.FactionInfo);
    SetDataReady();
}

// Needs m_divisionInfos to hold the division already. The rating changes before the division, so
// between the two assignments the standing pairs the new rating with the earlier division.
void PersistentLeaguesRepository::Place(Standing& standing, const AccountFactionInfo& info) const {
    standing.Rating = info.Rating;
    standing.Division = GetValueEx(m_divisionInfos, info.Division->Id);
}

auto PersistentLeaguesRepository::GetDivisionInfos(FactionEnum faction) const -> std::vector<Info> {
    std::vector<Info> infos;
    for (const auto& [id, info] : m_divisionInfos) {
        if (info->Division->Faction == faction) infos.push_back(info);
    }
    return infos;
}

Ref<League> PersistentLeaguesRepository::GetLeagueByIdUnsafe(int id) const {
    // Searches the rules directly and so does not depend on m_divisionInfos, unlike the search for
    // a division.
    for (const Ref<League>& league : m_meta->Leagues()) {
        if (league->Id == id) return league;
    }
    throw HVException("Can't find league by id", {{CEParamNameI::LeagueId, id}});
}

auto PersistentLeaguesRepository::GetDivisionByIdUnsafe(int id) const -> Info {
    if (const Info* info = m_divisionInfos.Find(id)) return *info;
    throw HVException("Can't find division by id", {{CEParamNameI::DivisionId, id}});
}

Ref<League> PersistentLeaguesRepository::GetLeagueForReward(int leagueDarkId, int leagueLightId,
                                                            FactionEnum faction) const {
    // Both leagues are resolved before the faction is looked at, so an unknown id other than 0
    // throws even if it belongs to the faction that was not asked for.
    const auto leagueOf = [this](int id, const Standing& standing) {
        if (id != 0) return GetLeagueByIdUnsafe(id);
        // An id of 0 needs the player's own division, which is null until Place has run.
        if (!standing.Division.Value()) ThrowIfDataNotReady();
        return standing.Division.Value()->Division->League;
    };
    const Ref<League> light = leagueOf(leagueLightId, m_light), dark = leagueOf(leagueDarkId, m_dark);
    switch (faction) {
        case FactionEnum::LIGHT:
            return light;
        case FactionEnum::DARK:
            return dark;
        case FactionEnum::NONE:
            // Compares levels because raw ids of the two factions are not comparable. Dark level 2
            // against light level 3 gives dark; a tie gives light.
            return LeagueExtension::GetLevel(*dark) < LeagueExtension::GetLevel(*light) ? dark : light;
    }
    throw HVException("Invalid faction", {{CEParamNameS::Faction, GetNamedEnum(faction, "Unknown")}});
}

float PersistentLeaguesRepository::GetNormalizedProgressOfDivision(int divisionId,
                                                                   FactionEnum faction) const {
    const int rating = RatingOf(faction);
    const Division* division = FindDivision(divisionId);
    // An unknown division counts as not begun, the same as one whose threshold lies above the
    // rating.
    if (!division || rating < division->Rating) return 0;
    const Division* next = FindDivision(division->NextId);
    // Without a next division the rating is measured against the division's own threshold: 1500 in
    // a division from 1000 gives 1.5. A threshold of 0 gives 1 and avoids dividing by zero.
    if (!next) return division->Rating == 0 ? 1 : static_cast<float>(rating) / division->Rating;
    if (rating >= next->Rating) return 1;
    // With thresholds 1000 and 1200, a rating of 1050 gives 0.25. The checks above leave the
    // rating at or over the first and under the second, so the divisor is positive. The cast
    // prevents integer division.
    return static_cast<float>(rating - division->Rating) / (next->Rating - division->Rating);
}

bool PersistentLeaguesRepository::IsDivisionCurrent(int divisionId, FactionEnum faction) const {
    const Division* division = FindDivision(divisionId);
    if (!division) {
        HVLogger::Error(
            "PersistentLeaguesRepository.IsDivisionCurrent:: Division not found in Division Infos",
            {{CEParamNameI::DivisionId, divisionId}});
        return false;
    }
    const Division* next = FindDivision(division->NextId);
    // The lower bound belongs to the division and the upper one to the next: with thresholds 1000
    // and 1200, 1199 is still current and 1200 is not. Without a next division there is no upper
    // bound.
    return RatingOf(faction) >= division->Rating && (!next || RatingOf(faction) < next->Rating);
}

bool PersistentLeaguesRepository::IsPlayerDivisionLessThenMinimalDivision(
    int minimalNormalizedDivisionId) const {
    // Must come first, because the divisions read below are null before the data arrive.
    ThrowIfDataNotReady();
    // One army at the minimum is enough for false: with a minimum of 5, divisions 4 and 6 give
    // false.
    return m_light.Division.Value()->NormalizedId < minimalNormalizedDivisionId &&
           m_dark.Division.Value()->NormalizedId < minimalNormalizedDivisionId;
}

CommonFeature PersistentLeaguesRepository::GetCardFeatureToggleByCardType(const CardType& cardType) const {
    switch (cardType.Type) {
        case CardTypeEnum::UNIT:
        case CardTypeEnum::HERO:
            return FeatureOf(m_entities->UnitTypesDictionary(), cardType.EntityId);
        case CardTypeEnum::BUILDING:
            return FeatureOf(m_entities->BuildingTypesDictionary(), cardType.EntityId);
        case CardTypeEnum::SCROLL:
            return FeatureOf(m_entities->ScrollTypesDictionary(), cardType.EntityId);
        // A random card names no entity whose toggle could be read.
        case CardTypeEnum::RANDOM:
            return CommonFeature::DEFAULT;
    }
    // Reached for a type that none of the cases handles; the default feature is returned after
    // logging.
    HVLogger::Error(
        "PersistentLeaguesRepository.GetCardFeatureToggleByCardType::Unsupported CardTypeEnum for this "
        "CardType!",
        {{CEParamNameI::CardId, cardType.Id}, {CEParamNameI::PrototypeId, cardType.EntityId}});
    return CommonFeature::DEFAULT;
}

void PersistentLeaguesRepository::SetLeaguesTransferData(Ref<Division> nextDivision,
                                                         List<Ref<ProductItem>> rewards) {
    // Replaces what an earlier promotion left; reading the two values does not clear them.
    m_leaguesTransferNextDivision = std::move(nextDivision);
    m_leaguesTransferRewards = std::move(rewards);
}

int PersistentLeaguesRepository::RatingOf(FactionEnum faction) const {
    // Any faction other than DARK, NONE included, reads the light rating.
    return (faction == FactionEnum::DARK ? m_dark : m_light).Rating.Value();
}

// Gives null for an unknown id, which callers also use to recognise a division without a next one.
// The pointer does not own the division, so use it at once and do not keep it across a reload.
const Division* PersistentLeaguesRepository::FindDivision(int id) const {
    const Info* info = m_divisionInfos.Find(id);
    return info ? (*info)->Division.get() : nullptr;
}

}  // namespace zarn
