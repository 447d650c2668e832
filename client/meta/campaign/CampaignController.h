#pragma once
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/UILayer.h"
#include "client/meta/campaign/CampaignMapModel.h"
#include "client/meta/campaign/CampaignScreenView.h"
#include "client/texts/Localizators.h"

namespace zarn::campaign {

/// What the controllers of the campaign screen share.
struct CampaignScreen {
    std::shared_ptr<CampaignScreenView> View;
    std::shared_ptr<CampaignMapModel> Model;
    std::shared_ptr<CampaignMapRepository> Chapters;
    std::shared_ptr<PersistentMissionsProgressRepository> Progress;
    std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    std::shared_ptr<RichHintUIService> Hints;

    /// The marker of the selected mission; null for none.
    CampaignMissionView* SelectedMissionView() const;
    /// Puts the panels away, makes the change, and shows what is selected then.
    Task<> ChangeAsync(std::function<void()> change) const;
};

/// Looks after one part of the campaign screen while that is open.
class CampaignControllerBase : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;

    void Localize() final {
        if (Screen.Model->SelectedChapter().Value()) WriteTexts();
    }

 protected:
    explicit CampaignControllerBase(CampaignScreen screen)
        : PlaceController(LocationType::Mission), Screen(std::move(screen)) {}

    /// Again when there is a new account or there are new rules.
    virtual void OnOpenWhenDataReady() = 0;
    /// There is a chapter.
    virtual void WriteTexts() = 0;

    const CampaignScreen Screen;
    Period WhileReady{WhileOpen};

 private:
    void OnOpen() final;
};

void UseMissionInfoPanel(Container& scene);
void UseChaptersSwitcher(Container& scene);
void UseCampaignSection(Container& scene);

}  // namespace zarn::campaign
