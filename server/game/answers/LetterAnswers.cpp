#include "server/game/GameServer.h"
#include "server/game/Letters.h"
#include "server/game/Rewards.h"
#include "shared/protocol/account/UserConfiguration.h"
#include "shared/protocol/inbox/InboxMessages.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {
namespace {

using enum LetterConsumeStatusEnum;
using enum LetterReadStatusEnum;

Ref<Letter> FindToEdit(Player& player, const Text& id) {
    const auto letters = EditLetters(player.Server, player.AccountId);
    const auto found = std::ranges::find(letters, id, &Letter::Id);
    return found == letters.end() ? nullptr : *found;
}

int CountUnread(GameServer& server, int accountId) {
    return static_cast<int>(std::ranges::count_if(LettersOf(server, accountId), [](const auto& letter) {
        return letter->ReadStatus != READ || letter->ConsumeStatus == NOT_CONSUMED;
    }));
}

Ref<LetterInfo> InfoOf(const Letter& letter) {
    const auto info = New<LetterInfo>();
    info->Id = letter.Id;
    info->ReadStatus = letter.ReadStatus;
    info->ConsumeStatus = letter.ConsumeStatus;
    info->CreateTime = letter.CreateTime;
    info->ExpirationTime = letter.ExpirationTime;
    info->Category = letter.Category;
    info->Caption = letter.Caption;
    info->IsSilent = letter.IsSilent;
    return info;
}

const Feature kMail({
    .Packs = {FeaturePackEffectEnum::Mail},
    .OnLogon = [](GameServer& server, Account& account) { SendPlannedLetters(server, account.Id); },
    .Configure =
        [](GameServer& server, UserConfiguration& configuration) {
            const int unread = CountUnread(server, configuration.Account->Id);
            configuration.InboxConfiguration = New<InboxConfiguration>(unread, 0);
        },
    .OnMainScene = [](Player& player) { player.Tell(New<InboxUpdateNotification>()); },
});

const AnswerTo<GetInboxRequest> kListLetters([](Player& player, GetInboxRequest&) {
    List<Ref<LetterInfo>> letters(Present);
    for (const Ref<Letter>& letter : LettersOf(player.Server, player.AccountId)) letters.Add(InfoOf(*letter));
    return New<GetInboxAnswer>(letters);
});

const AnswerTo<InboxUpdateRequest> kUpdateMail([](Player& player, InboxUpdateRequest&) {
    List<Text> ids(Present);
    for (const Ref<Letter>& letter : LettersOf(player.Server, player.AccountId)) ids.Add(letter->Id);
    return New<InboxUpdateAnswer>(CountUnread(player.Server, player.AccountId), ids);
});

/// Whoever gets a letter has read it.
const AnswerTo<GetLetterRequest> kReadLetter([](Player& player, GetLetterRequest& request) {
    const Ref<Letter> letter = FindToEdit(player, request.LetterId);
    if (!letter) return Refusal<GetLetterAnswer>(GetLetterAnswer::STATUS_EXCEPTION);
    letter->ReadStatus = READ;
    return New<GetLetterAnswer>(letter);
});

const AnswerTo<ReadAllLettersRequest> kReadAllLetters([](Player& player, ReadAllLettersRequest&) {
    for (const Ref<Letter>& letter : EditLetters(player.Server, player.AccountId)) letter->ReadStatus = READ;
    return New<ReadAllLettersAnswer>();
});

/// What chance has a say in is settled first, so that the letter tells what the player has got.
void GrantReward(Player& player, Letter& letter) {
    letter.ConsumeStatus = CONSUMED;
    letter.Products = Settle(player.Server, player.Account(), *letter.Products);
    player.Purse().Grant(*letter.Products, fmt::format("letter/{}", letter.Id));
}

const AnswerTo<GetLetterRewardRequest> kTakeLetterReward([](Player& player, GetLetterRewardRequest& request) {
    using Answer = GetLetterRewardAnswer;
    const Ref<Letter> letter = FindToEdit(player, request.LetterId);
    if (!letter || letter->ConsumeStatus == NONE) return Refusal<Answer>(Answer::LETTER_NOT_FOUND);
    if (letter->ConsumeStatus == CONSUMED) return Refusal<Answer>(Answer::REWARD_CONSUMED_ALREADY);
    GrantReward(player, *letter);
    return New<Answer>(letter->Products);
});

const AnswerTo<GetAllLettersRewardRequest> kTakeAllLetterRewards([](Player& player,
                                                                    GetAllLettersRewardRequest&) {
    const auto all = New<Products>();
    for (const Ref<Letter>& letter : EditLetters(player.Server, player.AccountId)) {
        if (letter->ConsumeStatus != NOT_CONSUMED) continue;
        GrantReward(player, *letter);
        letter->ReadStatus = READ;
        for (const Ref<ProductItem>& item : letter->Products->ProductItems) all->ProductItems.Add(item);
    }
    return New<GetAllLettersRewardAnswer>(all);
});

}  // namespace
}  // namespace zarn::server
