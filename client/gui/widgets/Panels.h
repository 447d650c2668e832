/*
 * Declares views whose appearance is chosen by a value: an index, a faction, a kind of goal or a
 * kind of star. The image with a list of looks is the common base, held by the others as their
 * part "Icon" and told which look to take. Colours and lists are filled from template data before
 * the update methods draw on them. The header works without an icon and colours its parts by name.
 */
#pragma once
#include <vector>

#include "client/gui/elements/UIElement.h"
#include "client/gui/widgets/Switches.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

// Declared with its underlying type, so it can be stored by value here without its enumerators;
// code that names them needs the full definition.
enum class GoalTypeEnum : int;

/// Gives the image on its object one of a list of looks.
class SwitchableImage final : public UIElement {
 public:
    struct Data {
        // Qualified, because the member has the same name as its type and would hide it within the
        // struct.
        std::shared_ptr<const zarn::Sprite> Sprite;
        std::optional<zarn::Color> Color;
        std::optional<Vector2> Size;

        void DataParts(DataFields& data);
    };

    // Their order matters, as other views address them by fixed places.
    std::vector<Data> Datas;

    int Index() const { return m_index; }
    /// One beyond the list means its nearest end.
    void UpdateIndex(int value);
    void DataParts(DataFields& data);

 private:
    int m_index = 0;
};

/// Template "Widgets/FactionPanel".
class FactionPanelView final : public View {
 public:
    FactionEnum Faction() const { return m_factionEnum; }
    void UpdateFactionEnum(FactionEnum value);
    void DataParts(DataFields& data);

 private:
    struct Data {
        Color BackgroundColor;
        // A place in the looks of the part "Icon"; one beyond them is clamped there.
        int ImageIndex = 0;

        void DataParts(DataFields& data);
    };

    Part<SwitchableImage> m_switchableImage{this, "Icon"};
    // Only a starting value: no colours or icon are applied for it until UpdateFactionEnum is
    // called.
    FactionEnum m_factionEnum = FactionEnum::LIGHT;
    Map<FactionEnum, Data> m_datas;
};

/// One goal of a mission. Template "Widgets/Goal".
class GoalView final : public View {
 public:
    GoalTypeEnum Type() const { return m_type; }
    void UpdateType(GoalTypeEnum value);
    const std::string& Text() const { return m_textView->GetText(); }
    void UpdateText(std::string_view value) const;
    void DataParts(DataFields& data);

 private:
    Part<SwitchableImage> m_image{this, "Icon"};
    Part<TextLabel> m_textView{this, "Text"};
    // Zero until the first UpdateType, whether or not that is one of the kinds it accepts.
    GoalTypeEnum m_type{};
    Map<GoalTypeEnum, Color> m_colors;
};

/// Template "Widgets/Header".
class HeaderView : public UIElement {
 public:
    struct Colors {
        Color Background, Separator;
        void DataParts(DataFields& data);
    };

    std::vector<Image*> BackgroundImages() const { return PartsNamed<Image>(*this, "Background"); }
    std::vector<Image*> SeparatorImages() const { return PartsNamed<Image>(*this, "Separator"); }
    TextLabel& TextView() const { return *m_textView; }

    void SetColors(const Colors& colors) const;
    void SetBackgroundColor(const Color& value) const { SetColorOfParts(*this, "Background", value); }
    void SetSeparatorColor(const Color& value) const { SetColorOfParts(*this, "Separator", value); }
    void SetText(std::string_view value) const;

 private:
    Part<TextLabel> m_textView{this, "Text"};
};

ENUM(StarType, Gold, Gray)

/// Template "Widgets/Star".
class StarView : public UIElement {
 public:
    // Returns the view itself, so that calls can be chained. A type other than the two throws.
    StarView& SetType(StarType value);
    /// There are sounds for the first three.
    static void PlayGoldStarAppearSound(int starIndex);

 private:
    Part<SwitchableImage> m_image{this, "Icon"};
};

}  // namespace zarn
