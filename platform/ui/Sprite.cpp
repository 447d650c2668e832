#include "platform/ui/Sprite.h"

namespace zarn {

Sprite::Sprite(std::shared_ptr<const Picture> picture, std::string name)
    : Name(std::move(name)),
      Source(std::move(picture)),
      Part{0, 0, static_cast<float>(Source->Width()), static_cast<float>(Source->Height())} {}

std::shared_ptr<Sprite> Sprite::FromImage(std::string_view bytes, std::string name) {
    std::shared_ptr<Picture> picture = Picture::Decode(bytes);
    return picture ? std::make_shared<Sprite>(std::move(picture), std::move(name)) : nullptr;
}

void SpriteAtlas::Add(std::shared_ptr<const Sprite> sprite) {
    std::string name = sprite->Name;
    m_sprites[std::move(name)] = std::move(sprite);
}

std::shared_ptr<const Sprite> SpriteAtlas::Find(std::string_view name) const {
    const auto found = m_sprites.find(name);
    return found == m_sprites.end() ? nullptr : found->second;
}

SpriteAtlas& SpriteAtlas::OfTexts() {
    static SpriteAtlas atlas;
    return atlas;
}

}  // namespace zarn
