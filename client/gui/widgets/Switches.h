#pragma once
#include "platform/scene/DataFields.h"
#include "platform/ui/View.h"
#include "platform/ui/graphics/Image.h"
#include "shared/wire/types/CommonEnums.h"

// Parts of a view that have one of several looks, and tables of looks. The view hands its template on to
// them:
//
//     UIFactionSpecificColor m_banner{this, "Banner"};
//     void DataParts(DataFields& data) { data("Banner", m_banner); }
//
//     "Banner": {"Light": "$LightFaction", "Dark": "$DarkFaction"}
namespace zarn {

using ColorByFaction = Map<FactionEnum, Color>;
using ColorByRarity = Map<RarityEnum, Color>;
using SpriteByFaction = Map<FactionEnum, std::shared_ptr<const Sprite>>;
using SpriteByRarity = Map<RarityEnum, std::shared_ptr<const Sprite>>;

template <class T>
struct LightOrDark {
    T Light, Dark;

    /// Throws ArgumentOutOfRangeException for any other faction.
    const T& Of(FactionEnum faction) const {
        if (faction != FactionEnum::LIGHT && faction != FactionEnum::DARK)
            throw ArgumentOutOfRangeException("factionEnum");
        return faction == FactionEnum::LIGHT ? Light : Dark;
    }
    void DataParts(DataFields& data) {
        data("Light", Light);
        data("Dark", Dark);
    }
};

class UIFactionSpecificColor : public Part<Graphic>, public LightOrDark<Color> {
 public:
    using Part::Part;
    void SetColorByFaction(FactionEnum faction) const { (**this).Color = Of(faction); }
    void SetTintByFaction(FactionEnum faction) const { SetColorByFaction(faction); }
};

using UIFactionSpecificGraphicTint = UIFactionSpecificColor;

class UIFactionSpecificImage : public Part<Image>, public LightOrDark<std::shared_ptr<const Sprite>> {
 public:
    using Part::Part;
    void SetSpriteByFaction(FactionEnum faction) const { (**this).Sprite = Of(faction); }
};

class ImageColorByBool : public Part<Image> {
 public:
    using Part::Part;

    Color TrueColor, FalseColor;

    void SetColor(bool value) const { (**this).Color = value ? TrueColor : FalseColor; }
    void DataParts(DataFields& data) {
        data("True", TrueColor);
        data("False", FalseColor);
    }
};

/// Colours the view's parts that have the name, or the name and a number.
inline void SetColorOfParts(const Component& view, std::string_view name, const Color& color) {
    for (Graphic* graphic : PartsNamed<Graphic>(view, name)) graphic->Color = color;
}

/// Colours the images on and below its object alike.
class UIImageGroup final : public Component {
 public:
    std::vector<Image*> Images() const { return Object().GetComponentsInChildren<Image>(Inactive::Include); }
    void SetColor(const Color& color) const {
        for (Image* image : Images()) image->Color = color;
    }
};

}  // namespace zarn
