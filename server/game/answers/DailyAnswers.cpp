/*
 * Keeps the reward calendars in an account's AccountEntrance and hands out what they hold. GoOn
 * moves them at most once a day, guarded by UpdateDate, whether it is called for a logon, a
 * request or an advert. Requests and adverts act through DailyRewards, which marks a reward before
 * granting it. After a success the new day is begun if it is due, and the client is told the
 * calendars. The first battle that is no lesson starts the first calendar, and the monthly one
 * follows when that has ended.
 */
#include "server/battle/Outcome.h"
#include "server/content/Balance.h"
#include "server/game/Adverts.h"
#include "server/game/Cheats.h"
#include "server/game/GoesWithAccount.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/game/Settling.h"
#include "server/game/Sums.h"
#include "server/game/account/Packs.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/utils/CalcCommon.h"

// Rewards for every day. The first calendar goes on only from a reward that has been taken, so a new player
// misses nothing. The monthly one goes by the date: what was missed can be bought, and whoever has taken many
// of its rewards gets boxes.

namespace zarn::server {
namespace {

using enum EntranceEnum;
using TakeAnswer = EntranceRewardTakeAnswer;
using BoxAnswer = EntranceRewardTakeBoxAnswer;
using BuyAnswer = EntranceRewardBuyAnswer;

// A reward belongs to a calendar by its EntranceEnum and its ScaleId together, so both have to
// match in RewardsOf.
constexpr int kFirstScale = 1, kMonthlyScale = 1;

/// How often a tester has moved a calendar. What it has brought before, it brings again.
struct KeptMoves {
    static constexpr std::string_view kShelf = "movedCalendars";
    int Count = 0;
};
// With defaults, a stored record that lacks Count is read as 0 instead of failing.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptMoves, Count)
const GoesWithAccount<KeptMoves> kKeptMoves;

/// The rewards of a calendar, or its boxes.
std::vector<Ref<EntranceReward>> RewardsOf(const Content& rules, EntranceEnum calendar, int scaleId) {
    std::vector<Ref<EntranceReward>> rewards = rules.All<EntranceReward>();
    std::erase_if(rewards, [=](const Ref<EntranceReward>& reward) {
        return reward->EntranceEnum != calendar || reward->ScaleId != scaleId;
    });
    // The order by Day matters to TakeBox, which treats the boxes that stand before the wanted one
    // as the earlier ones.
    std::ranges::sort(rewards, {}, &EntranceReward::Day);
    return rewards;
}
int LengthOf(const Content& rules, EntranceEnum calendar, int scaleId) {
    return static_cast<int>(RewardsOf(rules, calendar, scaleId).size());
}

/// What the rewards are worth is settled when their day begins.
void SetLeagues(const Account& account, auto& calendar) {
    // The leagues are copied into the calendar, so a promotion later in the day does not change a
    // reward that the player already sees.
    calendar.LeagueNumber = account.AccountLightFactionInfo->League->LeagueNumber;
    calendar.DarkLeagueNumber = account.AccountDarkFactionInfo->League->LeagueNumber;
}
int LeagueOf(const auto& calendar, FactionEnum faction) {
    if (faction == FactionEnum::LIGHT) return calendar.LeagueNumber;
    if (faction == FactionEnum::DARK) return calendar.DarkLeagueNumber;
    // A reward for neither army goes by the lower league: with 5 for light and 3 for dark it is 3.
    return std::min(calendar.LeagueNumber, calendar.DarkLeagueNumber);
}

bool IsOpen(const AccountEntrance30& month, const EntranceReward& box) {
    return CalcCommon::isRewardTaken(month.BoxesTaken, box.Day);
}
// Day of a box is a number of rewards, not a date. A box with Day 10 is earned once ten bits of
// ItemTaken are set. Bought days are kept in ItemBought and do not help.
bool IsEarned(const AccountEntrance30& month, const EntranceReward& box) {
    return CalcCommon::countIntBits(month.ItemTaken) >= box.Day;
}

const Products& WhatBrings(const Content& rules, const EntranceReward& reward, const auto& calendar) {
    const UniversalReward& universal = *reward.UniversalReward;
    // The league comes from the calendar and not from the account, so the products are those
    // settled when the day began.
    const Products* const products =
        RewardInLeague(rules, universal.Id, LeagueOf(calendar, universal.Faction));
    if (!products) throw ArgumentException(fmt::format("There is nothing for day {}", reward.Day));
    return *products;
}

/// Whoever has earned a box need not have opened it in time.
void GiveWhatWasLeft(GameServer& server, const Account& account, const AccountEntrance30& month) {
    Products left;
    for (const Ref<EntranceReward>& box : RewardsOf(server.Rules, month.EntranceEnum, month.ScaleId)) {
        // Boxes that are not earned or already open are passed over. The rest are gathered into
        // one list, so several boxes make a single promise.
        if (!IsEarned(month, *box) || IsOpen(month, *box)) continue;
        for (const Ref<ProductItem>& item : WhatBrings(server.Rules, *box, month).ProductItems)
            left.ProductItems.Add(item);
    }
    if (left.ProductItems.IsEmpty()) return;
    // The current ticks in the reason tell the boxes of one month from those of another.
    PromiseProducts(server, account.Id, Summed(left), ReactiveRewardTypes::COMMAND_REWARD,
                    fmt::format("boxes left/{}", server.Calendar.Now().Ticks));
}

void BeginFirst(const Account& account, AccountEntrance& entrance) {
    const Ref<AccountEntrance14> first = entrance.AccountEntrance14 = New<AccountEntrance14>();
    // DailyRewards::Take compares the calendar that the client names with this value, and Give
    // finds the rewards by it.
    first->EntranceEnum = ENTRANCE_7;
    first->ScaleId = kFirstScale;
    SetLeagues(account, *first);
}
void BeginMonth(GameServer& server, const Account& account, AccountEntrance& entrance) {
    // This must come before the new month is stored, because it reads the taken days and opened
    // boxes of the old one.
    if (entrance.AccountEntrance30) GiveWhatWasLeft(server, account, *entrance.AccountEntrance30);
    const Ref<AccountEntrance30> month = entrance.AccountEntrance30 = New<AccountEntrance30>();
    // The month carries the name of its box list. Its daily rewards are looked up under
    // ENTRANCE_30 instead, so code that wants those must name that value itself.
    month->EntranceEnum = ENTRANCE_BOX_1;
    month->ScaleId = kMonthlyScale;
    month->Date = server.Calendar.Today();
    // The price is copied when the month begins and Buy charges this copy, so a change of the
    // balance does not reach a month that is running.
    month->PurchaseItemPrice = server.Rules.Balance().GemsForMissedDay;
    SetLeagues(account, *month);
}

void GoOnWithFirst(const Content& rules, const Account& account, Ref<AccountEntrance14>& first) {
    // An untaken reward holds the calendar where it is, with the leagues it was given.
    if (!first || !first->RewardTaken) return;
    first->RewardTaken = false;
    SetLeagues(account, *first);
    // Days count from 0. With seven rewards, taking that of day 6 raises Day to 7, and the
    // calendar is removed. The parameter refers to the account's own field, so the account loses
    // it too.
    if (++first->Day >= LengthOf(rules, first->EntranceEnum, first->ScaleId)) first = nullptr;
}

/// One calendar at a time is enough for a new player.
void GoOnWithMonth(GameServer& server, const Account& account, AccountEntrance& entrance) {
    if (!entrance.AccountEntrance30) {
        // GoOn calls GoOnWithFirst before this, so on the day when the first calendar ends the
        // month begins at once.
        if (!entrance.AccountEntrance14) BeginMonth(server, account, entrance);
        return;
    }
    AccountEntrance30& month = *entrance.AccountEntrance30;
    // This keeps the player's place if the clock has gone back. With Day at 4 the date becomes
    // four days ago, and the division below gives 4 again instead of a negative day.
    if (month.Date > server.Calendar.Today())  // the date was ahead
        month.Date = server.Calendar.Today() - month.Day * Calendar::kDay;
    // The day follows from the date alone, so a player who was away for three days finds the
    // calendar three days further on.
    month.Day = static_cast<int>((server.Calendar.Today() - month.Date) / Calendar::kDay);
    SetLeagues(account, month);
    if (month.Day >= LengthOf(server.Rules, ENTRANCE_30, month.ScaleId))
        BeginMonth(server, account, entrance);
}

bool HasCalendars(const Account& account) {
    const Ref<AccountEntrance>& entrance = account.AccountEntrance;
    return entrance && (entrance->AccountEntrance14 || entrance->AccountEntrance30);
}

/// Says whether a new day has begun since the player was last here.
bool GoOn(GameServer& server, Account& account) {
    // Who has no calendars yet has days all the same.
    if (!account.AccountEntrance) account.AccountEntrance = New<AccountEntrance>();
    AccountEntrance& entrance = *account.AccountEntrance;
    server.Calendar.CorrectEndOfDay(entrance.UpdateDate);
    if (server.Calendar.Now() < entrance.UpdateDate) return false;
    // Once this is set, further calls on the same day return false. BeginDayOfFeatures relies on
    // it, since it runs the new day of this feature again after BeginDay has already moved the
    // calendars.
    entrance.UpdateDate = server.Calendar.Tomorrow();
    // Without this return, GoOnWithMonth would find neither calendar and start the month for a
    // player who has not yet had the first one.
    if (!HasCalendars(account)) return true;
    GoOnWithFirst(server.Rules, account, entrance.AccountEntrance14);
    GoOnWithMonth(server, account, entrance);
    return true;
}

void Tell(Player& player) {
    // The account must already have its AccountEntrance. Either calendar in it may be null.
    const AccountEntrance& entrance = *player.Account().AccountEntrance;
    player.Tell(
        New<SetAccountEntrance>(entrance.UpdateDate, entrance.AccountEntrance14, entrance.AccountEntrance30));
}

/// What a player does with the rewards.
class DailyRewards {
 public:
    // The references are taken once. If a new day replaces a calendar, this object still holds the
    // old one, so it is made anew for each request.
    explicit DailyRewards(Player& player)
        : m_player(player),
          m_first(player.Account().AccountEntrance->AccountEntrance14),
          m_month(player.Account().AccountEntrance->AccountEntrance30) {}

    // These give the status of the answer.

    int Take(EntranceEnum calendar) {
        if (calendar == ENTRANCE_30) {
            if (!m_month) return TakeAnswer::STATUS_INVALID_ITEM;
            if (IsTaken(m_month->Day)) return TakeAnswer::STATUS_ITEM_TAKEN_ALREADY;
            // The bit for today is what counts towards the boxes, and IsTaken refuses a second
            // request because of it.
            m_month->ItemTaken = CalcCommon::setRewardTaken(m_month->ItemTaken, m_month->Day);
            return Give(calendar, m_month->Day);
        }
        // There may be no first calendar, or the client may name another one. Both are refused
        // before anything is marked.
        if (!m_first || m_first->EntranceEnum != calendar) return TakeAnswer::STATUS_INVALID_ITEM;
        if (m_first->RewardTaken) return TakeAnswer::STATUS_ITEM_TAKEN_ALREADY;
        m_first->RewardTaken = true;
        return Give(*m_first, calendar, m_first->Day, fmt::format("first calendar/{}", m_first->Day));
    }

    int TakeBox(int day) {
        if (!m_month) return BoxAnswer::STATUS_BOX_NOT_READY;
        const auto boxes = RewardsOf(m_player.Server.Rules, m_month->EntranceEnum, m_month->ScaleId);
        const auto box = std::ranges::find(boxes, day, &EntranceReward::Day);
        if (box == boxes.end()) return BoxAnswer::STATUS_BOX_NOT_READY;
        const auto isOpen = [this](const Ref<EntranceReward>& one) { return IsOpen(*m_month, *one); };
        if (isOpen(*box)) return BoxAnswer::STATUS_BOX_TAKEN_ALREADY;
        // Boxes open in order. If there are boxes for 5 and 10 rewards and ten are taken, the one
        // for 10 is still not ready until the one for 5 is open.
        if (!IsEarned(*m_month, **box) || !std::all_of(boxes.begin(), box, isOpen))
            return BoxAnswer::STATUS_BOX_NOT_READY;
        m_month->BoxesTaken = CalcCommon::setRewardTaken(m_month->BoxesTaken, day);
        return Give(m_month->EntranceEnum, day);
    }

    int Buy(int day) {
        // This check comes before the payment, so that no gems are spent on a day that is still to
        // come, is today or has been had.
        if (!IsMissed(day)) return BuyAnswer::STATUS_BOX_NOT_READY;
        if (!m_player.Purse().Pay(Currency::ID_HARD, m_month->PurchaseItemPrice, "missed day"))
            return BuyAnswer::STATUS_NOT_ENOUGH_MONEY;
        return GiveMissed(day);
    }

    // For adverts, which say no where there is nothing to give.

    bool CatchUp(int day) { return IsMissed(day) && GiveMissed(day) == kConfirmed; }
    // Today's reward must have been taken once before it can be repeated. No bit is set here: the
    // addition to the reason makes it differ from the first grant, and a second repeat would have
    // the same reason and throw.
    bool TakeAgain(int day) {
        return m_month && day == m_month->Day && IsTaken(day) &&
               Give(ENTRANCE_30, day, " again") == kConfirmed;
    }

 private:
    static constexpr int kConfirmed = ConfirmationMessage::STATUS_CONFIRMED;

    bool IsTaken(int day) const {
        // A day is done whether it was taken in time or bought later, so both sets of bits are
        // joined.
        return CalcCommon::isRewardTaken(m_month->ItemTaken | m_month->ItemBought, day);
    }
    // Today does not count as missed: with Day at 5 the days 0 to 4 can be caught up. The lower
    // bound keeps negative numbers from the client away from the bits.
    bool IsMissed(int day) const { return m_month && day >= 0 && day < m_month->Day && !IsTaken(day); }
    /// It does not count for the boxes.
    int GiveMissed(int day) {
        m_month->ItemBought = CalcCommon::setRewardTaken(m_month->ItemBought, day);
        return Give(ENTRANCE_30, day);
    }

    int Give(EntranceEnum calendar, int day, std::string_view occasion = "") {
        // The start of the month as a whole number of days sets the same day of two months apart.
        // For a start of 20000 and day 4 the reason ends in 20000/4, and for the advert in 20000/4
        // again. The callers have made sure that there is a month.
        const std::int64_t beginning = m_month->Date.Ticks / Calendar::kDay.count();
        return Give(*m_month, calendar, day,
                    fmt::format("{} from {}/{}{}", calendar, beginning, day, occasion));
    }
    /// Throws where the reason has had its reward.
    int Give(const auto& from, EntranceEnum calendar, int day, std::string reason) {
        // After a calendar was moved, the same day of it can come round again. The number of moves
        // makes its reason new, so that the reward is granted once more.
        if (const KeptMoves* const moves = m_player.Server.Kept.Find<KeptMoves>(m_player.AccountId))
            reason += fmt::format(" moved {}", moves->Count);
        const auto rewards = RewardsOf(m_player.Server.Rules, calendar, from.ScaleId);
        const auto reward = std::ranges::find(rewards, day, &EntranceReward::Day);
        // The day may come from the client, so a day without a reward has to be caught before it
        // is dereferenced.
        if (reward == rewards.end()) throw ArgumentException(fmt::format("There is no {}", reason));
        if (!m_player.Purse().Grant(WhatBrings(m_player.Server.Rules, **reward, from), reason))
            throw InvalidOperationException(fmt::format("There is nothing for {}", reason));
        return kConfirmed;
    }

    Player& m_player;
    const Ref<AccountEntrance14> m_first;
    const Ref<AccountEntrance30> m_month;  // not yet in the first days
};

void BeginDayOfFeatures(Player& player) {
    GameServer& server = player.Server;
    for (const FeatureParts& feature : Feature::All()) {
        // Each feature gets a step of its own, and those without anything for a new day are left
        // out.
        if (feature.OnNewDay) server.StepOf(feature, [&] { feature.OnNewDay(server, player.Account()); });
    }
    // Quests and packs are told last, after the features have had their chance to change them.
    server.Step([&] {
        TellAllQuests(server, player.AccountId);
        player.Tell(PacksOf(server, player.Account()));
    });
}

/// Whoever is there at midnight is told what a logon would tell. Says whether a new day has begun.
bool BeginDay(Player& player) {
    if (!GoOn(player.Server, player.Account())) return false;
    // The features run afterwards, not within the request. The captured pointer keeps the player
    // alive until then.
    player.Server.Afterwards([self = player.shared_from_this()] { BeginDayOfFeatures(*self); });
    return true;
}

/// Whoever acts just after midnight gets what they see, and then the new day.
void TellNewState(Player& player) {
    // The result does not matter here: the calendars are told even without a new day, because a
    // reward has just changed them.
    BeginDay(player);
    Tell(player);
}

template <class Answer>
Ref<Message> AnswerWith(Player& player, int status) {
    // A refusal changes nothing in the calendars, so it neither begins a day nor tells them.
    if (status == ConfirmationMessage::STATUS_CONFIRMED) TellNewState(player);
    const auto answer = New<Answer>();
    answer->Status = status;
    return answer;
}

/// A client that is early asks again.
template <class Answer>
Ref<Message> AnswerWithDay(Player& player, int statusOfTooEarly) {
    // BeginDay fails both before midnight and when the day has already been begun, and either way
    // the client gets the status it was called with.
    if (!BeginDay(player)) return Refusal<Answer>(statusOfTooEarly);
    Tell(player);
    return New<Answer>();
}

bool IsLesson(const MissionDescription& mission) {
    return mission.BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::TUTORIAL;
}

/// A new player first learns to fight, and does so. Then there is the calendar of the first days, and after
/// its last one that of the month.
const Feature kDaily({
    .OnNewDay = [](GameServer& server, Account& account) { GoOn(server, account); },
    .OnOutcome =
        [](GameServer& server, const Outcome& outcome) {
            // The account is read first and opened for editing later, so lessons and the battles
            // of players with calendars leave it untouched.
            if (IsLesson(*outcome.Mission) || HasCalendars(server.Accounts.Get(outcome.AccountId))) return;
            Account& account = server.Accounts.Edit(outcome.AccountId);
            const Ref<AccountEntrance> entrance = account.AccountEntrance = New<AccountEntrance>();
            // The first reward stays for the rest of today. Without this date GoOn could count a
            // new day at the next call.
            entrance->UpdateDate = server.Calendar.Tomorrow();
            BeginFirst(account, *entrance);
            // The battle can end when the player is no longer there, and then there is nobody to
            // tell.
            if (Player* const player = server.PlayerOf(outcome.AccountId)) Tell(*player);
        },
});

const AnswerTo<EntranceRewardTakeRequest> kTakeToday([](Player& player, EntranceRewardTakeRequest& request) {
    // The argument is worked out before AnswerWith runs. Just after midnight the player thus takes
    // the reward of the old day, and then the calendars move.
    return AnswerWith<TakeAnswer>(player, DailyRewards(player).Take(request.EntranceEnum));
});
const AnswerTo<EntranceRewardTakeBoxRequest> kTakeBox([](Player& player,
                                                         EntranceRewardTakeBoxRequest& request) {
    return AnswerWith<BoxAnswer>(player, DailyRewards(player).TakeBox(request.Day));
});
const AnswerTo<EntranceRewardBuyRequest> kBuyDay([](Player& player, EntranceRewardBuyRequest& request) {
    return AnswerWith<BuyAnswer>(player, DailyRewards(player).Buy(request.Day));
});

const AnswerTo<EntranceUpdateRequest> kNewDay([](Player& player, EntranceUpdateRequest&) {
    return AnswerWithDay<EntranceUpdateAnswer>(player,
                                               EntranceUpdateAnswer::STATUS_ATTEMPT_TO_UPDATE_NOT_IN_TIME);
});
const AnswerTo<NextDayRequest> kNextDay([](Player& player, NextDayRequest&) {
    return AnswerWithDay<NextDayAnswer>(player, NextDayAnswer::STATUS_EXCEPTION);
});

/// There is one of each kind a day. One that was watched over midnight belongs to the old one.
bool EndAdvert(Player& player, AdsType type) {
    // UpdateDate is still the end of the day the advert belongs to. TellNewState may move it to
    // the next midnight, which would block the advert of the new day as well.
    PauseAdvert(player, type, player.Account().AccountEntrance->UpdateDate);
    TellNewState(player);
    return true;
}

const Advert kTodayAgain(AdsType::ENTRANCE_DAILY_REWARD, [](Player& player, int day) {
    // If nothing was given, the second part is not reached and the advert is not paused.
    return DailyRewards(player).TakeAgain(day) && EndAdvert(player, AdsType::ENTRANCE_DAILY_REWARD);
});
const Advert kMissedDay(AdsType::ENTRANCE_DAILY_REWARD_BUYOUT, [](Player& player, int day) {
    return DailyRewards(player).CatchUp(day) && EndAdvert(player, AdsType::ENTRANCE_DAILY_REWARD_BUYOUT);
});

/// The calendar is not the client's to name: it has one for the first days, and one for the month.
template <class Move>
Cheat MoveCalendar(const char* command, Move move) {
    return Cheat(command, [move](Player& player, const CheatParameters& wish) {
        Account& account = player.Account();
        if (!HasCalendars(account)) throw ArgumentException("The account has no calendars yet");
        // Whatever the client names other than ENTRANCE_30 means the calendar of the first days.
        move(player.Server, account, wish.Member<EntranceEnum>("entranceEnum") == ENTRANCE_30);
        ++player.Server.Kept.Edit<KeptMoves>(player.AccountId).Count;
        Tell(player);
        return "";
    });
}

const Cheat kSkipDay =
    MoveCalendar("skipOneDayOfEntrance", [](GameServer& server, Account& account, bool isMonth) {
        AccountEntrance& entrance = *account.AccountEntrance;
        if (isMonth && entrance.AccountEntrance30) {
            // Moving the start one day back makes the division in GoOnWithMonth give one day more,
            // so day 3 becomes day 4, and a month that is over begins anew.
            entrance.AccountEntrance30->Date = entrance.AccountEntrance30->Date - Calendar::kDay;
            GoOnWithMonth(server, account, entrance);
        } else if (!isMonth && entrance.AccountEntrance14) {
            // The day is marked as taken without a grant, because GoOnWithFirst would otherwise
            // stay on it.
            entrance.AccountEntrance14->RewardTaken = true;
            GoOnWithFirst(server.Rules, account, entrance.AccountEntrance14);
            // If that was the last day of the first calendar, this begins the month.
            GoOnWithMonth(server, account, entrance);
        }
    });
const Cheat kBeginAnew =
    MoveCalendar("updateEntrance", [](GameServer& server, Account& account, bool isMonth) {
        // BeginMonth also gives out the earned boxes of the month it replaces. UpdateDate stays as
        // it is, so the fresh calendar moves on at the usual midnight.
        isMonth ? BeginMonth(server, account, *account.AccountEntrance)
                : BeginFirst(account, *account.AccountEntrance);
    });

}  // namespace
}  // namespace zarn::server
