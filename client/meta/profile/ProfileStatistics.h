#pragma once
#include <vector>

#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIElement.h"
#include "client/meta/campaign/CampaignMapRepository.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/account/PublicAccount.h"

namespace zarn::profile {

ENUM(ProfileStatisticsTypeEnum, Pvp, Campaign, Pvp22, Pvp33, Adventure, Tournament, Total)

/// How the statistics of one mode are presented.
struct ProfilePlateStatisticsData {
    ProfileStatisticsTypeEnum Type{};
    std::shared_ptr<const Sprite> Icon;
    LocalizationStringIds Title{}, Hint{};

    void DataParts(DataFields& data);
};

struct ProfileStatisticsConfig {
    static constexpr const char* NAME = "Profile/StatisticsConfig";

    ProfilePlateStatisticsData Total;
    std::vector<ProfilePlateStatisticsData> Plates;

    void DataParts(DataFields& data);
};

struct BattlesCount {
    int Victories = 0, Battles = 0;
    friend bool operator==(const BattlesCount&, const BattlesCount&) = default;
};
BattlesCount CountBattles(const PublicAccount& account, FactionEnum faction, ProfileStatisticsTypeEnum type);

/// What a player has reached with one faction.
class ProfileFactionStatisticsItemView final : public UIElement {
 public:
    void SetCount(BattlesCount count) const;
    /// Both count from 1. Without either it shows that there is nothing yet.
    void SetCampaign(int mission, int chapter) const;

 private:
    void Set(const std::string& figures, const std::string& description) const;

    Part<TextLabel> m_figuresText{this, "Figures"}, m_descriptionText{this, "Description"};
    Part<SceneObject> m_noneText{this, "None"};
};

/// One mode. It has a part for each faction that it is about.
class ProfileStatisticsItemView final : public UIElement {
 public:
    OptionalPart<ProfileFactionStatisticsItemView> Light{this, "Light"}, Dark{this, "Dark"};

    void SetMode(const ProfilePlateStatisticsData& mode, LocalizationStringIds title) const;

 private:
    Part<TextLabel> m_titleText{this, "Title"};
    Part<Image> m_iconImage{this, "Icon"};
    Part<UIButton> m_hintButton{this, "Hint"};
};

/// A list of modes below their total.
class ProfileStatisticsView final : public UIElement {
 public:
    Part<ProfileStatisticsItemView> Total{this, "Total"};
    Part<SceneObject> Items{this, "Items"};
    std::string ItemTemplate;
    /// Over the total, where the list is about one faction.
    std::optional<LocalizationStringIds> Title;
    NotCopied<std::vector<Live<ProfileStatisticsItemView>>> Shown;

    void DataParts(DataFields& data);
};

class ProfileStatisticsController final {
 public:
    struct Needs {
        std::shared_ptr<ProfileStatisticsConfig> Config;
        std::shared_ptr<campaign::CampaignMapRepository> Campaign;
    };

    explicit ProfileStatisticsController(Needs needs) : m(std::move(needs)) {}

    /// All such lists on the page.
    void Fill(const UIElement& page, const PublicAccount& account) const;

 private:
    void Fill(const ProfileStatisticsItemView& item, const PublicAccount& account,
              ProfileStatisticsTypeEnum type) const;
    campaign::CampaignMapRepository::Place CampaignProgress(const PublicAccount& account,
                                                            FactionEnum faction) const;

    const Needs m;
};

}  // namespace zarn::profile
