#include "client/battle/hud/world/BattleBuffContext.h"

#include "client/battle/entities/BattleSettings.h"
#include "client/battle/entities/Neighbours.h"
#include "client/gui/lists/FillRow.h"
#include "client/layout/LayoutGroups.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/AuraType.h"

namespace zarn::view {
namespace {

const TemplateClass<BattleBuffContext> kBuffContext;
const TemplateClass<UIBattleUnitBuff> kUnitBuff;

bool IsPositive(const BuffType& buff) { return buff.Positive > 0; }

}  // namespace

// The atlas has white glyphs; one that it lacks gets an arrow.
void UIBattleUnitBuff::SetIcon(const BuffType& buff) {
    const auto atlas = BuiltInResources::Current().Load<SpriteAtlas>("Hud/World/BuffIcons");
    Object().GetComponent<Image>()->Color = ThemeValue<Color>(IsPositive(buff) ? "Green" : "Red");
    m_icon->Sprite = atlas->Find(buff.Icon.Str());
    if (!m_icon->Sprite) m_icon->Sprite = atlas->Find(IsPositive(buff) ? "Blessing" : "Curse");
}

void UIBattleUnitBuff::SetMultiplierValue(int value) {
    m_multiplier->Object().SetActive(value > 1);
    m_multiplier->SetText(std::to_string(value));
}

std::vector<const BuffType*> BattleBuffContext::Choose(std::span<const BuffType* const> buffs) {
    std::vector<const BuffType*> chosen;
    for (const BuffType* buff : buffs) {
        if (!buff->Icon.IsEmpty() && std::ranges::count(chosen, buff->Icon, &BuffType::Icon) == 0)
            chosen.push_back(buff);
    }
    std::ranges::stable_sort(chosen, {}, [](const BuffType* buff) {
        return IsPositive(*buff) ? std::pair(0, +buff->Priority) : std::pair(1, -buff->Priority);
    });
    chosen.resize(std::min(chosen.size(), kMostIcons));
    return chosen;
}

void BattleBuffContext::UpdateBuffPriorities(const ClientEntity* entity) {
    std::vector<const BuffType*> buffs;
    if (entity && BattleSettings::IsOn(PrefKeysB::ShowEffectsIcons)) buffs = Buffs().GetBuffs(*entity);
    if (buffs == m_buffTypes) return;

    m_buffTypes = buffs;
    const std::vector<const BuffType*> chosen = Choose(buffs);
    FillRow(
        "Hud/World/Buff", chosen, m_polledBuffs, GetTransform(),
        [&buffs](const BuffType* buff, UIBattleUnitBuff& item) {
            item.SetIcon(*buff);
            item.SetMultiplierValue(static_cast<int>(std::ranges::count(buffs, buff->Icon, &BuffType::Icon)));
        });
    auto& row = *Object().GetComponent<ManualHorizontalLayoutGroup>();
    row.Spacing = m_buffSpacing.at(chosen.size());
    row.Recalculate();
}

void BattleBuffContext::DataParts(DataFields& data) { data("BuffSpacing", m_buffSpacing); }

}  // namespace zarn::view
