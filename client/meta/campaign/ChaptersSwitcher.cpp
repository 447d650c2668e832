/*
 * Lets the player move between chapters with two arrows and a row of dots. When the selected
 * chapter changes in the model, the controller collects which chapters are open and hands them to
 * the view, which dresses dots and arrows. Presses go the other way: the handlers meet in
 * TrySelect, which ignores the press, shows a hint or has the screen change the model. The view
 * stores no selection, so what it shows follows from its last SetChapters call.
 */
#include "client/meta/campaign/ChaptersSwitcher.h"

#include "client/layout/ManualLayout.h"
#include "client/meta/campaign/CampaignController.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/account/League.h"

namespace zarn::campaign {
namespace {

const TemplateClass<CampaignChaptersSwitcherPanelView> kCampaignChaptersSwitcherPanelView;

class CampaignChaptersSwitcherPanelController final : public CampaignControllerBase {
 public:
    explicit CampaignChaptersSwitcherPanelController(CampaignScreen screen)
        : CampaignControllerBase(std::move(screen)) {}

 private:
    CampaignChaptersSwitcherPanelView& View() const { return *Screen.View->ChaptersSwitcherPanelView; }
    FactionEnum Faction() const { return Screen.Factions->SelectedFaction().Value(); }
    bool IsOpen(int chapter) const {
        return Screen.Chapters->GetChapterAvailabilityStatus(chapter) == ChapterAvailabilityStatus::Unlocked;
    }

    void OnOpenWhenDataReady() override {
        WhileReady += Screen.Model->SelectedChapter().Subscribe([this](const auto&) { ShowChapters(); });
        WhileReady += View().LeftButton->OnSinglePressEvent.Subscribe([this] {
            TrySelect(
                Screen.Chapters->FindPreviousAvailableChapterIndex(Screen.Model->GetSelectedChapterIndex()));
        });
        WhileReady += View().RightButton->OnSinglePressEvent.Subscribe([this] {
            TrySelect(
                Screen.Chapters->FindNextAvailableChapterIndex(Screen.Model->GetSelectedChapterIndex()));
        });
        // Each handler copies the counter before it goes up, so the first dot asks for chapter 0,
        // the second for chapter 1, and so on.
        for (int index = 0; UIButton * dot : View().Dots())
            WhileReady += dot->OnSinglePressEvent.Subscribe([this, index = index++] { TrySelect(index); });
    }

    void ShowChapters() {
        std::vector<bool> areOpen;
        for (int i = 0; i < Screen.Chapters->AvailableChaptersByFaction()[Faction()].Count(); ++i)
            areOpen.push_back(IsOpen(i));
        // The view comes before the texts, because WriteTexts reads back the interactive state
        // that SetChapters has just given to the right arrow.
        View().SetChapters(areOpen, Screen.Model->GetSelectedChapterIndex());
        Localize();
    }

    void WriteTexts() override {
        View().Title->SetText(Localized(Screen.Model->SelectedChapter().Value()->Name));
        const int next = Screen.Model->GetSelectedChapterIndex() + 1;
        // With 3 chapters and index 1 selected, next is 2 and gives a reason if it is locked. With
        // index 2 selected, next is 3 and there is nothing to explain.
        const bool isLocked =
            next < Screen.Chapters->AvailableChaptersByFaction()[Faction()].Count() && !IsOpen(next);
        UIButton& forward = *View().RightButton;
        GUIUtils::SetButtonInteractive(forward, forward.Interactive(), isLocked ? ReasonOfLock(next) : "");
    }

    // The order of the checks matters: kNone must be dropped before a chapter's status is asked
    // for, and the selected chapter before the sound, so that pressing its own dot stays silent.
    void TrySelect(int index) const {
        if (index == CampaignMapRepository::kNone) return;
        if (!IsOpen(index)) return Screen.Hints->ShowHint({.DescriptionText = ReasonOfLock(index)});
        if (index == Screen.Model->GetSelectedChapterIndex()) return;
        PlaySound(SoundEventType::UIMetaCampaignChapterSwitched);
        const auto select = [model = Screen.Model, index, faction = Faction()] {
            model->SetSelectedChapterByIndex(index, faction);
        };
        TaskUtils::HVForgetWithCancelling(Screen.ChangeAsync(select));
    }

    // Expects a chapter that is locked. Every status but LockedByChaptersProgress is explained by
    // the required league, so another kind of lock needs its own branch.
    std::string ReasonOfLock(int index) const {
        if (Screen.Chapters->GetChapterAvailabilityStatus(index) ==
            ChapterAvailabilityStatus::LockedByChaptersProgress)
            return Localized(LocalizationStringIds::COMPLETE_PREVIOUS_CHAPTER);
        const Ref<Division> division = Screen.Chapters->GetChapterRequiredDivision(Faction(), index);
        return Localized(LocalizationStringIds::UNAVAILABLE_NEED_LEAGUE_0,
                         LeagueExtension::GetNameWithFaction(*division));
    }
};

}  // namespace

void CampaignChaptersSwitcherPanelView::DotLook::DataParts(DataFields& data) {
    data("Color", Color);
    data("Scale", Scale);
}

void CampaignChaptersSwitcherPanelView::DataParts(DataFields& data) {
    data("Open", m_open);
    data("Selected", m_selected);
    data("Locked", m_locked);
}

void CampaignChaptersSwitcherPanelView::SetChapters(const std::vector<bool>& areOpen,
                                                    int selectedIndex) const {
    const int count = static_cast<int>(areOpen.size());
    for (int i = 0; UIButton * dot : Dots()) {
        dot->Object().SetActive(i < count);
        // The counter stands still once it reaches count, so all later dots are hidden too: with 3
        // chapters and 5 dots, the last two go.
        if (i >= count) continue;
        // Selection wins over open and locked for colour and scale, while the lock below depends
        // on openness alone.
        const DotLook& look = i == selectedIndex ? m_selected : areOpen[i] ? m_open : m_locked;
        for (Image* bead : PartsNamed<Image>(*dot, "Bead")) {
            bead->Color = look.Color;
            bead->GetTransform().SetLocalScale(Vector3(look.Scale));
        }
        for (SceneObject* lock : PartsNamed<SceneObject>(*dot, "Lock")) lock->SetActive(!areOpen[i]);
        ++i;
    }
    const auto isAnyOpen = [&](int from, int to) {
        // The first test keeps reversed ranges away from the iterators. With open, open, locked
        // and index 1 selected, the left arrow looks at 0 and is on, the right one looks at 2 and
        // is off.
        return from < to && std::ranges::count(areOpen.begin() + from, areOpen.begin() + to, true) > 0;
    };
    LeftButton->SetInteractive(isAnyOpen(0, selectedIndex));
    RightButton->SetInteractive(isAnyOpen(selectedIndex + 1, count));
    // There has to be at least one dot, as at() throws on an empty vector.
    RecalculateLayoutsAround(Live(Dots().at(0))->Object());
}

void UseChaptersSwitcher(Container& scene) {
    scene.BindInterfacesTo<CampaignChaptersSwitcherPanelController>();
}

}  // namespace zarn::campaign
