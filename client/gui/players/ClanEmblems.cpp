#include "client/gui/players/ClanEmblems.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/ParamNames.h"
#include "platform/math/Curve.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn {
namespace {

constexpr float ICON_COLOR_ALPHA = 0.9f;

const TemplateClass<UIClanEmblemView> kUIClanEmblemView;

/// Dyes grey flags.
struct GradientMapMaterial {
    std::vector<Gradient> Gradients;

    void DataParts(DataFields& data) { data("Gradients", Gradients); }
};

}  // namespace

void ClanEmblemFlagColorItem::DataParts(DataFields& data) {
    data("PreviewColor", PreviewColor);
    data("TextureOffset", TextureOffset);
}

int ClanEmblemColorsConfig::GetClanFlagTextureOffset(int colorId) const {
    if (const ClanEmblemFlagColorItem* item = FlagColors.Find(colorId)) return item->TextureOffset;
    HVLogger::Error(fmt::format("Element flag with key {} not found", colorId));
    return 0;
}

Map<int, int> ClanEmblemColorsConfig::GetClanFlagPreviewColors() const {
    Map<int, int> offsets{Present};
    for (const auto& [id, item] : FlagColors) {
        if (id > 0) offsets.Add(id, item.TextureOffset);
    }
    return offsets;
}

void UIClanEmblemView::SetData(const ClanEmblemViewData& data) const {
    SetFlagSprite(data.Flag);
    SetFlagTextureOffset(data.TextureOffset);
    SetIconImage(data.Icon);
}

void UIClanEmblemView::SetFlagTextureOffset(int textureOffset) const {
    const auto material = BuiltInResources::Current().Load<GradientMapMaterial>("Clans/GradientMapMaterial");
    if (!material || textureOffset < 0 || textureOffset >= std::ssize(material->Gradients)) return;
    const Gradient& dye = material->Gradients[textureOffset];
    m_flagImage->Gradient = {dye.Evaluate(0), dye.Evaluate(1)};
}

void UIClanEmblemView::SetIconImage(std::shared_ptr<const Sprite> iconSprite) const {
    m_iconImage->Sprite = std::move(iconSprite);
    m_iconImage->Color = {1, 1, 1, ICON_COLOR_ALPHA};
}

std::shared_ptr<const Sprite> ClanEmblemElementVisualDataProvider::Elements::Get(int id) const {
    const std::string* name = Ids->GetSpriteKey(id);
    return name ? Sprites->GetSprite(*name) : Sprites->GetDefaultSprite();
}

const Map<int, std::shared_ptr<const Sprite>>& ClanEmblemElementVisualDataProvider::Elements::All() {
    if (Cache.begin() != Cache.end()) return Cache;
    for (const auto& [id, name] : Ids->SpriteNameByIdDictionary) Cache.Add(id, Sprites->GetSprite(name));
    return Cache;
}

void ClanEmblemDrawUIService::DrawEmblem(const UIClanEmblemView& emblem, int flagId, int iconId,
                                         int flagColorId) const {
    UpdateFlagSprite(emblem, flagId);
    UpdateFlagColor(emblem, flagColorId);
    UpdateIconSprite(emblem, iconId);
}

void ClanEmblemDrawUIService::UpdateFlagSprite(const UIClanEmblemView& emblem, int flagId) const {
    emblem.SetFlagSprite(m_provider->GetClanFlagSprite(flagId));
    m_logger->Info("Update flag sprite.", {{CEParamNameI::FlagId, flagId}});
}

void ClanEmblemDrawUIService::UpdateFlagColor(const UIClanEmblemView& emblem, int flagColorId) const {
    emblem.SetFlagTextureOffset(m_colors->GetClanFlagTextureOffset(flagColorId));
    m_logger->Info("Update flag color.", {{CEParamNameI::FlagColorId, flagColorId}});
}

void ClanEmblemDrawUIService::UpdateIconSprite(const UIClanEmblemView& emblem, int iconId) const {
    emblem.SetIconImage(m_provider->GetClanIconSprite(iconId));
    m_logger->Info("Update icon sprite.", {{CEParamNameI::IconId, iconId}});
}

std::optional<ClanEmblemViewData> ClanEmblemViewDataFactory::CreateClanEmblemViewData(
    const ClientClanEmblem* emblem) const {
    if (!emblem) return std::nullopt;
    return ClanEmblemViewData{m_provider->GetClanFlagSprite(emblem->FlagId.Value()),
                              m_colors->GetClanFlagTextureOffset(emblem->FlagColorId.Value()),
                              m_provider->GetClanIconSprite(emblem->IconId.Value())};
}

std::optional<ClanEmblemViewData> ClanEmblemViewDataFactory::CreateClanEmblemViewData(
    const PublicAccount& account) const {
    if (!account.Clan) return std::nullopt;
    const std::shared_ptr<ClientPublicClan> own =
        m_playerClan ? m_playerClan->GetClientPlayerClanSafe() : nullptr;
    if (own && own->Id == account.Clan->Id) return CreateClanEmblemViewData(own->Emblem.Value().get());
    if (!account.Clan->Emblem) return std::nullopt;
    const ClientClanEmblem emblem(*account.Clan->Emblem);
    return CreateClanEmblemViewData(&emblem);
}

}  // namespace zarn
