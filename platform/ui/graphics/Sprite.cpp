/*
 * Finds sprites by name, makes them from data or image bytes, and draws them. A name is looked for
 * among the sprites made before, then the picture files, then the registered sources, and last the
 * theme's drawings and the icons. What the last two steps make is kept in a shared atlas under its
 * name, so later calls get the same sprite.
 */
#include "platform/ui/graphics/Sprite.h"

#include <nlohmann/json.hpp>

#include "platform/scene/DataFields.h"

namespace zarn {
namespace {

constexpr int kDrawingSize = 128;
constexpr std::string_view kIconPrefix = "icon:";

Drawing ReadDrawing(const DataFields::Json& data) {
    using Json = DataFields::Json;
    Drawing drawing;
    // A single layer may stand without a list around it, and a bare name is short for a layer that
    // shows that sprite.
    for (const Json& layer : data.is_array() ? data : Json::array({data})) {
        DataFields::Convert(layer.is_string() ? Json{{"Drawing", layer}} : layer, drawing.emplace_back());
    }
    return drawing;
}

/// The sprites that were made when they were asked for by name.
const BuiltInResources::Registration kDrawings =
    BuiltInResources::Asset("Drawings", [] { return std::make_shared<SpriteAtlas>(); });

// The list lives inside the function so that it exists as soon as the first Source registers, even
// when that constant is set up before those of this file.
std::vector<std::pair<std::string_view, Sprite::Source::Maker>>& Sources() {
    static std::vector<std::pair<std::string_view, Sprite::Source::Maker>> sources;
    return sources;
}

std::shared_ptr<const Picture> PictureFromSource(std::string_view name) {
    for (const auto& [prefix, make] : Sources()) {
        // The first prefix that fits decides, even if its maker returns null.
        if (name.starts_with(prefix)) return make(name.substr(prefix.size()));
    }
    return nullptr;
}

Drawing DrawingNamed(std::string_view name) {
    Drawing drawing;
    // The theme comes first, so it can replace an icon by an entry with the same full name. An
    // empty drawing means that there is none.
    if (const auto* data = BuiltInResources::Current().Theme().Sprite(name)) {
        DataFields::Within(name, [&] { drawing = ReadDrawing(*data); });
    } else if (name.starts_with(kIconPrefix)) {
        drawing.emplace_back().SetIcon(name.substr(kIconPrefix.size()));
    }
    return drawing;
}

}  // namespace

// The picture must not be null, as its size is read here. It is copied rather than moved because
// the same argument list still reads it.
Sprite::Sprite(std::shared_ptr<const Picture> picture, std::string name)
    : Sprite(picture, {0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())},
             std::move(name)) {}

Sprite::Source::Source(std::string_view prefix, Maker make) { Sources().emplace_back(prefix, make); }

Sprite::Sprite(Drawing drawing, std::string name)
    : Name(std::move(name)), Part{0, 0, kDrawingSize, kDrawingSize}, m_drawing(std::move(drawing)) {}

std::shared_ptr<const Sprite> Sprite::Named(std::string_view name) {
    BuiltInResources& resources = BuiltInResources::Current();
    const auto drawings = resources.Load<SpriteAtlas>("Drawings");
    if (auto known = drawings->Find(name)) return known;
    if (auto picture = resources.Load<Sprite>(name)) return picture;
    if (auto made = PictureFromSource(name)) {
        drawings->Add(std::make_shared<Sprite>(std::move(made), std::string(name)));
    } else if (Drawing drawing = DrawingNamed(name); !drawing.empty()) {
        drawings->Add(std::make_shared<Sprite>(std::move(drawing), std::string(name)));
    }
    // Null if nothing was made. Such a miss is not remembered, so the next call searches again.
    return drawings->Find(name);
}

std::shared_ptr<const Sprite> Sprite::FromData(const DataFields::Json& data) {
    // A drawing written out in the data has no name and is not kept in the atlas: each call makes
    // a new sprite.
    return data.is_string() ? Named(data.get<std::string>()) : std::make_shared<Sprite>(ReadDrawing(data));
}

void Sprite::Draw(Painter& painter, const Rect& rect, const Color& tint) const {
    if (!IsDrawing()) return painter.DrawPart(Pixels(), Part, rect, tint);
    for (const DrawingLayer& layer : m_drawing) layer.Draw(painter, rect, tint);
}

const Picture& Sprite::Pixels() const {
    // A drawing is painted once, at 128 by 128, which is also its Part, so code that cuts pictures
    // can treat it like one. Draw does not use this copy for drawings and stays sharp.
    if (!m_picture) {
        const auto picture = std::make_shared<Picture>(kDrawingSize, kDrawingSize);
        m_picture = picture;
        Painter painter(*picture);
        if (IsDrawing()) Draw(painter, Part);
    }
    return *m_picture;
}

std::shared_ptr<Sprite> Sprite::FromImage(std::string_view bytes, std::string name) {
    std::shared_ptr<Picture> picture = Picture::Decode(bytes);
    return picture ? std::make_shared<Sprite>(std::move(picture), std::move(name)) : nullptr;
}

void SpriteAtlas::Add(std::shared_ptr<const Sprite> sprite) {
    std::string name = sprite->Name;
    // A sprite already there under this name is replaced.
    m_sprites[std::move(name)] = std::move(sprite);
}

std::shared_ptr<const Sprite> SpriteAtlas::Find(std::string_view name) const {
    const auto found = m_sprites.find(name);
    return found == m_sprites.end() ? nullptr : found->second;
}

std::vector<std::shared_ptr<const Sprite>> SpriteAtlas::All() const {
    std::vector<std::shared_ptr<const Sprite>> sprites;
    for (const auto& [name, sprite] : m_sprites) sprites.push_back(sprite);
    // The map has no order of its own; sorting gives the same list each time.
    std::ranges::sort(sprites, {}, &Sprite::Name);
    return sprites;
}

void SpriteAtlas::DataParts(DataFields& data) {
    data("Name", Name);
    Map<std::string, std::shared_ptr<const Sprite>> sprites;
    data("Sprites", sprites);
    for (const auto& [name, sprite] : sprites) {
        // Copied because the sprite may be shared with others who know it by another name. Here
        // the key of the entry becomes its name.
        const auto renamed = std::make_shared<Sprite>(*sprite);
        renamed->Name = name;
        Add(renamed);
    }
}

SpriteAtlas& SpriteAtlas::OfTexts() {
    static SpriteAtlas atlas;
    return atlas;
}

}  // namespace zarn
