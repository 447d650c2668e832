#pragma once
#include <memory>
#include <vector>

#include "platform/math/Curve.h"
#include "platform/scene/Component.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class DataFields;

struct ArmyInventoryItemColorScheme {
    RarityEnum Rarity{};
    Gradient CellFrameGradient;
    Color LevelFrameColor, LevelBackgroundColor, GlowColor, CountPanelColor;

    void DataParts(DataFields& data);
};

struct ArmyListCardItemColorScheme {
    RarityEnum Rarity{};
    Color CardFrameColor, CardBackgroundColor, CardSolidGradientColor;

    void DataParts(DataFields& data);
};

struct ArmyStatsFieldsColorScheme {
    RarityEnum Rarity{};
    Gradient ItemFrameGradient;
    Color ItemNameBackgroundColor, ItemNameBackgroundFrameColor, ItemRarityTextColor;
    Color ItemSetBackgroundColor, ItemSetBackgroundFrameColor, LevelFrameColor, LevelBackgroundColor;

    void DataParts(DataFields& data);
};

/// The colours of items by their rarity, and the grey ones of what the player cannot use.
struct ColorSchemeCollection {
    static constexpr const char* NAME = "Settings/ColorSchemeCollection";

    std::vector<ArmyInventoryItemColorScheme> ArmyInventoryItemColorSchemes;
    std::vector<ArmyListCardItemColorScheme> ArmyListCardItemColorSchemes;
    std::vector<ArmyStatsFieldsColorScheme> ArmyStatsFieldsColorSchemes;
    ArmyInventoryItemColorScheme ArmyInventoryItemColorSchemeGray;
    ArmyListCardItemColorScheme ArmyListCardItemColorSchemeGray;
    ArmyStatsFieldsColorScheme ArmyStatsFieldsColorSchemeGray;

    // Null, and a warning in the log, where there is none.
    const ArmyInventoryItemColorScheme* FindInventoryItemSchemeByRarity(RarityEnum rarity) const;
    const ArmyListCardItemColorScheme* FindListCardItemSchemeByRarity(RarityEnum rarity) const;
    const ArmyStatsFieldsColorScheme* FindStatsFieldsColorSchemeByRarity(RarityEnum rarity) const;

    void DataParts(DataFields& data);
};

/// Colours the parts of a view that have certain names; a view has those that it needs.
class UIAbstractRarityRecolorer : public Component {
 public:
    /// A rarity without a scheme changes nothing.
    virtual void SetColor(RarityEnum rarity) = 0;
    virtual void SetGray() = 0;

 protected:
    static std::shared_ptr<const ColorSchemeCollection> Schemes();
};

/// "Frame", "LevelFrame", "LevelBackground", "CountPanel" and "Glow". Template "Widgets/ItemCell".
class UIArmyInventoryItemRecolorer final : public UIAbstractRarityRecolorer {
 public:
    void SetColor(RarityEnum rarity) override;
    void SetGray() override { SetColorByScheme(Schemes()->ArmyInventoryItemColorSchemeGray); }
    void SetColorByScheme(const ArmyInventoryItemColorScheme& scheme) const;
};

/// "Frame", "Background" and "Gradient". Template "Widgets/ItemCard".
class UIArmyListCardItemRecolorer final : public UIAbstractRarityRecolorer {
 public:
    void SetColor(RarityEnum rarity) override;
    void SetGray() override { SetColorByScheme(Schemes()->ArmyListCardItemColorSchemeGray); }
    void SetColorByScheme(const ArmyListCardItemColorScheme& scheme) const;
};

/// "Frame", "LevelFrame", "LevelBackground", "Rarity", "NameBackground", "NameFrame", "SetBackground" and
/// "SetFrame".
class UIArmyStatsPanelRecolorer final : public UIAbstractRarityRecolorer {
 public:
    void SetColor(RarityEnum rarity) override;
    void SetGray() override { SetColorByScheme(Schemes()->ArmyStatsFieldsColorSchemeGray); }
    void SetColorByScheme(const ArmyStatsFieldsColorScheme& scheme) const;
};

}  // namespace zarn
