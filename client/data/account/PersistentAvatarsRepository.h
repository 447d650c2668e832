#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/account/Avatar.h"

namespace zarn {

class AccountDataSource;

/// The pictures and frames of avatars that the player owns, and the two that make the player's own avatar.
/// Elements are compared by their ids.
class PersistentAvatarsRepository final : public IAsyncDataSource,
                                          public IInitializable,
                                          public DisposableWithCts {
 public:
    using Element = Ref<AvatarElement>;

    explicit PersistentAvatarsRepository(std::shared_ptr<AccountDataSource> account)
        : IAsyncDataSource({.Resettable = false}), m_account(std::move(account)) {}
    void Initialize() override;

    const List<Element>& AvailableAvatarElements() const;
    bool IsAvailable(const AvatarElement& element) const;
    /// Both stay the same ones from logon to logon.
    IReadOnlyReactiveProperty<Element>& Avatar() const { return m_avatar; }
    IReadOnlyReactiveProperty<Element>& Frame() const { return m_frame; }

    // The server has said so.

    void Wear(const Element& element);
    void Add(Element element);

 private:
    void OnDataReady();

    const std::shared_ptr<AccountDataSource> m_account;
    ReactiveProperty<Element> m_avatar, m_frame;
};

}  // namespace zarn
