/*
 * Publishes the worn picture and frame from the account and answers which elements the player
 * owns. The owned list is not copied: reads and additions go straight to the account object.
 * Changing the worn element updates the account and the observable property together, so that the
 * two agree.
 */
#include "client/data/account/PersistentAvatarsRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "shared/protocol/account/Account.h"

namespace zarn {

void PersistentAvatarsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_account);
}

void PersistentAvatarsRepository::OnDataReady() {
    const AccountAvatar& worn = *m_account->Account()->AccountAvatar;
    constexpr const char* kMissing =
        "PersistentAvatarsRepository::SetSelectedAvatars:: Can't find selected {} in AvailableAvatarElements";
    // Both checks come before the first assignment, so an account that lacks either one leaves the
    // properties untouched and the repository not ready.
    if (!worn.AvatarImage) throw HVException(fmt::format(kMissing, "avatar"));
    if (!worn.AvatarFrame) throw HVException(fmt::format(kMissing, "frame"));
    m_avatar = worn.AvatarImage;
    m_frame = worn.AvatarFrame;
    SetDataReady();
}

auto PersistentAvatarsRepository::AvailableAvatarElements() const -> const List<Element>& {
    return m_account->Account()->AvailableAvatars->AvailableAvatarElements;
}

bool PersistentAvatarsRepository::IsAvailable(const AvatarElement& element) const {
    // Compares ids because the same element may arrive as a different object, for instance in
    // another server message.
    return std::ranges::any_of(AvailableAvatarElements(),
                               [&element](const Element& owned) { return owned->Id == element.Id; });
}

void PersistentAvatarsRepository::Wear(const Element& element) {
    AccountAvatar& worn = *m_account->Account()->AccountAvatar;
    // Every type other than AVATAR_FRAME is treated as the picture.
    const bool isFrame = element->Type == AvatarTypeEnum::AVATAR_FRAME;
    (isFrame ? worn.AvatarFrame : worn.AvatarImage) = element;
    (isFrame ? m_frame : m_avatar) = element;
}

// Does not look for an element with the same id; IsAvailable answers that beforehand.
void PersistentAvatarsRepository::Add(Element element) {
    m_account->Account()->AvailableAvatars->AvailableAvatarElements.Add(std::move(element));
}

}  // namespace zarn
