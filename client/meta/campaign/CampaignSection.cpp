/*
 * Connects the campaign's model to its map. The layer shows and hides the view and reports the
 * selected chapter and mission as sub-locations, while the controller fills the map once the data
 * is ready and then follows changes of faction, chapter and mission. Presses on markers go to the
 * model, and the model's change events bring the result back to the view. A change of faction runs
 * through ChangeAsync, so that the selection changes between the hide and show animations.
 */
#include "client/data/locations/DataToGo.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/meta/campaign/CampaignController.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::campaign {
namespace {

class CampaignSectionUILayer final : public frame::MainSubSectionUILayer {
 public:
    CampaignSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                           std::shared_ptr<CampaignMapModel> model, std::shared_ptr<CampaignScreenView> view)
        : MainSubSectionUILayer(std::move(frame), LocationType::Mission, {}),
          m_model(std::move(model)),
          m_view(std::move(view)) {}

    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        // Data of another kind leaves the selection as it is.
        if (const auto* wanted = dynamic_cast<const MissionDataToGo*>(data.get()))
            m_model->SetSelectionByMissionId(wanted->MissionId);
    }

 private:
    void OpenInternal() override {
        m_view->Show();
        WhileOpen += m_model->SelectedChapter().Subscribe([this](const auto&) { TellSubLocations(); });
        WhileOpen += m_model->SelectedMission().Subscribe([this](const auto&) { TellSubLocations(); });
    }
    void CloseInternal() override { m_view->Hide(); }

    // Both observables lead here, and a location is told only when both have a value. Chapter 3
    // with mission 12 gives {"Chapter": 3, "Mission": 12}.
    void TellSubLocations() {
        const Ref<Chapter>& chapter = m_model->SelectedChapter().Value();
        const Ref<MissionDescription>& mission = m_model->SelectedMission().Value();
        if (!chapter || !mission) return SubLocationDatas.SetValue(nullptr);
        SubLocationDatas = std::make_shared<const std::map<std::string, int>>(
            std::map<std::string, int>{{"Chapter", chapter->Id}, {"Mission", mission->Id}});
    }

    const std::shared_ptr<CampaignMapModel> m_model;
    const std::shared_ptr<CampaignScreenView> m_view;
};

/// Puts the selected chapter on the map.
class CampaignScreenController final : public CampaignControllerBase {
 public:
    explicit CampaignScreenController(CampaignScreen screen) : CampaignControllerBase(std::move(screen)) {}

 private:
    void OnOpenWhenDataReady() override {
        Screen.Model->SelectLastAvailableChapterAndMission();
        // The chapter must be on the map before the animation starts, because SelectedMissionView
        // looks for its marker in the view's current chapter.
        ShowChapter(Screen.Model->SelectedChapter().Value());
        TaskUtils::HVForgetWithCancelling(Screen.View->PlayShowAnimationAsync(Screen.SelectedMissionView()));

        WhileReady += Screen.Factions->SelectedFaction().Changes().Subscribe([this](FactionEnum) {
            // The change waits until the panels are hidden. The callback holds the model itself
            // rather than this controller, since it runs after an animation.
            TaskUtils::HVForgetWithCancelling(Screen.ChangeAsync(
                [model = Screen.Model] { model->SelectLastAvailableChapterAndMission(); }));
        });
        WhileReady += Screen.Model->SelectedChapter().Changes().Subscribe(
            [this](const Ref<Chapter>& chapter) { ShowChapter(chapter); });
        WhileReady += Screen.Model->SelectedMission().Changes().Subscribe(
            [this](const Ref<MissionDescription>&) { MarkSelectedMission(); });
    }

    void ShowChapter(const Ref<Chapter>& chapter) {
        const FactionEnum faction = Screen.Factions->SelectedFaction().Value();
        Screen.View->ShowChapter(faction, Screen.Model->GetSelectedChapterIndex());
        const auto markers = Screen.View->CurrentChapterView().MissionViews();
        const auto roads = Screen.View->CurrentChapterView().RoadViews();
        // Drops the presses subscribed for the chapter shown before, or a marker used again would
        // answer one press twice.
        m_buttons.BeginAnew();
        for (int i = 0; i < std::ssize(markers); ++i) {
            // Hiding also ends a delayed entrance from an earlier call, so an old marker cannot
            // turn up on the new map.
            markers[i]->Hide();
            const bool hasMission = chapter && i < chapter->Missions.Count();
            roads[i]->SetActive(hasMission);
            if (hasMission) ShowMission(*chapter, i, *markers[i], *roads[i]);
        }
        Localize();
    }

    void ShowMission(const Chapter& chapter, int index, CampaignMissionView& marker, SwitchableImage& road) {
        const Ref<MissionDescription>& mission = chapter.Missions[index];
        const std::optional<int> stars = Screen.Progress->GetMissionProgress(mission);
        // No progress entry means locked, while an entry of zero stars means open. The road to the
        // mission follows the same rule: image 1 when open, 0 when locked.
        marker.SetLook(chapter.FactionEnum, mission->BattleType->SinglePlayerMissionType, !stars);
        marker.StarsGroup->SetNumberOfGoldenStars(stars.value_or(0));
        marker.TutorialSlot->SetSlotName(fmt::format(
            SlotNames::MISSION_SLOT_NAME, EnumText(chapter.FactionEnum).front(), chapter.Id, mission->Id));
        road.UpdateIndex(stars ? 1 : 0);
        // Only the index is kept, and the mission is looked up in the selected chapter when the
        // press comes. That is why these subscriptions must not outlive the chapter shown.
        m_buttons += marker.Button->OnSinglePressEvent.Subscribe([this, index] { OnMissionPressed(index); });
        const bool isCurrent = mission == Screen.Chapters->GetLatestAvailableMission(chapter);
        // The index sets the delay: the third marker, index 2, comes in after 2 * 0.5 = 1 second.
        // The marker of the latest available mission uses the entrance for a selected one.
        TaskUtils::HVForgetWithCancelling(marker.ShowAsync(index, isCurrent));
    }

    void OnMissionPressed(int index) {
        const Ref<MissionDescription>& mission = Screen.Model->SelectedChapter().Value()->Missions[index];
        if (Screen.Progress->IsMissionUnlocked(mission))
            return Screen.Model->SetSelectedMissionByIndex(index);
        Screen.Hints->ShowHint(
            {.DescriptionText = Localized(LocalizationStringIds::COMPLETE_PREVIOUS_MISSION)});
    }

    // Visits all markers of the chapter, since the one selected before is not remembered here.
    // Repeated calls do no harm, because a marker ignores a state it already has.
    void MarkSelectedMission() const {
        const CampaignMissionView* const selected = Screen.SelectedMissionView();
        for (CampaignMissionView* marker : Screen.View->CurrentChapterView().MissionViews())
            marker == selected ? marker->Select() : marker->Deselect();
    }

    void WriteTexts() override {
        const auto markers = Screen.View->CurrentChapterView().MissionViews();
        const List<Ref<MissionDescription>>& missions = Screen.Model->SelectedChapter().Value()->Missions;
        // Stops at the shorter of the two lists, so spare markers keep their text.
        for (int i = 0; i < missions.Count() && i < std::ssize(markers); ++i)
            markers[i]->Header->SetText(Localized(missions[i]->Name));
    }

    Period m_buttons{WhileReady};
};

}  // namespace

CampaignMissionView* CampaignScreen::SelectedMissionView() const {
    const Ref<Chapter>& chapter = Model->SelectedChapter().Value();
    if (!chapter) return nullptr;
    const auto index =
        CampaignMapUtils::GetMissionOrderInChapterFromDescription(*chapter, Model->SelectedMission().Value());
    const auto markers = View->CurrentChapterView().MissionViews();
    // Gives null when the mission is not in the chapter or the map has too few markers for it.
    // PlayShowAnimationAsync then leaves out the info panel.
    return index && *index < std::ssize(markers) ? markers[*index] : nullptr;
}

Task<> CampaignScreen::ChangeAsync(std::function<void()> change) const {
    // The copy lives in the coroutine and keeps the view and model in reach after a wait, even if
    // the caller's screen is gone by then.
    const CampaignScreen self = *this;
    // If another animation takes over, the change is not made at all.
    if (!co_await self.View->PlayHideAnimationAsync()) co_return;
    change();
    // The marker is looked up only after the change, so the map comes back from the newly selected
    // mission.
    co_await self.View->PlayShowAnimationAsync(self.SelectedMissionView());
}

void CampaignControllerBase::OnOpen() {
    WhileOpen += SubscribeToAllDataReady(
        [this] {
            // Should the data become ready again within one opening, the earlier subscriptions end
            // first and are not doubled.
            WhileReady.BeginAnew();
            OnOpenWhenDataReady();
        },
        Screen.Model);
}

void UseCampaignSection(Container& scene) {
    scene.BindInterfacesTo<CampaignScreenController>();
    scene.BindInterfacesTo<CampaignSectionUILayer>().NonLazy();
}

}  // namespace zarn::campaign
