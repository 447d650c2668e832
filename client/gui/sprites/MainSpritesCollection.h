#pragma once
#include "client/gui/sprites/SpritesCollection.h"

namespace zarn {

/// The pictures of what a player can have, win and buy, by the names that the rules give.
class MainSpritesCollection : public SpritesCollection {
 public:
    static constexpr const char* NAME = "Settings/MainSpritesCollection";

    // An unknown name throws SpritesCollectionException.

    SpritePtr GetEquipmentSprite(std::string_view spriteName) const;
    SpritePtr GetFeatureEntitySprite(std::string_view spriteName) const;
    SpritePtr GetGeneralQuestSprite(std::string_view spriteName) const;
    /// Of a scroll, or the portrait of a unit or building.
    SpritePtr GetEntityIconSprite(std::string_view spriteName) const;
    /// What is written on a scroll.
    SpritePtr GetScrollSign(std::string_view spriteName) const;

    // An unknown name is logged and gives the default.

    SpritePtr GetCommonChestIcon(std::string_view chestIconName, bool throwExceptionIfNotFound = false) const;
    /// Also finds chests and entities, and what has no atlas of its own.
    SpritePtr GetShopSprite(std::string_view spriteName) const;

    void DataParts(DataFields& data);

 private:
    SpritePtr FindEntityIcon(std::string_view spriteName) const;

    SpriteAtlas m_equipment, m_featureEntities, m_generalQuests, m_commonChests, m_shop;
    std::shared_ptr<SpriteAtlas> m_scrolls;
};

}  // namespace zarn
