#pragma once
#include "client/meta/entity/EntityInfoView.h"

namespace zarn::entity {

/// Says where to get what the player does not have yet. It stands in the place of the level bar.
class ArmyEntityInfoScreenNotAvailableEntityView final : public EntityInfoHidableViewAbstract {
 public:
    using SpritePtr = std::shared_ptr<const Sprite>;

    void ConstructFromLeague(SpritePtr iconBig, SpritePtr iconSmall, std::string leagueName) const;
    /// A rarity that no chest has shows the icon.
    void ConstructFromChests(FactionEnum faction, RarityEnum rarity, SpritePtr icon,
                             std::string leagueName) const;
    void RestoreTargetVisualState() const;
    void DataParts(DataFields& data) { data("Chests", m_chests); }

 private:
    Task<> ShowWithFadeInternalAsync(CancellationToken token) override;
    Task<> HideWithFadeInternalAsync(CancellationToken token) override;
    void Construct(SpritePtr iconBig, SpritePtr iconSmall, LocalizationStringIds hint,
                   std::string leagueName) const;

    Part<Image> m_iconBig{this, "IconBig"}, m_iconSmall{this, "IconSmall"};
    Part<TextLabel> m_hintText{this, "Hint"}, m_leagueText{this, "League"};
    LightOrDark<SpriteByRarity> m_chests;
};

}  // namespace zarn::entity
