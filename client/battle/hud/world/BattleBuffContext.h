#pragma once

#include "platform/ui/View.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::inline battle {
struct BuffType;
}

namespace zarn::view {

class ClientEntity;

/// The icon of a buff. Template "Hud/World/Buff".
class UIBattleUnitBuff final : public View {
 public:
    void SetIcon(const BuffType& buff);
    /// How many it stands for; one goes without saying.
    void SetMultiplierValue(int value);

 private:
    Part<Image> m_icon{this, "Glyph"};
    Part<TextLabel> m_multiplier{this, "Multiplier"};
};

/// The icons of the buffs on a unit or a building, in a row. Template "Hud/World/Buffs".
class BattleBuffContext final : public View {
 public:
    static constexpr std::size_t kMostIcons = 6;

    /// Null empties the row.
    void UpdateBuffPriorities(const ClientEntity* entity);

    /// One for each icon: the good ones by rising priority, then the others by falling.
    static std::vector<const BuffType*> Choose(std::span<const BuffType* const> buffs);

    void DataParts(DataFields& data);

 private:
    /// By the number of icons. They close up and overlap, so that a long row covers no neighbours.
    std::vector<int> m_buffSpacing;
    std::vector<const BuffType*> m_buffTypes;  // all that the entity has
    std::vector<Live<UIBattleUnitBuff>> m_polledBuffs;
};

}  // namespace zarn::view
