#pragma once

#include "platform/ui/Image.h"
#include "platform/ui/View.h"

namespace zarn::inline battle {
struct BuffType;
}

namespace zarn::view {

class ClientEntity;

/// The icons of the buffs on a unit or a building, in a row. Template "Hud/World/Buffs".
class BattleBuffContext final : public View {
 public:
    TYPE_NAME("BattleBuffContext")
    static constexpr std::size_t kMostIcons = 6;

    /// Null empties the row.
    void UpdateBuffPriorities(const ClientEntity* entity);

    /// One for each icon: the good ones by rising priority, then the others by falling.
    static std::vector<const BuffType*> Choose(std::span<const BuffType* const> buffs);

    void DataParts(DataFields& data);

 private:
    /// By the number of icons. They close up and overlap, so that a long row covers no neighbours.
    std::vector<int> m_buffSpacing;
    std::vector<const BuffType*> m_buffTypes;
    std::vector<Live<Image>> m_polledBuffs;
};

}  // namespace zarn::view
