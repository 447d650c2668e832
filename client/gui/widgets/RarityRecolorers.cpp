/*
 * Paints the named parts of item views from a table of colour schemes. SetColor of each recolorer
 * fetches the settings, looks up the scheme for a rarity and hands it to SetColorByScheme, which
 * does the painting; SetGray skips the lookup and passes a grey scheme to the same method. The
 * DataParts methods tie the keys of the settings data to the fields, so a key, its field and the
 * part it colours can have three different names.
 */
#include "client/gui/widgets/RarityRecolorers.h"

#include "client/gui/BindSettings.h"
#include "client/gui/widgets/Switches.h"
#include "platform/render/ParticleSystem.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<UIArmyInventoryItemRecolorer> kInventoryItem;
const TemplateClass<UIArmyListCardItemRecolorer> kListCardItem;
const TemplateClass<UIArmyStatsPanelRecolorer> kStatsPanel;

// The first match wins, so a second scheme with the same rarity is never reached. The result
// points into the vector and holds good only while that vector lives unchanged. `methodName`
// serves only the warning.
template <class Scheme>
const Scheme* FindScheme(const std::vector<Scheme>& schemes, RarityEnum rarity, const char* methodName) {
    const auto found = std::ranges::find(schemes, rarity, &Scheme::Rarity);
    if (found != schemes.end()) return &*found;
    HVLogger::Warning(fmt::format("ColorSchemeCollection.{}::Color Scheme not found by rarity.", methodName));
    return nullptr;
}

// Takes only the two ends of the gradient: one that runs from red through white to blue is drawn
// from red to blue, and the white is lost.
void SetFrameGradient(const Component& view, const Gradient& gradient) {
    for (Graphic* frame : PartsNamed<Graphic>(view, "Frame"))
        frame->Gradient = {gradient.Evaluate(0), gradient.Evaluate(1)};
}

}  // namespace

void ArmyInventoryItemColorScheme::DataParts(DataFields& data) {
    data("Rarity", Rarity);
    data("Frame", CellFrameGradient);
    data("LevelFrame", LevelFrameColor);
    data("LevelBackground", LevelBackgroundColor);
    data("Glow", GlowColor);
    data("CountPanel", CountPanelColor);
}

void ArmyListCardItemColorScheme::DataParts(DataFields& data) {
    data("Rarity", Rarity);
    data("Frame", CardFrameColor);
    data("Background", CardBackgroundColor);
    data("Gradient", CardSolidGradientColor);
}

// The key "RarityText" feeds the part that SetColorByScheme finds as "Rarity", because the key
// "Rarity" here already holds the value that the lookup compares.
void ArmyStatsFieldsColorScheme::DataParts(DataFields& data) {
    data("Rarity", Rarity);
    data("Frame", ItemFrameGradient);
    data("NameBackground", ItemNameBackgroundColor);
    data("NameFrame", ItemNameBackgroundFrameColor);
    data("RarityText", ItemRarityTextColor);
    data("SetBackground", ItemSetBackgroundColor);
    data("SetFrame", ItemSetBackgroundFrameColor);
    data("LevelFrame", LevelFrameColor);
    data("LevelBackground", LevelBackgroundColor);
}

// The grey schemes stand outside the lists, so a lookup by rarity cannot return them, and their
// own Rarity is not consulted.
void ColorSchemeCollection::DataParts(DataFields& data) {
    data("InventoryItems", ArmyInventoryItemColorSchemes);
    data("InventoryItemGray", ArmyInventoryItemColorSchemeGray);
    data("ListCards", ArmyListCardItemColorSchemes);
    data("ListCardGray", ArmyListCardItemColorSchemeGray);
    data("StatsFields", ArmyStatsFieldsColorSchemes);
    data("StatsFieldsGray", ArmyStatsFieldsColorSchemeGray);
}

const ArmyInventoryItemColorScheme* ColorSchemeCollection::FindInventoryItemSchemeByRarity(
    RarityEnum rarity) const {
    return FindScheme(ArmyInventoryItemColorSchemes, rarity, "FindInventoryItemSchemeByRarity");
}

const ArmyListCardItemColorScheme* ColorSchemeCollection::FindListCardItemSchemeByRarity(
    RarityEnum rarity) const {
    return FindScheme(ArmyListCardItemColorSchemes, rarity, "FindListCardItemSchemeByRarity");
}

const ArmyStatsFieldsColorScheme* ColorSchemeCollection::FindStatsFieldsColorSchemeByRarity(
    RarityEnum rarity) const {
    return FindScheme(ArmyStatsFieldsColorSchemes, rarity, "FindStatsFieldsColorSchemeByRarity");
}

std::shared_ptr<const ColorSchemeCollection> UIAbstractRarityRecolorer::Schemes() {
    return LoadSettings<ColorSchemeCollection>();
}

void UIArmyInventoryItemRecolorer::SetColor(RarityEnum rarity) {
    if (const auto* scheme = Schemes()->FindInventoryItemSchemeByRarity(rarity)) SetColorByScheme(*scheme);
}

void UIArmyInventoryItemRecolorer::SetColorByScheme(const ArmyInventoryItemColorScheme& scheme) const {
    SetFrameGradient(*this, scheme.CellFrameGradient);
    SetColorOfParts(*this, "LevelFrame", scheme.LevelFrameColor);
    SetColorOfParts(*this, "LevelBackground", scheme.LevelBackgroundColor);
    SetColorOfParts(*this, "CountPanel", scheme.CountPanelColor);
    // A glow can be an image or a particle system. SetColorOfParts reaches only Graphic parts, so
    // the particles need a loop of their own.
    for (Image* glow : PartsNamed<Image>(*this, "Glow")) glow->Color = scheme.GlowColor;
    for (ParticleSystem* glow : PartsNamed<ParticleSystem>(*this, "Glow"))
        glow->StartColor = scheme.GlowColor;
}

void UIArmyListCardItemRecolorer::SetColor(RarityEnum rarity) {
    if (const auto* scheme = Schemes()->FindListCardItemSchemeByRarity(rarity)) SetColorByScheme(*scheme);
}

void UIArmyListCardItemRecolorer::SetColorByScheme(const ArmyListCardItemColorScheme& scheme) const {
    // The frame takes one plain colour here, not a gradient as in the other two recolorers.
    // "Gradient" is the name of a part, which also gets a single colour.
    SetColorOfParts(*this, "Frame", scheme.CardFrameColor);
    SetColorOfParts(*this, "Background", scheme.CardBackgroundColor);
    SetColorOfParts(*this, "Gradient", scheme.CardSolidGradientColor);
}

void UIArmyStatsPanelRecolorer::SetColor(RarityEnum rarity) {
    if (const auto* scheme = Schemes()->FindStatsFieldsColorSchemeByRarity(rarity)) SetColorByScheme(*scheme);
}

// Parts are found by the text of their names, so a part renamed in the template keeps the colour
// it has there until the name here is changed too.
void UIArmyStatsPanelRecolorer::SetColorByScheme(const ArmyStatsFieldsColorScheme& scheme) const {
    SetFrameGradient(*this, scheme.ItemFrameGradient);
    SetColorOfParts(*this, "LevelFrame", scheme.LevelFrameColor);
    SetColorOfParts(*this, "LevelBackground", scheme.LevelBackgroundColor);
    SetColorOfParts(*this, "Rarity", scheme.ItemRarityTextColor);
    SetColorOfParts(*this, "NameBackground", scheme.ItemNameBackgroundColor);
    SetColorOfParts(*this, "NameFrame", scheme.ItemNameBackgroundFrameColor);
    SetColorOfParts(*this, "SetBackground", scheme.ItemSetBackgroundColor);
    SetColorOfParts(*this, "SetFrame", scheme.ItemSetBackgroundFrameColor);
}

}  // namespace zarn
