#pragma once
#include <map>
#include <optional>

#include "core/logging/HVException.h"
#include "platform/scene/DataFields.h"
#include "platform/ui/graphics/Sprite.h"

namespace zarn {

HV_EXCEPTION(SpritesCollectionException, HVException, "SpritesCollectionException");

/// Sprites that are asked for by names out of the rules, with one that stands in for unknown names. A derived
/// class gives a NAME, and is bound with BindSettings; its file is {"Name": ..., "Default": ..., "Sprites":
/// {...}}.
class SpritesCollection {
 public:
    using SpritePtr = std::shared_ptr<const Sprite>;

    /// An unknown name is logged and gives the default, or throws SpritesCollectionException.
    SpritePtr GetSprite(std::string_view spriteName, bool strictlyRequired = false) const {
        return GetSprite(spriteName, m_spriteAtlas, std::nullopt, strictlyRequired);
    }
    /// The default is always one of the collection's own.
    SpritePtr GetSprite(std::string_view spriteName, const SpriteAtlas& spriteAtlas,
                        std::optional<std::string_view> defaultSpriteName = {},
                        bool throwExceptionIfNotFound = false) const;
    SpritePtr GetSpriteOrNullIfNotFound(std::string_view spriteName) const {
        return m_spriteAtlas.Find(spriteName);
    }
    SpritePtr GetDefaultSprite() const { return m_spriteAtlas.Find(m_defaultSpriteName); }
    std::vector<SpritePtr> GetAllSpites() const { return m_spriteAtlas.All(); }

    void DataParts(DataFields& data);

 private:
    SpriteAtlas m_spriteAtlas;
    std::string m_defaultSpriteName;
};

struct AvatarsSpritesCollection : SpritesCollection {
    static constexpr const char* NAME = "Settings/AvatarsSpritesCollection";

    /// Of the account with which support writes.
    SpritePtr SupportAccountFrameSprite, SupportAvatarSprite;

    void DataParts(DataFields& data);
};

struct InboxSpriteCollection : SpritesCollection {
    static constexpr const char* NAME = "Settings/InboxSpriteCollection";
};

struct LeaguesSpritesCollection : SpritesCollection {
    static constexpr const char* NAME = "Settings/LeaguesSpritesCollection";
};

struct MetaTutorialSpritesCollection : SpritesCollection {
    static constexpr const char* NAME = "Settings/MetaTutorialSpritesCollection";
};

struct RatingFeaturePacksSpritesCollection : SpritesCollection {
    static constexpr const char* NAME = "Settings/RatingFeaturePacksSpritesCollection";
};

struct SocialButtonsSpriteCollection : SpritesCollection {
    static constexpr const char* NAME = "Settings/SocialButtonsSpriteCollection";
};

/// The faces and frames of avatars, each made when it is first asked for. An unknown key is logged and gives
/// null.
class AvatarElementVisualDataConfig {
 public:
    static constexpr const char* NAME = "Settings/AvatarElementVisualDataConfig";
    using SpritePtr = std::shared_ptr<const Sprite>;

    SpritePtr GetAvatarElementSprite(std::string_view configKey) const { return Find(configKey).Sprite; }
    /// What a frame has at its top.
    SpritePtr GetAvatarElementAdditionalSprite(std::string_view configKey) const {
        return Find(configKey).AdditionalSprite;
    }
    void DataParts(DataFields& data);

 private:
    struct AvatarElementVisualData {
        SpritePtr Sprite, AdditionalSprite;

        void DataParts(DataFields& data);
    };
    AvatarElementVisualData Find(std::string_view key) const;

    std::shared_ptr<const DataFields::Json> m_described;
    mutable std::map<std::string, AvatarElementVisualData, std::less<>> m_dataDictionary;
};

struct LeagueItem {
    int LeagueId = 0;
    std::shared_ptr<const Sprite> Background;
    Color HintTextColor;

    void DataParts(DataFields& data);
};

class LeaguesSettingsCollection {
 public:
    static constexpr const char* NAME = "Settings/LeaguesSettingsCollection";

    /// Throws InvalidOperationException where there is none.
    const LeagueItem& GetLeagueById(int leagueId) const;
    void DataParts(DataFields& data) { data("Leagues", m_leagueItems); }

 private:
    std::vector<LeagueItem> m_leagueItems;
};

}  // namespace zarn
