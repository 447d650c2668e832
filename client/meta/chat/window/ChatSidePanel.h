#pragma once
#include "client/meta/chat/window/ChatController.h"

namespace zarn {
class IClanParticipantsService;
class IProfileShowDataService;
}  // namespace zarn

namespace zarn::chat {

class ChatRoomRepository;
class ChatSwitchRoomService;
class ChatUsersCache;

/// Lists accounts beside the messages, as long as certain tabs are selected.
class ChatPeopleController : public ChatController {
 public:
    struct Needs {
        ChatViewLoader Loader;
        std::shared_ptr<ChatRoomRepository> Rooms;
        std::shared_ptr<ChatSwitchRoomService> Switching;
        std::shared_ptr<ChatUsersCache> Users;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

 protected:
    explicit ChatPeopleController(Needs needs) : ChatController(needs.Loader), m(std::move(needs)) {}

    virtual bool IsForTab(const DynamicTab* tab) const = 0;
    /// Lists those who are there already.
    virtual Task<> FillAsync(CancellationToken token) = 0;
    virtual void Show() = 0;
    /// Whether somebody new goes to the top.
    virtual bool ComesFirst(int /*accountId*/) const { return false; }

    void OnOpen() override;
    void OnClose() override { Clear(); }
    /// Empties the list and fills it anew.
    void Refill();
    /// Whether the list is on the screen.
    bool IsListed() const { return m_filling.IsOn(); }
    /// Until the list is emptied.
    CancellationToken ListToken() const { return m_filling.Token(); }

    bool Has(int accountId) const { return PlaceOf(accountId) != m_people.end(); }
    Task<> AddAsync(int accountId, CancellationToken token);
    void Remove(int accountId);
    void MoveToTop(int accountId);
    std::vector<ChatUserPtr> People() const;

    const Needs m;

 private:
    struct Person {
        ChatUserPtr User;
        CompositeDisposable Following;
    };

    std::vector<Person>::const_iterator PlaceOf(int accountId) const {
        return std::ranges::find(m_people, accountId, [](const Person& one) { return one.User->Id; });
    }
    void Clear();

    std::vector<Person> m_people;
    Period m_filling{WhileOpen};
};

/// Those with whom the player has a private room, the latest news first.
class ChatPrivateRoomsListController final : public ChatPeopleController {
 public:
    explicit ChatPrivateRoomsListController(Needs needs) : ChatPeopleController(std::move(needs)) {}

 private:
    bool IsForTab(const DynamicTab* tab) const override { return ChatWindowTabsUtils::IsPrivateChat(tab); }
    void OnOpen() override;
    Task<> FillAsync(CancellationToken token) override;
    void Show() override;
    bool ComesFirst(int accountId) const override;
    void OnMessageAdded(int partner);
    void EnterRoom(const ChatRoomData& room) const;
};

/// Those who have written in a public room, or are in the player's clan. Also the way to the rules.
class ChatUsersListController final : public ChatPeopleController {
 public:
    ChatUsersListController(Needs needs, Optional<IClanParticipantsService> clan,
                            Optional<IProfileShowDataService> profiles)
        : ChatPeopleController(std::move(needs)), m_clan(std::move(clan)), m_profiles(std::move(profiles)) {}

 private:
    bool IsForTab(const DynamicTab* tab) const override { return ChatWindowTabsUtils::IsCommonChat(tab); }
    void OnOpen() override;
    Task<> FillAsync(CancellationToken token) override;
    void Show() override;
    /// That of the selected tab.
    ChatRoomData Room() const;
    Task<> OnChatRoomUserAddedAsync(int accountId, CancellationToken token);

    const std::shared_ptr<IClanParticipantsService> m_clan;
    const std::shared_ptr<IProfileShowDataService> m_profiles;
};

}  // namespace zarn::chat
