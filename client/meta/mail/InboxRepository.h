#pragma once
#include "core/tasks/Disposable.h"
#include "platform/reactive/Event.h"
#include "platform/values/Containers.h"
#include "shared/protocol/inbox/Letter.h"

namespace zarn {
class ClientPrefs;
class IClientEventsService;
class PersistentInboxModel;
namespace net {
class IServerMessagesService;
}
}  // namespace zarn

namespace zarn::mail {

/// What is reported of a letter.
ENUM(InboxStateEnum, Delivered, Opened, Clicked)

/// The letters that the server keeps for the player. What they do with one changes the list here once the
/// server has agreed; a refusal is thrown, as the exception of its request, and changes nothing.
class InboxRepository final : public IInitializable, public DisposableWithCts {
 public:
    using Letters = std::vector<Ref<LetterInfo>>;
    struct Needs {
        std::shared_ptr<PersistentInboxModel> Model;
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IClientEventsService> Events;
        std::shared_ptr<ClientPrefs> Prefs;
    };

    explicit InboxRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// The server has told that something is new: all letters, and how many are unread in its opinion.
    Event<const Letters&, int> OnInboxUpdateReceived;
    Event<const Text&> OnLetterRead, OnLetterRewardReceived;

    Task<Letters> GetAllLettersInfoAsync(CancellationToken token);
    /// To the server, this is reading it.
    Task<Ref<Letter>> GetLetterAsync(Text letterId, CancellationToken token);
    /// The player sees it. A letter that has left the list meanwhile changes nothing.
    void ReadLetter(const Text& letterId);
    Task<> GetRewardFromLetterAsync(Text letterId, CancellationToken token);
    /// Gives what the player has got.
    Task<Ref<Products>> GetAllRewardsAsync(CancellationToken token);
    Task<> ReadAllLettersAsync(CancellationToken token);

    /// Whether this device has reported the letter as opened.
    bool WasOpened(const Text& letterId) const;

 private:
    void DisposeInternal() override;
    /// News during an update lead to another one.
    Task<> UpdateAsync();
    void Remember(const Letters& letters);
    void CountUnread() const;
    LetterInfo* Find(const Text& letterId) const;

    const Needs m;
    /// As the player last saw the letters; the device remembers it.
    Map<Text, LetterReadStatusEnum> m_lettersStatus;
    bool m_isUpdating = false, m_isOutdated = false;
};

/// The first parameters of each report.
ParamsPairList ReportOf(const Text& letterId, InboxStateEnum state, bool isSilent,
                        LetterCategoryEnum category);

}  // namespace zarn::mail
