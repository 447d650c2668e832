/*
 * Changes the worn avatar and frame by asking the server for one element at a time. Each is put on
 * locally after its own confirmation, and a failure of either reaches the caller as one
 * HVException with the cause inside.
 */
#include "client/meta/profile/avatars/AvatarChangeService.h"

#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"

namespace zarn::profile {

Task<> AvatarChangeService::SetAvatarElementAsync(Ref<AvatarElement> avatar, Ref<AvatarElement> frame,
                                                  CancellationToken token) const {
    try {
        // With avatar 5 and frame 7 worn, a choice of 5 and 9 sends a single request, for frame 9.
        if (m.Avatars->Avatar().Value()->Id != avatar->Id) co_await ChangeElementAsync(avatar, token);
        if (m.Avatars->Frame().Value()->Id != frame->Id) co_await ChangeElementAsync(frame, token);
    } catch (const std::exception&) {
        throw HVException(
            "PersistentAvatarsRepository.SetAvatarElementAsync:: Exception during select avatar element",
            std::current_exception());
    }
}

Task<> AvatarChangeService::ChangeElementAsync(Ref<AvatarElement> element, CancellationToken token) const {
    const auto request = New<ChangeAvatarElementRequest>();
    request->AvatarElement = element;
    const auto answer = co_await m.Messages->Ask(request, std::move(token));
    // Throws before Wear, so a refused element leaves the local state as it was.
    MessageHelper::ThrowIfNotConfirmed<HVChangeAvatarElementException>(*answer);
    m.Avatars->Wear(element);
}

}  // namespace zarn::profile
