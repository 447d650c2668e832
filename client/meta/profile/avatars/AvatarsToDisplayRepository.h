#pragma once
#include <memory>
#include <vector>

#include "client/app/sources/AsyncDataSource.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/account/Avatar.h"

namespace zarn {
struct Goods;
class MetaDictionaryDataSource;
class PersistentAvatarsRepository;
class PersistentFeatureToggleRepository;
class ShopDictionaryDataSource;
}  // namespace zarn

namespace zarn::profile {

/// Owned, for sale, or neither. Players see them in this order.
ENUM(AvatarElementState, Available, Purchasable, Locked)

/// A picture or a frame as the window shows it in which the avatar is changed.
struct ClientAvatarElement {
    Ref<zarn::AvatarElement> AvatarElement;
    AvatarElementState State{};
    std::shared_ptr<const AvatarElementVisualDataConfig> Visuals;
    Ref<Goods> Good;      // null where the shop does not sell it
    bool IsPaid = false;  // it is the player's as soon as the reward has been shown

    // For who shows it: portraits are drawn when they are first asked for.
    auto Sprite() const { return Visuals->GetAvatarElementSprite(AvatarElement->Sprite.Str()); }
    /// Lies above the picture.
    auto AdditionalSprite() const {
        return Visuals->GetAvatarElementAdditionalSprite(AvatarElement->Sprite.Str());
    }
    bool IsFrameElement() const { return AvatarElement->Type == AvatarTypeEnum::AVATAR_FRAME; }
};
using AvatarCell = std::shared_ptr<ClientAvatarElement>;

/// Whatever can be worn, or could be: what the player has, what is for sale, and what says how to get it.
class AvatarsToDisplayRepository final : public IAsyncDataSource,
                                         public IInitializable,
                                         public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<MetaDictionaryDataSource> Elements;
        std::shared_ptr<ShopDictionaryDataSource> Shop;
        std::shared_ptr<PersistentAvatarsRepository> Owned;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<AvatarElementVisualDataConfig> Visuals;
    };

    explicit AvatarsToDisplayRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    const std::vector<AvatarCell>& Avatars() const { return m_avatars; }
    const std::vector<AvatarCell>& Frames() const { return m_frames; }
    /// What the player wears may be offered no more, and then it is in no list.
    AvatarCell CellOfWorn(const Ref<AvatarElement>& element) const;

    /// The server has given it to the player.
    void SetGiveAvatarElementData(const Ref<AvatarElement>& element);

 private:
    void InitializeAvatarsData();
    void FillAvatarElementsToDisplay();
    bool IsOffered(const AvatarElement& element) const;
    AvatarCell GetClientAvatarElement(const Ref<AvatarElement>& element, bool isAvailable,
                                      const Ref<Goods>& good) const;
    Ref<Goods> FindGoodForAvatarElement(const AvatarElement& element) const;
    std::vector<AvatarCell>& CellsOf(AvatarTypeEnum type) {
        return type == AvatarTypeEnum::AVATAR_FRAME ? m_frames : m_avatars;
    }

    const Needs m;
    std::vector<AvatarCell> m_avatars, m_frames;
};

}  // namespace zarn::profile
