/*
 * Answers what players ask about clans: looking at them, founding, changing and leaving them, and
 * the calls by which one asks to join. Each handler is a constant made from a lambda for one type
 * of request, and it returns at the first check that fails with a status telling which. Gems are
 * taken and clans altered only after the checks have passed. What belongs to the leader goes
 * through LedBy, which asks the clan anew on each request. The feature at the end gives the client
 * the same rules and passes battles and beats on to the clans.
 */
#include "core/text/StringUtils.h"
#include "platform/values/Utf16.h"
#include "server/battle/Outcome.h"
#include "server/game/Chat.h"
#include "server/game/Clans.h"
#include "server/game/Ladder.h"
#include "server/game/account/Profile.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/clans/ClanEditMessages.h"
#include "shared/protocol/clans/ClanMessages.h"
#include "shared/protocol/dictionaries/Configurations.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {
namespace {

// The next page is asked for with the id of the last clan on this one. With 25 clans in all, the
// pages have 20 and 5.
constexpr int kClansOnAPage = 20;
/// What emblems are made of; the client has a picture for each.
constexpr int kFlags = 6, kIcons = 12, kColors = 9;

// What a clan may be like. Each gives a status of the answer, 0 where all is well.

template <class T>
bool IsBetween(T least, T value, T most) {
    // Both ends count as inside. One T for all three arguments makes a call with mixed types fail
    // to compile, instead of comparing signed with unsigned numbers.
    return least <= value && value <= most;
}

/// The same rules as the client's, which refuses such names while they are typed. Founding and renaming
/// number these faults alike.
int FaultOfName(GameServer& server, std::string_view name, int ownId) {
    using Answer = ClanChangeNameAnswer;
    // The function returns the numbers of the renaming answer, and founding hands them on
    // unchanged. Should the two enums drift apart, the build stops here instead of founders being
    // told the wrong fault.
    static_assert(int{Answer::STATUS_NOT_UNIQUE_NAME} == ClanCreateAnswer::STATUS_NOT_UNIQUE_NAME &&
                  int{Answer::STATUS_INVALID_LENGTH} == ClanCreateAnswer::STATUS_NAME_INVALID_LENGTH &&
                  int{Answer::STATUS_INVALID_CHAR_SYMBOLS} ==
                      ClanCreateAnswer::STATUS_NAME_INVALID_CHAR_SYMBOLS &&
                  int{Answer::STATUS_TOO_MUCH_SPACES} == ClanCreateAnswer::STATUS_NAME_TOO_MUCH_SPACES);
    const Balance::ClanRules& rules = server.Rules.Balance().Clans;
    const auto isLetter = [](char c) { return IsLetterOrDigit(c) && !IsDigit(c); };
    const auto isAllowed = [](char c) {
        return IsLetterOrDigit(c) || std::string_view("-'!?&_. ").contains(c);
    };
    // Lengths are counted in UTF-16 units, not in bytes of the string, and both limits are
    // themselves allowed.
    if (!IsBetween(rules.ShortestName, Utf16Length(name), rules.LongestName))
        return Answer::STATUS_INVALID_LENGTH;
    // Permitted characters alone are not enough: "1234" passes the first test and fails the
    // second, as it has no letter. An empty name would fail here too, since none_of is true of
    // nothing.
    if (!std::ranges::all_of(name, isAllowed) || std::ranges::none_of(name, isLetter))
        return Answer::STATUS_INVALID_CHAR_SYMBOLS;
    // Both callers trim the name beforehand, so only blanks between words can be found here.
    if (name.contains("  ")) return Answer::STATUS_TOO_MUCH_SPACES;
    // Case makes no difference: "oak COURT" is taken where there is an "Oak Court". The clan with
    // ownId is passed over, so that a leader may keep his name or change only its case. A founder
    // has no clan yet and passes 0.
    for (const Clan& clan : Clan::All(server)) {
        if (clan.Id() != ownId && EqualsIgnoringCase(clan.Name(), name))
            return Answer::STATUS_NOT_UNIQUE_NAME;
    }
    return 0;
}

bool IsDescriptionTooLong(const GameServer& server, const Text& description) {
    // A description of exactly the longest length is still accepted, and an empty one too, for
    // there is no lower limit.
    return Utf16Length(description) > server.Rules.Balance().Clans.LongestDescription;
}

bool IsLanguage(LocaleEngineEnum language) {
    // An enum can hold a number that none of its names stands for. Such a number has an empty name
    // here and is refused before a clan keeps it as its language.
    return !EnumNames(language).NameOf(static_cast<int>(language)).empty();
}

bool IsDivision(const GameServer& server, int id) {
    // An id without a division and a division of another faction are refused alike. The null check
    // has to come first, for Faction is read through the reference.
    const Ref<Division> division = server.Rules.Find<Division>(id);
    return division && division->Faction == FactionEnum::LIGHT;
}

// Founding and changing the emblem have statuses of the same names. They are taken from Answer, so
// the numbers of the two messages need not agree, as they must for names.
template <class Answer>
int FaultOfEmblem(const Ref<ClanIcon>& emblem) {
    // A missing emblem is reported as a missing background. Once this returns 0, callers may
    // dereference the emblem, and they do so without asking again. Backgrounds and icons are
    // counted from 1, so 6 is the last background and 12 the last icon.
    if (!emblem || !IsBetween(1, emblem->BackgroundId, kFlags)) return Answer::STATUS_BACKGROUND_NOT_FOUND;
    if (!IsBetween(1, emblem->IconId, kIcons)) return Answer::STATUS_ICON_NOT_FOUND;
    // Colors are counted from 0, unlike the pictures: nine of them are 0 to 8.
    if (!IsBetween(0, emblem->BackgroundColorId, kColors - 1))
        return Answer::STATUS_BACKGROUND_COLOR_OUT_OF_BOUNDS;
    if (!IsBetween(0, emblem->IconColorId, kColors - 1)) return Answer::STATUS_ICON_COLOR_OUT_OF_BOUNDS;
    return 0;
}

/// The clan that the player leads.
std::optional<Clan> LedBy(const Player& player) {
    // Nothing is returned both for a player without a clan and for a member who does not lead his.
    // A handler that must tell the two apart has to ask Clan::Of first, as kDismiss does.
    std::optional<Clan> clan = Clan::Of(player.Server, player.AccountId);
    if (clan && clan->Leader() != player.AccountId) clan.reset();
    return clan;
}

// Looking at clans

const AnswerTo<ClanInfoRequest> kInfo([](Player& player, ClanInfoRequest& request) {
    const std::optional<Clan> clan = Clan::Find(player.Server, request.ClanId);
    // Anybody may look at any clan, so neither membership nor leadership is asked for.
    if (!clan) return Refusal<ClanInfoAnswer>(ClanInfoAnswer::STATUS_NOT_FOUND);
    const auto answer = New<ClanInfoAnswer>();
    answer->ClanDetailedInfo = clan->DetailedInfo();
    return answer;
});

/// The clans of players come first, and the newest of them at the top: those look for members, and founders
/// send their friends here.
int PlaceInList(GameServer& server, int id) {
    // Places are sorted upwards, so negative ones come first. With residents' clans 1 to 25 and
    // players' clans 26 and 27, the order is -27, -26, 1, 2 and so on. A clan that no longer
    // exists gets -id as well, so a player's clan dismissed between two pages still marks the
    // right spot to go on from.
    const std::optional<Clan> clan = Clan::Find(server, id);
    return clan && server.Accounts.IsResident(clan->Leader()) ? id : -id;
}

const AnswerTo<ClanListRequest> kListClans([](Player& player, ClanListRequest& request) {
    // Blanks at the ends do not count, so "oak " still finds "Oak Court". If nothing is left, the
    // name sets no condition.
    const std::string_view name = Trim(request.NameSubstring);
    // In which he would found one.
    const LocaleEngineEnum language = player.Server.Kept.Edit<KeptChat>(player.AccountId).Language;
    const auto place = [&](const Clan& clan) { return PlaceInList(player.Server, clan.Id()); };
    const auto isAskedFor = [&](const Clan& clan) {
        // The places are compared and not the ids, because the list is sorted by place: after clan
        // 26, at -26, comes clan 1. The comparison is strict, or the last clan of a page would
        // open the next one. A LastClanId of 0 asks for the first page.
        return (request.LastClanId == 0 || place(clan) > PlaceInList(player.Server, request.LastClanId)) &&
               (!request.OnlyLanguageClan || clan.Settings().Language == language) &&
               (name.empty() || StringUtils::Contains(clan.Name(), name, true));
    };
    const auto answer = New<ClanListAnswer>();
    answer->PublicClans.Clear();
    std::vector<Clan> clans = Clan::All(player.Server);
    // The empty braces mean the usual less-than, applied to what place returns for each clan.
    // Paging relies on this order, since isAskedFor cuts the list by the same places.
    std::ranges::sort(clans, {}, place);
    for (const Clan& clan : clans) {
        // Only clans that were added are counted, so a filtered page is also filled up to the
        // limit, however many clans are skipped on the way.
        if (answer->PublicClans.Count() == kClansOnAPage) break;
        if (isAskedFor(clan)) answer->PublicClans.Add(clan.SettingsInfo());
    }
    return answer;
});

const AnswerTo<ClanParticipantsRequest> kMembers([](Player& player, ClanParticipantsRequest& request) {
    const auto answer = New<ClanParticipantsAnswer>();
    answer->Participants.Clear();
    // An unknown clan gives an empty list and no refusal.
    if (const std::optional<Clan> clan = Clan::Find(player.Server, request.ClanId)) {
        for (const int id : clan->Kept().Members) answer->Participants.Add(clan->Participant(id));
    }
    return answer;
});

// Founding and changing

const AnswerTo<ClanCreateRequest> kFoundClan([](Player& player, ClanCreateRequest& request) {
    using Answer = ClanCreateAnswer;
    GameServer& server = player.Server;
    const Balance::ClanRules& rules = server.Rules.Balance().Clans;
    // Trimmed before the checks, so that what is checked is also what the clan is called
    // afterwards.
    const Text name = Trim(request.Name);
    if (Clan::Of(server, player.AccountId)) return Refusal<Answer>(Answer::STATUS_PARTICIPATE_IN_OTHER_CLAN);
    if (const int fault = FaultOfName(server, name, 0)) return Refusal<Answer>(fault);
    if (IsDescriptionTooLong(server, request.Description))
        return Refusal<Answer>(Answer::STATUS_DESCRIPTION_INVALID_LENGTH);
    if (!IsLanguage(request.LocaleEngineEnum)) return Refusal<Answer>(Answer::STATUS_INVALID_LANGUAGE);
    if (!IsDivision(server, request.MinJoinDivision))
        return Refusal<Answer>(Answer::STATUS_LEVEL_OUT_OF_BOUNDS);
    if (const int fault = FaultOfEmblem<Answer>(request.ClanIcon)) return Refusal<Answer>(fault);
    // This is the founder's own standing against the rules. MinJoinDivision above is something
    // else: what he demands of those who want to join.
    if (HighestDivision(player.Account()) < rules.LowestDivision)
        return Refusal<Answer>(Answer::STATUS_LEVEL_IS_TOO_LOW);
    // Paying is the last step that can refuse. Were a check to follow it, the gems would have to
    // be given back.
    if (!player.Purse().Pay(Currency::ID_HARD, rules.Price, "clan"))
        return Refusal<Answer>(Answer::STATUS_NOT_ENOUGH_MONEY);

    // Only what a founder may choose is copied from the request, into three nested objects: the
    // details hold the settings, and the settings hold the name and emblem.
    const auto info = New<PublicClanDetailedInfo>();
    info->Description = request.Description;
    info->PublicClanInfo = New<PublicClanSettingsInfo>();
    info->PublicClanInfo->Language = request.LocaleEngineEnum;
    info->PublicClanInfo->MinJoinDivision = request.MinJoinDivision;
    // A new clan is open from the start. The founder can close it later through kChangeSettings.
    info->PublicClanInfo->AvailableToJoin = true;
    info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
    info->PublicClanInfo->PublicClanInfo->Name = name;
    // A copy, so that the clan does not share the object with the request. FaultOfEmblem has
    // already refused a missing emblem.
    info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>(*request.ClanIcon);
    const auto answer = New<Answer>();
    // The answer is read back from the founded clan, since info was filled without an id or a
    // leader.
    answer->PublicClanDetailedInfo = Clan::Found(server, player.AccountId, info).DetailedInfo();
    return answer;
});

const AnswerTo<ClanChangeNameRequest> kRenameClan([](Player& player, ClanChangeNameRequest& request) {
    using Answer = ClanChangeNameAnswer;
    const Text name = Trim(request.Name);
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::NOT_ENOUGH_RIGHT);
    if (const int fault = FaultOfName(player.Server, name, clan->Id())) return Refusal<Answer>(fault);
    // Sending the present name again succeeds and costs nothing. A change of case only is a new
    // name and is paid for.
    if (name != clan->Name()) {
        if (!player.Purse().Pay(Currency::ID_HARD, player.Server.Rules.Balance().Clans.PriceOfName,
                                "name of a clan"))
            return Refusal<Answer>(Answer::STATUS_NOT_ENOUGH_MONEY);
        clan->Rename(name);
    }
    const auto answer = New<Answer>();
    answer->ClanName = name;
    return answer;
});

const AnswerTo<ClanEmblemChangeRequest> kChangeEmblem([](Player& player, ClanEmblemChangeRequest& request) {
    using Answer = ClanEmblemChangeAnswer;
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::NOT_ENOUGH_RIGHT);
    if (const int fault = FaultOfEmblem<Answer>(request.ClanIcon)) return Refusal<Answer>(fault);
    // The emblem is there, or FaultOfEmblem would have refused. Changing it costs nothing.
    clan->SetEmblem(*request.ClanIcon);
    return New<Answer>();
});

const AnswerTo<ClanSettingsChangeRequest> kChangeSettings([](Player& player,
                                                             ClanSettingsChangeRequest& request) {
    using Answer = ClanSettingsChangeAnswer;
    const PublicClanDetailedInfo& settings = *request.NewClanSettings;
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::NOT_ENOUGH_RIGHT);
    if (IsDescriptionTooLong(player.Server, settings.Description))
        return Refusal<Answer>(Answer::STATUS_DESCRIPTION_INVALID_LENGTH);
    if (!IsLanguage(settings.PublicClanInfo->Language))
        return Refusal<Answer>(Answer::STATUS_INVALID_LANGUAGE);
    if (!IsDivision(player.Server, settings.PublicClanInfo->MinJoinDivision))
        return Refusal<Answer>(Answer::STATUS_LEVEL_OUT_OF_BOUNDS);
    clan->SetSettings(settings);
    const auto answer = New<Answer>();
    answer->Description = settings.Description;
    return answer;
});

const AnswerTo<ClanDismissRequest> kDismiss([](Player& player, ClanDismissRequest&) {
    using Answer = ClanDismissAnswer;
    // LedBy alone could not tell a player without a clan from a mere member, and the two get
    // different statuses.
    if (!Clan::Of(player.Server, player.AccountId)) return Refusal<Answer>(Answer::STATUS_CLAN_DELETED);
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::NOT_ENOUGH_RIGHT);
    // The leader is among the members himself, so a size of 1 means that he is alone.
    if (clan->Kept().Members.size() > 1) return Refusal<Answer>(Answer::STATUS_CLAN_NOT_EMPTY);
    clan->Dismiss();
    return New<Answer>();
});

// Going

const AnswerTo<ClanLeaveRequest> kLeave([](Player& player, ClanLeaveRequest&) {
    using Answer = ClanLeaveAnswer;
    std::optional<Clan> clan = Clan::Of(player.Server, player.AccountId);
    if (!clan) return Refusal<Answer>(Answer::STATUS_DOES_NOT_BELONG);
    // Otherwise the clan would stay behind without its leader. His way out is to dismiss it.
    if (clan->Leader() == player.AccountId) return Refusal<Answer>(Answer::STATUS_LEADER_CANT_LEAVE);
    clan->Remove(player.AccountId);
    // From now on ClansClosedUntil gives a later moment for this player, and kCall refuses him
    // until it has come.
    CloseClansTo(player.Server, player.AccountId);
    return New<Answer>();
});

const AnswerTo<ClanExcludeRequest> kExcludeMember([](Player& player, ClanExcludeRequest& request) {
    using Answer = ClanExcludeAnswer;
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::STATUS_HAVE_NO_RIGHT);
    // The leader is a member too and would pass the next check, so he is stopped here.
    if (request.AccountId == player.AccountId) return Refusal<Answer>(Answer::STATUS_LEADER_CANT_LEAVE);
    if (!std::ranges::count(clan->Kept().Members, request.AccountId))
        return Refusal<Answer>(Answer::STATUS_DOES_NOT_BELONG);
    // Whatever makes Exclude return false is reported as the limit of the day, so the other
    // reasons must be sorted out before.
    if (!clan->Exclude(request.AccountId)) return Refusal<Answer>(Answer::STATUS_CANT_EXCLUDE_TODAY_ANYMORE);
    return New<Answer>();
});

// Calls of the player

Map<int, Ref<ClanCall>> CallsOf(GameServer& server, int accountId) {
    // Calls are kept with the clans, by the id of the caller, so all clans are looked through to
    // gather those of one player. The result is keyed by the id of the clan.
    Map<int, Ref<ClanCall>> calls{Present};
    for (const Clan& clan : Clan::All(server)) {
        const auto found = clan.Kept().Calls.find(accountId);
        // Expired calls can still be kept until somebody drops them, and are passed over here. A
        // call that ends exactly now has expired.
        if (found == clan.Kept().Calls.end() || found->second <= server.Calendar.Now()) continue;
        const auto call = New<ClanCall>();
        call->ClanId = clan.Id();
        call->ExpiredAt = found->second;
        calls.Add(clan.Id(), call);
    }
    return calls;
}

const AnswerTo<PlayerClanCallListRequest> kOwnCalls([](Player& player, PlayerClanCallListRequest&) {
    const auto answer = New<PlayerClanCallListAnswer>();
    answer->Calls = CallsOf(player.Server, player.AccountId);
    return answer;
});

const AnswerTo<ClanCallRequest> kCall([](Player& player, ClanCallRequest& request) {
    using Answer = ClanCallAnswer;
    GameServer& server = player.Server;
    std::optional<Clan> clan = Clan::Find(server, request.ClanId);
    // Membership is checked before the clan itself, so a member who calls a clan that is gone
    // hears of his own clan first.
    if (Clan::Of(server, player.AccountId)) return Refusal<Answer>(Answer::STATUS_ANOTHER_CLAN);
    if (!clan) return Refusal<Answer>(Answer::STATUS_CLAN_DELETED);
    // Only calls that still run are in here, so an expired one neither bars a new call to the same
    // clan nor counts towards the limit below.
    const Map<int, Ref<ClanCall>> calls = CallsOf(server, player.AccountId);
    if (calls.Contains(clan->Id())) return Refusal<Answer>(Answer::STATUS_CALLED_ALREADY);
    // The refusal tells the moment from which calls are taken again. At that very moment the
    // player may call.
    if (const DateTime until = ClansClosedUntil(server, player.AccountId); until > server.Calendar.Now()) {
        const auto answer = Refusal<Answer>(Answer::STATUS_LEFT_CLAN_RECENTLY);
        answer->BlockCallsUntil = until;
        return answer;
    }
    // Two hurdles share one status: what this clan demands, and how far the player must be to have
    // clans at all.
    if (!clan->IsOpenTo(player.AccountId) ||
        IsAheadOnTrack(server, player.Account(), FeaturePackEffectEnum::Clans))
        return Refusal<Answer>(Answer::STATUS_LEVEL_TOO_LOW);
    if (!clan->Settings().AvailableToJoin || clan->IsFull()) return Refusal<Answer>(Answer::STATUS_CLOSED);
    // The first limit is the clan's and the second the player's. The new call is not counted yet,
    // hence the >=: with a limit of five, a player with five running calls is refused a sixth.
    if (!clan->TakesCalls() || calls.Count() >= server.Rules.Balance().Clans.MostCallsOfPlayer)
        return Refusal<Answer>(Answer::TOO_MANY_CALLS);
    const auto answer = New<Answer>();
    answer->Call = clan->Call(player.AccountId);
    return answer;
});

const AnswerTo<ClanCallRemoveRequest> kWithdraw([](Player& player, ClanCallRemoveRequest& request) {
    // Withdrawing succeeds also when the clan is gone, since no call is left then either.
    if (const std::optional<Clan> clan = Clan::Find(player.Server, request.ClanId))
        clan->DropCall(player.AccountId);
    return New<ClanCallRemoveAnswer>();
});

// Calls to the player's clan

const AnswerTo<ClanIncomingCallsListRequest> kCalls([](Player& player, ClanIncomingCallsListRequest&) {
    using Answer = ClanIncomingCallsListAnswer;
    const std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::STATUS_HAVE_NO_RIGHT);
    // Dropped first, so that the leader is shown only calls he can still answer.
    clan->DropExpiredCalls();
    const auto answer = New<Answer>();
    answer->Calls.Clear();
    for (const auto& [caller, until] : clan->Kept().Calls) {
        const Ref<ClanIncomingCall>& call = answer->Calls.Add(New<ClanIncomingCall>());
        call->Account = PublicAccountOf(player.Server, caller);
        call->ExpiredAt = until;
    }
    return answer;
});

const AnswerTo<ClanApproveIncomingCallRequest> kApprove([](Player& player,
                                                           ClanApproveIncomingCallRequest& request) {
    using Answer = ClanApproveIncomingCallAnswer;
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::STATUS_HAVE_NO_RIGHT);
    // With the expired ones gone, a call missing below may have run out, been withdrawn or never
    // been made. Only membership elsewhere gets a status of its own.
    clan->DropExpiredCalls();
    // Whoever has joined another clan has withdrawn the call.
    if (!clan->Kept().Calls.contains(request.AccountId))
        return Refusal<Answer>(player.Server.Accounts.Exists(request.AccountId) &&
                                       Clan::Of(player.Server, request.AccountId)
                                   ? Answer::STATUS_ANOTHER_CLAN
                                   : Answer::STATUS_CALL_EXPIRED);
    // This and the next check were passed when the call was made, but the clan may have filled up
    // or raised its demands since.
    if (clan->IsFull()) return Refusal<Answer>(Answer::STATUS_CLAN_IS_FULL);
    if (!clan->IsOpenTo(request.AccountId)) return Refusal<Answer>(Answer::STATUS_LEVEL_TOO_LOW);
    clan->Approve(request.AccountId);
    const auto answer = New<Answer>();
    // Read only after Approve, which makes the caller a member.
    answer->Participant = clan->Participant(request.AccountId);
    return answer;
});

const AnswerTo<ClanDeclineIncomingCallRequest> kDeclineCall([](Player& player,
                                                               ClanDeclineIncomingCallRequest& request) {
    using Answer = ClanDeclineIncomingCallAnswer;
    std::optional<Clan> clan = LedBy(player);
    if (!clan) return Refusal<Answer>(Answer::STATUS_HAVE_NO_RIGHT);
    // Expired calls are not dropped here, unlike in kApprove, so that one which ran out can be
    // told from one that never was. The iterator must not be used after Decline, which takes the
    // call away.
    const auto call = clan->Kept().Calls.find(request.AccountId);
    if (call == clan->Kept().Calls.end()) return Refusal<Answer>(Answer::STATUS_ACCOUNT_HAS_NOT_CALL);
    if (call->second <= player.Server.Calendar.Now()) return Refusal<Answer>(Answer::STATUS_CALL_EXPIRED);
    clan->Decline(request.AccountId);
    return New<Answer>();
});

// Taken from the rules that the handlers check, so client and server cannot disagree about prices
// and limits.
Ref<ClanConfiguration> DescribeRules(const Balance::ClanRules& rules) {
    const auto described = New<ClanConfiguration>();
    described->ClanCreateCost = rules.Price;
    described->ClanChangeNameCost = rules.PriceOfName;
    // Founding and joining ask for the same lowest division.
    described->ClanCreateDivision = described->ClanJoinDivision = rules.LowestDivision;
    described->NameMinLen = rules.ShortestName;
    described->NameMaxLen = rules.LongestName;
    described->DescriptionMaxLen = rules.LongestDescription;
    described->ClanCallCount = rules.MostCallsOfPlayer;
    return described;
}

const Feature kClans({
    .Packs = {FeaturePackEffectEnum::Clans},
    .Switches = {CommonFeature::CLAN_CORE},
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            const Ref<ClanConfiguration> rules = DescribeRules(server.Rules.Balance().Clans);
            // Only a leader gets a count of waiting calls, as only he can answer them. For
            // everybody else the field keeps its default.
            const std::optional<Clan> clan = Clan::Of(server, configuration.Account->Id);
            if (clan && clan->Leader() == configuration.Account->Id)
                rules->CurrentCallCount = static_cast<int>(clan->Kept().Calls.size());
            configuration.ClanConfiguration = rules;
        },
    .OnOutcome =
        [](GameServer& server, const Outcome& outcome) {
            // Looked up when the battle ends, so it counts for the clan the player is in then.
            // Without a clan nothing is counted.
            std::optional<Clan> clan = Clan::Of(server, outcome.AccountId);
            if (clan) clan->Count(outcome);
        },
    .OnBeat = &ActInClansForResidents,
});

}  // namespace
}  // namespace zarn::server
