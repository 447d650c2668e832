#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/meta/chests/ChestAdverts.h"
#include "client/meta/chests/ChestOpenView.h"
#include "client/meta/chests/ChestStage.h"

namespace zarn::chests {

struct ChestSounds;

/// A chest, ready to be opened.
struct ShownChest {
    Ref<zarn::ChestType> Type;
    /// In the order in which they come out.
    std::vector<rewards::CommonRewardData> Rewards;
    ChestOpenAdsService::Rewards ForAdverts;
    /// Which one it is, of how many: "1/2".
    std::string Count;
};

/// What the window has to show, and what becomes of it.
struct ChestOpenWindowModel {
    std::shared_ptr<const ShownChest> Chest;
    /// The window is open already, and begins anew.
    Event<> ChestChanged;
    /// The player has taken everything, and the window is empty.
    Event<> ChestDone;
};

/// Presents a chest: it lands, opens at a tap, and gives one reward after the other, until all stand side by
/// side to be taken. Every tap hurries what moves, and "Skip" leads to the end at once.
class ChestOpenUILayer final : public ViewWindowLayer<ChestOpenView>, public IDisposable {
 public:
    ChestOpenUILayer(const Needs& needs, std::shared_ptr<ChestOpenWindowModel> model,
                     std::shared_ptr<ChestOpenConfig> config, std::shared_ptr<ChestOpenAdsService> adverts,
                     std::shared_ptr<rewards::CommonRewardsPool> cards);
    void Dispose() override { m_presentation.End(); }

 private:
    using Chest = std::shared_ptr<const ShownChest>;

    void OnOpening(ChestOpenView& view) override;
    void OnClosing(ChestOpenView&) override { Cleanup(); }
    void OnEscOrBackPressed() override;
    void Begin();
    void Cleanup();

    Task<> PresentAsync(Chest chest, CancellationToken token);
    Task<> ShowAndCloseAsync(Chest chest, CancellationToken token);
    bool PlaceOnStage(const ChestType& chest);
    /// Says whether the player has seen all there is: a single reward needs no more than its card.
    Task<bool> ShowOneByOneAsync(Chest chest, CancellationToken token);
    Task<> ShowAllAsync(Chest chest, CancellationToken token);
    Task<> CloseChestAsync(const ChestSounds& sounds, CancellationToken token);

    Task<> WaitForTapAsync(LocalizationStringIds hint, CancellationToken token);
    /// A tap cuts it short.
    Task<> MoveChestAsync(ChestAnimation animation, CancellationToken token);
    void ShowCard(const rewards::CommonRewardData& reward, bool isFirst, const ChestSounds& sounds);
    void HurryCard() { m_hurry.End(); }

    const std::shared_ptr<ChestOpenWindowModel> m_model;
    const std::shared_ptr<ChestOpenConfig> m_config;
    const std::shared_ptr<ChestOpenAdsService> m_adverts;
    const std::shared_ptr<rewards::CommonRewardsPool> m_cards;

    Live<ChestModelView> m_stage;
    /// Of the chest as a whole, of its rewards one by one, and of the card that is on its way.
    Period m_presentation{WhileOpen}, m_skip{m_presentation}, m_hurry{m_presentation};
    std::optional<Task<>> m_card;
    int m_taps = 0;
    bool m_isTaken = false;
};

}  // namespace zarn::chests
