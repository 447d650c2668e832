#pragma once
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/draw/Picture.h"
#include "platform/ui/graphics/Drawing.h"

namespace zarn {

/// Widths along the sides of a rectangle.
struct Margins {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool IsNone() const { return Left == 0 && Bottom == 0 && Right == 0 && Top == 0; }
};

/// What elements show: a picture, a part of one, or a drawing.
class Sprite {
 public:
    /// Makes the pictures of the sprites whose names begin with the prefix, from the rest of the name; null
    /// for none. It is a constant of the program, and each picture is made once.
    struct Source {
        using Maker = std::shared_ptr<const Picture> (*)(std::string_view name);
        Source(std::string_view prefix, Maker make);
    };

    explicit Sprite(std::shared_ptr<const Picture> picture, std::string name = "");
    Sprite(std::shared_ptr<const Picture> picture, const Rect& part, std::string name = "")
        : Name(std::move(name)), Part(part), m_picture(std::move(picture)) {}
    explicit Sprite(Drawing drawing, std::string name = "");

    /// The picture file or the theme's drawing of that name, or the white icon "icon:castle"; null for none.
    static std::shared_ptr<const Sprite> Named(std::string_view name);
    /// Data files give a name, or the drawing itself.
    static std::shared_ptr<const Sprite> FromData(const nlohmann::ordered_json& data);
    /// From the bytes of an image file; null when they are none.
    static std::shared_ptr<Sprite> FromImage(std::string_view bytes, std::string name = "");

    Vector2 Size() const { return {Part.Width, Part.Height}; }
    bool IsDrawing() const { return !m_drawing.empty(); }
    /// Fills the rectangle.
    void Draw(Painter& painter, const Rect& rect, const Color& tint = {}) const;
    /// The picture that `Part` lies in. A drawing makes it when it is first asked.
    const Picture& Pixels() const;

    std::string Name;
    Rect Part;  // in pixels, from the lower left corner
    /// The sides that keep their width when a sliced image grows.
    Margins Border;

 private:
    mutable std::shared_ptr<const Picture> m_picture;
    Drawing m_drawing;
};

/// Sprites by their names.
class SpriteAtlas {
 public:
    std::string Name;

    void Add(std::shared_ptr<const Sprite> sprite);
    /// Null when there is none of that name.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    int Count() const { return static_cast<int>(m_sprites.size()); }
    std::vector<std::shared_ptr<const Sprite>> All() const;
    /// {"Name": "Leagues", "Sprites": {"bronze": ...}}
    void DataParts(DataFields& data);

    /// The sprites that stand inside texts, beside those that have a name of their own.
    static SpriteAtlas& OfTexts();

 private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::shared_ptr<const Sprite>, Hash, std::equal_to<>> m_sprites;
};

}  // namespace zarn
