#include "server/game/Adverts.h"

#include "server/content/Balance.h"
#include "server/game/GoesWithAccount.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn::server {
namespace {

struct KindOfAdvert {
    Advert::Bringing Bring;
    Advert::Need UselessUntil;
};

/// It is filled while the program's static objects are made.
std::map<AdsType, KindOfAdvert>& Adverts() {
    static std::map<AdsType, KindOfAdvert> adverts;
    return adverts;
}

/// When a player may watch the next one, of the kinds that pause.
struct KeptAdverts {
    static constexpr std::string_view kShelf = "adverts";

    std::map<AdsType, DateTime> Next;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptAdverts, Next)
const GoesWithAccount<KeptAdverts> kKeptAdverts;

DateTime NextDate(GameServer& server, int accountId, AdsType type) {
    const KeptAdverts* const kept = server.Kept.Find<KeptAdverts>(accountId);
    const auto& uselessUntil = Adverts().at(type).UselessUntil;
    const DateTime useful = uselessUntil ? uselessUntil(server.Accounts.Get(accountId)) : DateTime();
    return kept && kept->Next.contains(type) ? std::max(useful, kept->Next.at(type)) : useful;
}

Ref<AdsConfiguration> ConfigurationFor(GameServer& server, int accountId) {
    const Ref<AdsConfiguration> adverts = New<AdsConfiguration>();
    for (const auto& [type, advert] : Adverts()) {
        const Ref<AdsInfo> info = New<AdsInfo>();
        info->RewardCount = AmountFor(server, type);
        info->NextAdsAvailableDate = NextDate(server, accountId, type);
        adverts->AdsInfoByType.Set(type, info);
    }
    return adverts;
}

const Feature kAdverts({
    .Switches = {CommonFeature::ADS_SYSTEM},
    .OnLogon =
        [](GameServer& server, Account& account) {
            if (!server.Kept.Find<KeptAdverts>(account.Id)) return;
            for (auto& [type, next] : server.Kept.Edit<KeptAdverts>(account.Id).Next)
                server.Calendar.CorrectEndOfDay(next);
        },
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            configuration.AdsConfiguration = ConfigurationFor(server, configuration.Account->Id);
        },
});

const AnswerTo<AdsShownRequest> kShown([](Player& player, AdsShownRequest& request) {
    const auto advert = Adverts().find(request.AdsType);
    if (advert == Adverts().end() ||
        player.Server.Calendar.Now() < NextDate(player.Server, player.AccountId, request.AdsType))
        return Refusal<AdsShownAnswer>(AdsShownAnswer::STATUS_INVALID_ADS);
    if (!advert->second.Bring(player, request.ObjectId))
        return Refusal<AdsShownAnswer>(AdsShownAnswer::STATUS_INVALID_OBJECT_ID);
    return New<AdsShownAnswer>();
});

}  // namespace

Advert::Advert(AdsType type, Bringing bring, Need uselessUntil) {
    Adverts()[type] = {std::move(bring), std::move(uselessUntil)};
}

int AmountFor(const GameServer& server, AdsType type) {
    return server.Rules.Balance().Adverts.Brings.GetOr(type, 1);
}

void TellAdverts(GameServer& server, int accountId) {
    const Ref<AdsUpdateNotification> news = New<AdsUpdateNotification>();
    news->AdsConfiguration = ConfigurationFor(server, accountId);
    server.Tell(accountId, news);
}

void PauseAdvert(Player& player, AdsType type, DateTime until) {
    player.Server.Kept.Edit<KeptAdverts>(player.AccountId).Next[type] = until;
    TellAdverts(player.Server, player.AccountId);
}

void PauseAdvert(Player& player, AdsType type) {
    const auto& calendar = player.Server.Calendar;
    PauseAdvert(player, type,
                std::min(calendar.Now() + player.Server.Rules.Balance().Adverts.Pause, calendar.Tomorrow()));
}

}  // namespace zarn::server
