/*
 * Shows scrolls as large cards in a window of their own. The navigation hands over a
 * ScrollsToPreview, which SetDataToGo keeps until OnOpening spawns a card from the shared pool for
 * each entry; OnClosing gives the cards back.
 */
#include "client/meta/leagues/ScrollPreviewWindow.h"

#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/rewards/CommonRewardsPool.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::leagues {
namespace {

class LeaguesScrollPreviewWindowView final : public OrderedWindowAbstract {
 public:
    Part<UnseenRewardsCountView> Scrolls{this, "Scrolls"};
};
const TemplateClass<LeaguesScrollPreviewWindowView> kLeaguesScrollPreviewWindowView;

/// Large cards of scrolls. A press on one tells what it does.
class LeaguesScrollPreviewWindowUILayer final : public ViewWindowLayer<LeaguesScrollPreviewWindowView> {
 public:
    struct Services {
        std::shared_ptr<rewards::CommonRewardsPool> Cards;
        std::shared_ptr<MainSpritesCollection> Sprites;
    };

    LeaguesScrollPreviewWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::LeaguesScrollPreview,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

    // The cast yields null for missing data or data of another type, and OnOpening then closes the
    // window. It must therefore run before the opening.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        m_data = std::dynamic_pointer_cast<const ScrollsToPreview>(data);
    }

 private:
    void OnOpening(LeaguesScrollPreviewWindowView& view) override {
        if (!m_data) return CloseWindow();
        // Cards follow the order of the list, and a scroll listed twice gets two cards.
        for (const CardInfo& scroll : m_data->Scrolls)
            m_cards.push_back(&m.Cards->SpawnCardForLeagues(
                view.Scrolls->Row(), scroll, m.Sprites->GetEntityIconSprite(scroll.CardType->Icon.Str()),
                {.Size = rewards::RewardSize::VeryBig}));
        // Called after the loop, when the row already holds its cards.
        view.Scrolls->PrepareIfHasHiddenRewards();
    }
    // The cards come from the pool, so they go back to it rather than staying with the view.
    void OnClosing(LeaguesScrollPreviewWindowView&) override { m.Cards->DeSpawnRewards(m_cards); }

    const Services m;
    std::shared_ptr<const ScrollsToPreview> m_data;
    std::vector<Live<rewards::UIMainCommonRewardView>> m_cards;
};

}  // namespace

void UseScrollPreviewWindow(Container& scene) {
    BindWindow<LeaguesScrollPreviewWindowUILayer>(scene, "Leagues/Scrolls");
}

}  // namespace zarn::leagues
