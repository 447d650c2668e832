#include "server/game/Letters.h"

#include "server/game/GoesWithAccount.h"
#include "server/game/Ladder.h"
#include "server/game/Rewards.h"
#include "server/game/Sums.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::server {
namespace {

struct KeptLetters {
    static constexpr std::string_view kShelf = "letters";

    DateTime Since;                  // of the first ones
    std::vector<std::string> Known;  // the names of the planned ones that have been sent
    int LastId = 0;
    std::vector<Ref<Letter>> Letters;  // the newest first
    bool AreTextsNamed = false;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(KeptLetters, Since, Known, LastId, Letters, AreTextsNamed)
const GoesWithAccount<KeptLetters> kKeptLetters;

Ref<Letter> Written(GameServer& server, const PlannedLetter& plan) {
    const Ref<Letter> letter = DeepCopy(plan.Letter);
    // With a day: whoever is there is told of the next one, and then sees that the letter has gone.
    letter->ExpirationTime = server.Calendar.Tomorrow() + plan.Days * Calendar::kDay;
    return letter;
}

Text FirstUrlOf(const Letter& letter) {
    return letter.ButtonsInfo.IsEmpty() ? Text() : letter.ButtonsInfo[0]->Url;
}

bool IsWrittenBy(const PlannedLetter& plan, const Letter& letter) {
    const bool isNews = !plan.Day && !plan.Lesson;
    const bool hasGift = plan.Letter->Products || plan.Name == EnumText(NewsKind::Tournament);
    const TimeSpan life = letter.ExpirationTime - letter.CreateTime;
    // The time of writing and the rest of that day.
    const bool lastsAsLong =
        life > (plan.Days - 1) * Calendar::kDay && life <= (plan.Days + 1) * Calendar::kDay;
    return letter.Description.Str().contains('<') == isNews && (letter.Products != nullptr) == hasGift &&
           FirstUrlOf(letter) == FirstUrlOf(*plan.Letter) && lastsAsLong;
}

/// Until the end of 2026, letters were kept with the numbers of their texts, which were those of others after
/// an update. What else there is of a letter tells which one it was. None lasts longer than two months: then
/// this can go.
void NameTexts(const Content& rules, KeptLetters& mail) {
    if (std::exchange(mail.AreTextsNamed, true)) return;
    for (const Ref<Letter>& letter : mail.Letters) {
        const auto plan = std::ranges::find_if(
            rules.Letters(), [&](const PlannedLetter& one) { return IsWrittenBy(one, *letter); });
        if (plan == rules.Letters().end()) continue;
        const std::string& old = letter->Description.Str();
        std::string text = plan->Letter->Description.Str();
        if (const auto argument = old.find('<'); argument != std::string::npos)
            text.replace(text.rfind('}'), 1, old.substr(argument));
        letter->Caption = plan->Letter->Caption;
        letter->Description = text;
        letter->ButtonsInfo = DeepCopy(plan->Letter)->ButtonsInfo;
    }
}

/// Whoever has not collected a reward in time gets it all the same.
void RemoveExpired(GameServer& server, int accountId) {
    auto& mail = server.Kept.Edit<KeptLetters>(accountId);
    std::vector<Ref<Letter>> letters = LettersOf(server, accountId);
    Products left;
    std::string reason;
    for (const Ref<Letter>& letter : mail.Letters) {
        if (letter->ConsumeStatus != LetterConsumeStatusEnum::NOT_CONSUMED ||
            std::ranges::count(letters, letter))
            continue;
        for (const Ref<ProductItem>& item : letter->Products->ProductItems) left.ProductItems.Add(item);
        reason = ReasonOf(*letter);
    }
    mail.Letters = std::move(letters);
    if (!reason.empty())
        PromiseProducts(server, accountId, Summed(left), ReactiveRewardTypes::COMMAND_REWARD, reason);
}

}  // namespace

std::string ReasonOf(const Letter& letter) { return fmt::format("letter/{}", letter.Id); }

std::vector<Ref<Letter>> LettersOf(GameServer& server, int accountId) {
    std::vector<Ref<Letter>> letters;
    if (const auto* const mail = server.Kept.Find<KeptLetters>(accountId)) letters = mail->Letters;
    std::erase_if(letters,
                  [&](const Ref<Letter>& letter) { return letter->ExpirationTime <= server.Calendar.Now(); });
    return letters;
}

std::vector<Ref<Letter>> EditLetters(GameServer& server, int accountId) {
    server.Kept.Edit<KeptLetters>(accountId);
    return LettersOf(server, accountId);
}

void SendLetter(GameServer& server, int accountId, const Ref<Letter>& letter) {
    RemoveExpired(server, accountId);
    auto& mail = server.Kept.Edit<KeptLetters>(accountId);
    // Clients remember what they have seen, also for the next account on the same device.
    letter->Id = fmt::format("{}-{}", accountId, ++mail.LastId);
    letter->CreateTime = server.Calendar.Now();
    letter->ConsumeStatus =
        letter->Products ? LetterConsumeStatusEnum::NOT_CONSUMED : LetterConsumeStatusEnum::NONE;
    mail.Letters.insert(mail.Letters.begin(), letter);
    server.Tell(accountId, New<InboxUpdateNotification>());
}

bool SendPlannedLetter(GameServer& server, int accountId, const PlannedLetter& plan) {
    auto& mail = server.Kept.Edit<KeptLetters>(accountId);
    if (std::ranges::count(mail.Known, plan.Name)) return false;
    mail.Known.push_back(plan.Name);
    SendLetter(server, accountId, Written(server, plan));
    return true;
}

void SendNews(GameServer& server, int accountId, NewsKind kind, std::string_view subject,
              const Ref<Products>& gift) {
    const auto plan = std::ranges::find(server.Rules.Letters(), EnumText(kind), &PlannedLetter::Name);
    const Ref<Letter> letter = Written(server, *plan);
    std::string text = letter->Description.Str();  // a reference, which takes arguments before its end
    text.insert(text.rfind('}'), fmt::format("<{}>", subject));
    letter->Description = text;
    letter->Products = gift;
    SendLetter(server, accountId, letter);
}

void RenewLetters(GameServer& server, int accountId) {
    auto& mail = server.Kept.Edit<KeptLetters>(accountId);
    NameTexts(server.Rules, mail);
    const std::size_t before = mail.Letters.size();
    RemoveExpired(server, accountId);
    if (mail.Letters.size() < before) server.Tell(accountId, New<InboxUpdateNotification>());

    if (mail.Since == DateTime()) mail.Since = server.Calendar.Now();
    server.Calendar.CorrectStart(mail.Since);
    const auto dayOf = [](DateTime date) { return date.Ticks / Calendar::kDay.count(); };
    const std::int64_t day = dayOf(server.Calendar.Now()) - dayOf(mail.Since);
    for (const PlannedLetter& plan : server.Rules.Letters()) {
        // One that leads to a part of the game which is still closed comes when that opens.
        if (plan.Day && day >= *plan.Day &&
            !IsAheadOnTrack(server, server.Accounts.Get(accountId), FirstUrlOf(*plan.Letter).Str()))
            SendPlannedLetter(server, accountId, plan);
    }
}

}  // namespace zarn::server
