#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/sprites/SpritesCollection.h"
#include "core/logging/PackagesLogger.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {

struct ClientClanEmblem;
class IPersistentPlayerClanRepository;
class PersistentFeatureToggleRepository;
struct PublicAccount;

/// The ids run from 1.
struct ClanEmblemSpriteIdsConfig {
    Map<int, std::string> SpriteNameByIdDictionary;

    /// Null for none.
    const std::string* GetSpriteKey(int elementId) const { return SpriteNameByIdDictionary.Find(elementId); }
    void DataParts(DataFields& data) { data("Sprites", SpriteNameByIdDictionary); }
};

struct ClanEmblemFlagIdsConfig : ClanEmblemSpriteIdsConfig {
    static constexpr const char* NAME = "Clans/ClanEmblemFlagIdsConfig";
};

struct ClanEmblemIconIdsConfig : ClanEmblemSpriteIdsConfig {
    static constexpr const char* NAME = "Clans/ClanEmblemIconIdsConfig";
};

struct ClanEmblemFlagSpritesCollection : SpritesCollection {
    static constexpr const char* NAME = "Clans/ClanEmblemFlagSpritesCollection";
};

struct ClanEmblemIconSpritesCollection : SpritesCollection {
    static constexpr const char* NAME = "Clans/ClanEmblemIconSpritesCollection";
};

struct ClanEmblemFlagColorItem {
    Color PreviewColor;
    /// Its place among the gradients of the resource "Clans/GradientMapMaterial".
    int TextureOffset = 0;

    void DataParts(DataFields& data);
};

struct ClanEmblemColorsConfig {
    static constexpr const char* NAME = "Clans/ClanEmblemColorsConfig";

    Map<int, ClanEmblemFlagColorItem> FlagColors;

    /// An unknown id is logged and gives 0.
    int GetClanFlagTextureOffset(int colorId) const;
    /// The offsets of those that a player may choose, by their ids.
    Map<int, int> GetClanFlagPreviewColors() const;
    void DataParts(DataFields& data) { data("FlagColors", FlagColors); }
};

struct ClanEmblemViewData {
    std::shared_ptr<const Sprite> Flag;
    int TextureOffset = 0;
    std::shared_ptr<const Sprite> Icon;
};

/// Template "Clans/Emblem".
class UIClanEmblemView : public UIElement {
 public:
    void SetData(const ClanEmblemViewData& data) const;
    void SetFlagSprite(std::shared_ptr<const Sprite> flagImage) const {
        m_flagImage->Sprite = std::move(flagImage);
    }
    void SetFlagTextureOffset(int textureOffset) const;
    void SetIconImage(std::shared_ptr<const Sprite> iconSprite) const;

 private:
    Part<Image> m_flagImage{this, "Flag"}, m_iconImage{this, "Icon"};
};

/// An unknown id gives the default sprite.
class ClanEmblemElementVisualDataProvider {
 public:
    using SpritePtr = std::shared_ptr<const Sprite>;

    ClanEmblemElementVisualDataProvider(std::shared_ptr<ClanEmblemFlagIdsConfig> flagIds,
                                        std::shared_ptr<ClanEmblemFlagSpritesCollection> flags,
                                        std::shared_ptr<ClanEmblemIconIdsConfig> iconIds,
                                        std::shared_ptr<ClanEmblemIconSpritesCollection> icons)
        : m_flags{std::move(flagIds), std::move(flags)}, m_icons{std::move(iconIds), std::move(icons)} {}

    SpritePtr GetClanFlagSprite(int flagId) const { return m_flags.Get(flagId); }
    SpritePtr GetClanIconSprite(int iconId) const { return m_icons.Get(iconId); }
    const Map<int, SpritePtr>& GetFlagSpritesByIdDictionary() { return m_flags.All(); }
    const Map<int, SpritePtr>& GetIconSpritesByIdDictionary() { return m_icons.All(); }

 private:
    struct Elements {
        std::shared_ptr<const ClanEmblemSpriteIdsConfig> Ids;
        std::shared_ptr<const SpritesCollection> Sprites;
        Map<int, SpritePtr> Cache = {};

        SpritePtr Get(int id) const;
        const Map<int, SpritePtr>& All();
    };

    Elements m_flags, m_icons;
};

class ClanEmblemDrawUIService {
 public:
    ClanEmblemDrawUIService(std::shared_ptr<ClanEmblemElementVisualDataProvider> provider,
                            std::shared_ptr<ClanEmblemColorsConfig> colors,
                            std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_provider(std::move(provider)), m_colors(std::move(colors)), m_logger(std::move(logger)) {}

    void DrawEmblem(const UIClanEmblemView& emblem, int flagId, int iconId, int flagColorId) const;
    void UpdateFlagSprite(const UIClanEmblemView& emblem, int flagId) const;
    void UpdateFlagColor(const UIClanEmblemView& emblem, int flagColorId) const;
    void UpdateIconSprite(const UIClanEmblemView& emblem, int iconId) const;

 private:
    const std::shared_ptr<ClanEmblemElementVisualDataProvider> m_provider;
    const std::shared_ptr<ClanEmblemColorsConfig> m_colors;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
};

/// Both give nothing where there is no emblem.
class ClanEmblemViewDataFactory {
 public:
    ClanEmblemViewDataFactory(std::shared_ptr<ClanEmblemElementVisualDataProvider> provider,
                              std::shared_ptr<ClanEmblemColorsConfig> colors,
                              Optional<IPersistentPlayerClanRepository> playerClan)
        : m_provider(std::move(provider)), m_colors(std::move(colors)), m_playerClan(std::move(playerClan)) {}

    std::optional<ClanEmblemViewData> CreateClanEmblemViewData(const ClientClanEmblem* emblem) const;
    /// For a member of the player's own clan it is the emblem that the clan has now.
    std::optional<ClanEmblemViewData> CreateClanEmblemViewData(const PublicAccount& account) const;

 private:
    const std::shared_ptr<ClanEmblemElementVisualDataProvider> m_provider;
    const std::shared_ptr<ClanEmblemColorsConfig> m_colors;
    const std::shared_ptr<IPersistentPlayerClanRepository> m_playerClan;
};

}  // namespace zarn
