#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/army/ArmyFacts.h"
#include "core/tasks/Disposable.h"
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
class ClientUpgradesUtils;
class PersistentFeatureToggleRepository;
class PersistentUpgradesRepository;
class UpgradesDataSource;
}  // namespace zarn

namespace zarn::army {

inline constexpr ArmyItemType kArmyGroups[] = {ArmyItemType::Hero, ArmyItemType::Unit, ArmyItemType::Building,
                                               ArmyItemType::Scroll};

ENUM(ArmyListCardsAnimationType, MoveAnimationWithDelay, MoveAnimation, FadeAnimation)

/// How the cards make their next entrance.
struct ArmyListAnimationModel {
    army::ArmyListCardsAnimationType ArmyListCardsAnimationType{};
};

/// What both armies consist of, in the order in which players see it: what they have comes first. It is not
/// asked whether they have it, only whether the game has it.
class ArmyListRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    using Prototypes = List<Ref<Prototype>>;

    struct Needs {
        std::shared_ptr<UpgradesDataSource> Upgrades;
        std::shared_ptr<PersistentUpgradesRepository> Improvable;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<ClientUpgradesUtils> Utils;
    };

    explicit ArmyListRepository(Needs needs) : m(std::move(needs)) {}

    void Initialize() override;

    /// Throws KeyNotFoundException for FactionEnum::NONE, and before the logon.
    const Prototypes& Of(FactionEnum faction, ArmyItemType group) const { return m_lists[faction][group]; }
    /// What is open to the player may have changed since.
    void SortItems(FactionEnum faction, ArmyItemType group);

    /// The next one in its group that is not blocked, or the one before it; past the end it begins anew.
    /// Without another one it stays with the same.
    Ref<Prototype> GetNextScrolledPrototype(FactionEnum faction, const Ref<Prototype>& prototype,
                                            int direction) const;

    /// Scrolls may serve no faction in particular. Throws ArgumentOutOfRangeException for what is no part of
    /// an army.
    static std::pair<FactionEnum, ArmyItemType> GetArmyItemType(const Entity& prototype);

 private:
    using Army = Map<ArmyItemType, Prototypes>;

    void OnDataReady();
    void AddAll(Map<FactionEnum, Army>& lists, const auto& upgrades) const;

    const Needs m;
    Map<FactionEnum, Army> m_lists;
};

}  // namespace zarn::army
