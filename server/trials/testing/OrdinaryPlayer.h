#pragma once
#include <map>

#include "server/game/account/Profile.h"
#include "server/testing/TestServer.h"

namespace zarn {
struct MissionDescription;
struct UpgradeLevel;
}  // namespace zarn

namespace zarn::server {

/// Something that a player owns: of which kind, and its id.
using Good = std::pair<ProductItemTypeEnum, int>;

/// What a player has at the end of a day, and what the day was like.
struct Evening {
    int Crowns = 0, Gems = 0, CommonRunes = 0, RareRunes = 0, EpicRunes = 0;
    int Levels = 0;  // of the whole army, without the first ones
    int Rating = 0, StepsOfPass = 0;
    std::vector<std::string> News;        // what he has now and had not in the morning
    std::vector<std::string> QuestsLeft;  // those of the day that were not done
    std::vector<std::string> TooDear;     // what has stood open for a month, and he has never had the price
    std::vector<std::string> TooRare;     // cards of which he has not had enough for a second level by then
};

/// Comes every day, plays a mission or a lesson and three duels of which he wins every second one, collects
/// whatever there is, and spends it on his army. He never pays money, and watches no adverts.
class OrdinaryPlayer {
 public:
    OrdinaryPlayer(unsigned seed, FactionEnum army);

    Evening SpendDay();
    /// What he takes into a battle.
    Ref<Account> Loadout() { return LoadoutOf(Kept()); }

 private:
    /// Since it is open to him.
    struct OpenOffer {
        int Day;
        std::map<Good, int> Gained;  // until then, without what he had spent
        bool IsPayable = false;
    };

    const Account& Kept() { return m_server.Game.Accounts.Get(m_player->AccountId); }
    const Content& Rules() { return m_server.Game.Rules; }
    template <class Request>
    auto Ask(const Ref<Request>& request) {
        m_player->Inbox.clear();
        return m_player->Ask(request);
    }
    template <class T>
    std::string NameOf(const T& thing);

    void TakeGifts();
    void PlayMission();
    void PlayDuel();
    void Fight(const Outcome& outcome);
    void Collect();
    void TakeRewards();
    void TakeQuests();
    void TakePass();

    void Spend();
    // These say whether anything has become better.
    bool ImproveArmy();
    bool ImproveEquipment();
    void LearnTalents();
    /// Of those that the day offers for crowns, with their use. Leaves him the reserve.
    bool BuyCards(int reserve);
    /// The first thing that has such a price. Says whether there was enough for it.
    bool BuyOfDay(int currencyId, int reserve);

    std::vector<std::string> Belongings();
    std::vector<std::string> QuestsLeft();
    void LookAtPrices(Evening& evening);

    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player;
    const FactionEnum m_army;
    int m_day = 0, m_duels = 0;
    std::map<std::string, OpenOffer> m_offers;
};

}  // namespace zarn::server
