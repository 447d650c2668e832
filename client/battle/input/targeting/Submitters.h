#pragma once
#include "client/battle/entities/ClientEntity.h"
#include "client/battle/selection/GroundMarks.h"

namespace zarn::inline battle {
struct AbilityType;
struct ScrollType;
}  // namespace zarn::inline battle

namespace zarn::view {

class AbstractSelector;
class ClientUnit;
struct Reach;
enum class Refusal : int;

/// Turns an aim into an order. Points are those of the screen.
class AbstractSubmitter {
 public:
    virtual ~AbstractSubmitter() = default;

    /// Whether the point is shown as a good one.
    virtual bool Check(Vector2 position) const = 0;
    /// The finger is lifted there. Unless it returns to the layout of the selection, the player aims again.
    virtual void Submit(Vector2 position, const AbstractSelector& selector) = 0;
    /// In every frame.
    virtual void Update() {}
};

/// A scroll is played where the player can see, and where no mana tower of the others wards it off.
class ScrollSubmitter : public AbstractSubmitter {
 public:
    explicit ScrollSubmitter(const ScrollType& scrollType) : m_scrollType(scrollType) {}

    bool Check(Vector2 position) const override { return !RefusalAt(position); }
    void Submit(Vector2 position, const AbstractSelector& selector) override;

 protected:
    void Send(Vector3 point, int objectId) const;
    /// What to tell a player who plays it there all the same.
    std::optional<Refusal> RefusalAt(Vector2 position) const;

    const ScrollType& m_scrollType;
};

/// Only on what the selector takes.
class EntitySubmitter final : public ScrollSubmitter {
 public:
    using ScrollSubmitter::ScrollSubmitter;
    void Submit(Vector2 position, const AbstractSelector& selector) override;
};

/// First the unit, then a place near it for its image.
class MirrorSubmitter final : public ScrollSubmitter {
 public:
    using ScrollSubmitter::ScrollSubmitter;
    void Submit(Vector2 position, const AbstractSelector& selector) override;
    void Update() override;

 private:
    /// Null too once it is dead.
    const ClientUnit* SelectedUnit() const;

    int m_askedStringId = 0;
    std::optional<ClientEntityReference> m_selectedUnit;
    GroundMarkSet m_radiuses;
};

class HeroAbilitySubmitter final : public AbstractSubmitter {
 public:
    HeroAbilitySubmitter(const ClientEntity& hero, const AbilityType& abilityType)
        : m_unit(&hero), m_abilityType(abilityType) {}

    /// Out of range it is still ordered; the hero then walks.
    bool Check(Vector2 position) const override;
    void Submit(Vector2 position, const AbstractSelector& selector) override;

 private:
    bool IsCone() const;

    const Live<const ClientEntity> m_unit;
    const AbilityType& m_abilityType;
};

// In cells. An ability without a weapon has no range.
float RangeOf(const AbilityType& ability);
Reach ReachOf(const AbilityType& ability);
float RadiusOf(const ScrollType& scroll);
Reach ReachOf(const ScrollType& scroll);

}  // namespace zarn::view
