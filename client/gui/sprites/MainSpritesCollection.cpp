#include "client/gui/sprites/MainSpritesCollection.h"

#include "client/gui/ParamNames.h"
#include "core/logging/HVLogger.h"

namespace zarn {

using SpritePtr = SpritesCollection::SpritePtr;

namespace {

/// A sheet of parchment with the sign on it.
SpritePtr OnScroll(SpritePtr sign) {
    DrawingLayer sheet, drawn;
    sheet.Shape = drawn.Shape = DrawingShape::Drawing;
    sheet.Inner = Sprite::Named("ScrollSheet");
    sheet.Area = {0.1f, 0.08f, 0.9f, 0.96f};
    drawn.Inner = std::move(sign);
    drawn.Area = {0.27f, 0.3f, 0.73f, 0.76f};
    return std::make_shared<Sprite>(Drawing{sheet, drawn}, drawn.Inner->Name);
}

}  // namespace

void MainSpritesCollection::DataParts(DataFields& data) {
    SpritesCollection::DataParts(data);
    data("Equipment", m_equipment);
    data("FeatureEntities", m_featureEntities);
    data("GeneralQuests", m_generalQuests);
    data("CommonChests", m_commonChests);
    data("Shop", m_shop);
    data("Scrolls", m_scrolls);
}

SpritePtr MainSpritesCollection::GetEquipmentSprite(std::string_view spriteName) const {
    return GetSprite(spriteName, m_equipment, {}, true);
}

SpritePtr MainSpritesCollection::GetFeatureEntitySprite(std::string_view spriteName) const {
    return GetSprite(spriteName, m_featureEntities, {}, true);
}

SpritePtr MainSpritesCollection::GetGeneralQuestSprite(std::string_view spriteName) const {
    return GetSprite(spriteName, m_generalQuests, {}, true);
}

SpritePtr MainSpritesCollection::FindEntityIcon(std::string_view spriteName) const {
    if (SpritePtr sign = m_scrolls ? m_scrolls->Find(spriteName) : nullptr) return OnScroll(std::move(sign));
    return Sprite::Named(fmt::format("model:{}", spriteName));
}

SpritePtr MainSpritesCollection::GetEntityIconSprite(std::string_view spriteName) const {
    if (SpritePtr sprite = FindEntityIcon(spriteName)) return sprite;
    throw SpritesCollectionException("SpritesCollectionException", {{CEParamNameS::SpriteName, spriteName}});
}

SpritePtr MainSpritesCollection::GetScrollSign(std::string_view spriteName) const {
    return GetSprite(spriteName, *m_scrolls, {}, true);
}

SpritePtr MainSpritesCollection::GetCommonChestIcon(std::string_view chestIconName,
                                                    bool throwExceptionIfNotFound) const {
    return GetSprite(chestIconName, m_commonChests, {}, throwExceptionIfNotFound);
}

SpritePtr MainSpritesCollection::GetShopSprite(std::string_view spriteName) const {
    if (SpritePtr sprite = m_shop.Find(spriteName)) return sprite;
    if (SpritePtr sprite = m_commonChests.Find(spriteName)) return sprite;
    if (SpritePtr sprite = FindEntityIcon(spriteName)) return sprite;
    if (SpritePtr sprite = GetSpriteOrNullIfNotFound(spriteName)) return sprite;
    HVLogger::Error("MainSpritesCollection.GetShopSprite::Can not get shop sprite",
                    {{CEParamNameS::SpriteName, spriteName}});
    return GetDefaultSprite();
}

}  // namespace zarn
