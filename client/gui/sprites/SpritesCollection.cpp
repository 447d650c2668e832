#include "client/gui/sprites/SpritesCollection.h"

#include <nlohmann/json.hpp>

#include "client/gui/ParamNames.h"
#include "core/logging/HVLogger.h"

namespace zarn {

void SpritesCollection::DataParts(DataFields& data) {
    m_spriteAtlas.DataParts(data);
    data("Default", m_defaultSpriteName);
}

SpritesCollection::SpritePtr SpritesCollection::GetSprite(std::string_view spriteName,
                                                          const SpriteAtlas& spriteAtlas,
                                                          std::optional<std::string_view> defaultSpriteName,
                                                          bool throwExceptionIfNotFound) const {
    if (SpritePtr sprite = spriteAtlas.Find(spriteName)) return sprite;
    const ParamsPairList parameters{{CEParamNameS::SpriteName, spriteName},
                                    {CEParamNameS::AtlasName, spriteAtlas.Name}};
    if (throwExceptionIfNotFound) throw SpritesCollectionException("SpritesCollectionException", parameters);
    HVLogger::Warning("SpritesCollection.GetSprite::Can not get sprite by name", parameters);
    return m_spriteAtlas.Find(defaultSpriteName.value_or(m_defaultSpriteName));
}

void AvatarsSpritesCollection::DataParts(DataFields& data) {
    // DataParts is not virtual, so the fields of the base are read only through this call.
    SpritesCollection::DataParts(data);
    data("SupportAccountFrame", SupportAccountFrameSprite);
    data("SupportAvatar", SupportAvatarSprite);
}

void AvatarElementVisualDataConfig::AvatarElementVisualData::DataParts(DataFields& data) {
    data("Sprite", Sprite);
    data("AdditionalSprite", AdditionalSprite);
}

void AvatarElementVisualDataConfig::DataParts(DataFields& data) {
    if (const auto* elements = data.Take("Elements"))
        m_described = std::make_shared<const DataFields::Json>(*elements);
}

AvatarElementVisualDataConfig::AvatarElementVisualData AvatarElementVisualDataConfig::Find(
    std::string_view key) const {
    if (const auto made = m_dataDictionary.find(key); made != m_dataDictionary.end()) return made->second;
    const std::string name(key);
    // A miss is not kept, so the same unknown key is logged at each request.
    if (!m_described || !m_described->contains(name)) {
        HVLogger::Error(fmt::format("Avatar element icon with key {} not found", key));
        return {};
    }
    AvatarElementVisualData element;
    DataFields::Within(name, [&] { DataFields::Convert(m_described->at(name), element); });
    return m_dataDictionary[name] = element;
}

void LeagueItem::DataParts(DataFields& data) {
    data("LeagueId", LeagueId);
    data("Background", Background);
    data("HintTextColor", HintTextColor);
}

const LeagueItem& LeaguesSettingsCollection::GetLeagueById(int leagueId) const {
    // Of two leagues with one id the first is given. The reference points into m_leagueItems and
    // lasts until that vector changes.
    const auto found = std::ranges::find(m_leagueItems, leagueId, &LeagueItem::LeagueId);
    if (found == m_leagueItems.end())
        throw InvalidOperationException(fmt::format("No league has the id {}", leagueId));
    return *found;
}

}  // namespace zarn
