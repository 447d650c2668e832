#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/draw/Picture.h"

namespace zarn {

/// Widths along the sides of a rectangle.
struct Margins {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool IsNone() const { return Left == 0 && Bottom == 0 && Right == 0 && Top == 0; }
};

/// A picture, or a part of one, that elements show.
class Sprite {
 public:
    explicit Sprite(std::shared_ptr<const Picture> picture, std::string name = "");
    Sprite(std::shared_ptr<const Picture> picture, const Rect& part, std::string name = "")
        : Name(std::move(name)), Source(std::move(picture)), Part(part) {}
    /// From the bytes of an image file; null when they are none.
    static std::shared_ptr<Sprite> FromImage(std::string_view bytes, std::string name = "");

    Vector2 Size() const { return {Part.Width, Part.Height}; }

    std::string Name;
    std::shared_ptr<const Picture> Source;
    Rect Part;  // in pixels, from the lower left corner
    /// The sides that keep their width when a sliced image grows.
    Margins Border;
};

/// Sprites by their names.
class SpriteAtlas {
 public:
    std::string Name;

    void Add(std::shared_ptr<const Sprite> sprite);
    /// Null when there is none of that name.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    int Count() const { return static_cast<int>(m_sprites.size()); }

    /// The sprites that stand inside texts.
    static SpriteAtlas& OfTexts();

 private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::shared_ptr<const Sprite>, Hash, std::equal_to<>> m_sprites;
};

}  // namespace zarn
