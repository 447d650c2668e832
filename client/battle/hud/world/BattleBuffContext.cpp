#include "client/battle/hud/world/BattleBuffContext.h"

#include "client/battle/entities/Neighbours.h"
#include "client/battle/hud/settings/UIBattleCoreSettingsSettingsModel.h"
#include "client/battle/hud/widgets/FillRow.h"
#include "client/gui/layout/LayoutGroups.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/AuraType.h"

namespace zarn::view {
namespace {

const TemplateClass<BattleBuffContext> kBuffContext;

bool IsPositive(const BuffType& buff) { return buff.Positive > 0; }

/// The atlas has white glyphs; one that it lacks gets an arrow.
void ShowIcon(const BuffType* buff, Image& icon) {
    const auto atlas = BuiltInResources::Current().Load<SpriteAtlas>("Hud/World/BuffIcons");
    icon.Color = ThemeValue<Color>(IsPositive(*buff) ? "Green" : "Red");
    Image& glyph = *PartsNamed<Image>(icon, "Glyph").at(0);
    glyph.Sprite = atlas->Find(buff->Icon.Str());
    if (!glyph.Sprite) glyph.Sprite = atlas->Find(IsPositive(*buff) ? "Blessing" : "Curse");
}

}  // namespace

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
    std::vector<const BuffType*> chosen;
    if (entity && UIBattleCoreSettingsSettingsModel::IsOn(PrefKeysB::ShowEffectsIcons))
        chosen = Choose(Buffs().GetBuffs(*entity));
    if (chosen == m_buffTypes) return;
    m_buffTypes = std::move(chosen);
    FillRow("Hud/World/Buff", m_buffTypes, m_polledBuffs, GetTransform(), &ShowIcon);
    auto& row = *Object().GetComponent<ManualHorizontalLayoutGroup>();
    row.Spacing = m_buffSpacing.at(m_buffTypes.size());
    row.Recalculate();
}

void BattleBuffContext::DataParts(DataFields& data) { data("BuffSpacing", m_buffSpacing); }

}  // namespace zarn::view
