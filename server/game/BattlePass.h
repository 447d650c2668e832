#pragma once
#include "platform/values/DateTime.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn {
struct Account;
struct AccountPrizeScale;
struct AccountPrizeStep;
struct AccountQuest;
struct AccountQuestGroup;
struct AccountQuests;
struct PrizeScaleType;
struct QuestGroupType;
struct QuestType;
}  // namespace zarn

namespace zarn::server {

struct Deed;
class GameServer;
struct Outcome;

/// What one player does with the battle pass, with the news of it. Points open the steps of a season, and
/// quests bring points. Seasons and groups of quests last a number of days. Each player has whole ones of his
/// own, from the day on which he comes.
class BattlePass {
 public:
    static constexpr int kPoints = Currency::ID_BATTLE_PASS_POINT,
                         kGoldTrack = Currency::ID_PREMIUM_BATTLE_PASS;

    BattlePass(GameServer& server, int accountId);

    // These begin what is due, and nothing else.

    void Renew(const PrizeScaleType& rule, const Products& justGranted = {});
    void Renew(const QuestGroupType& rule);
    /// What comes after the end of a season counts for the next one, also where the client has not yet asked
    /// for that.
    void RenewSeason(const Products& justGranted);

    /// After the player has got points.
    void ReachSteps();
    /// What he has done may be enough by now, where a goal has been lowered since.
    void CountAnew();
    void OpenGoldTrack();
    void Advance(const Deed& deed);
    /// What was counted during a battle, for the quests that the player took into it: since then new ones may
    /// have come in their places.
    void SetAmounts(const Outcome& battle);
    bool AdvanceByAdvert(int questId);
    /// For testers: the scale ends so much later than now.
    bool EndIn(int scaleId, TimeSpan time);
    /// For testers, whatever it asks for. Says no where it is done already.
    bool Complete(int questId);

    /// How much of a step's rewards the client shows by itself.
    enum class Shown { Nothing, First, All };
    /// Says no where there is nothing to take. The player is told of what the client does not show, and of
    /// what it cannot know: what comes out of chests, and which cards the random ones are.
    bool Take(int id, int choice, Shown shown);

    /// Lists all that one request, or one new day, has brought as one reward, so that the player sees it
    /// together.
    void Announce();
    void Tell();

 private:
    /// There are scales of other features, too.
    std::vector<Ref<AccountPrizeScale>> Seasons() const;
    /// Whoever has reached a step, and perhaps paid for its reward, need not have asked for it in time.
    void GiveWhatWasLeft(const AccountPrizeScale& season);
    /// Points and the gold track are worth something only in their season. Says whether the player had any.
    bool ForgetSeason(const Products& justGranted);

    // Copies: what follows in the same step must not change what has been said.

    void Note(const AccountPrizeStep& step);
    void Note(const AccountQuest& quest);

    bool IsOpen(const QuestType& quest) const;
    const AccountQuestGroup& GroupOf(const AccountQuest& quest) const;
    Ref<AccountQuest> FindQuest(int id) const;
    bool SetAmount(AccountQuest& quest, int amount);
    void Count(AccountQuest& quest, int amount);
    /// Also where Premium has run out since the quest was done.
    bool TakeQuest(AccountQuest& quest);
    bool TakeStep(const AccountPrizeScale& scale, AccountPrizeStep& step, int choice, Shown shown);
    Products WithTalents(const Products& products) const;
    /// A day or a season may come twice, where the date was ahead.
    std::string ReasonNow(std::string_view what, int id) const;
    /// Each thing is won only once, so the first one's reason is good for all that come with it.
    void Win(const Products& products, const std::string& reason);

    GameServer& m_server;
    const int m_accountId;
    Account& m_account;
    AccountQuests& m_quests;
    const Ref<SetAccountQuests> m_news = New<SetAccountQuests>();
    Products m_won;  // and not yet announced
    std::string m_reason;
};

}  // namespace zarn::server
