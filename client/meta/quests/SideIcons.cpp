/*
 * Keeps the column of icons beside the main screen in step with the sources that feed it. The
 * quest source turns open quests into icon data and, on a press, hands the quest to the window's
 * model and opens the window. The controller gathers and sorts the data of all sources, then
 * rebuilds the column at once, moves it icon by icon, or fades it out and in for a new faction.
 * Shown views stand in m_icons; views taken out go to m_free and are used again.
 */
#include "client/meta/quests/SideIcons.h"

#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/data/tutorial/SlotNames.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/meta/ParamNames.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/quests/QuestWindow.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "core/tasks/Period.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Waits.h"
#include "platform/ui/UiTweens.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::quests {
namespace {

using enum QuestStateEnum;

const TemplateClass<MainScreenSideIconView> kMainScreenSideIconView;
const TemplateClass<MainScreenSideIconPanelView> kMainScreenSideIconPanelView;

class MainScreenSideIconsQuestsModel final : public ISideIconsSource,
                                             public IInitializable,
                                             public DisposableWithCts {
 public:
    using Interfaces = Types<ISideIconsSource>;
    struct Needs {
        std::shared_ptr<MainScreenQuestRepository> Quests;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<MainSpritesCollection> Sprites;
        std::shared_ptr<MainScreenQuestModel> Window;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit MainScreenSideIconsQuestsModel(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions += m.Quests->OnMainScreenQuestsUpdated.Subscribe([this] { OnDataChanged.Raise(); });
        // Icons() gives nothing until both repositories are ready, so their becoming ready counts
        // as a change of its own.
        SubscribeToAllDataReady([this] { OnDataChanged.Raise(); }, Cts.Token(), m.Quests, m.Packs);
    }

    std::vector<MainScreenSideIconData> Icons() const override {
        // An empty list is the normal answer while data is loading or the feature is off; the
        // column is then simply without quests.
        if (!m.Quests->IsReady() || !m.Packs->IsReady() ||
            !m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::QuestInMainScreen))
            return {};
        std::vector<MainScreenSideIconData> icons;
        for (const QuestPtr& quest : GetQuestsToShow(m.Quests->MainScreenQuests())) {
            const FactionEnum faction = quest->Type->Faction;
            // A quest without a faction is shown to both sides. The limit in GetQuestsToShow was
            // applied before this filter, so quests of the faction not selected count towards it
            // as well.
            if (faction != FactionEnum::NONE && faction != m.Factions->SelectedFaction().Value()) continue;
            // The click keeps the quest's shared pointer. As a quest keeps its object while it
            // changes, the window gets its state at the press and not at the time the icon was
            // made.
            icons.push_back({.IconDataType = MainScreenSideIconDataType::Quest,
                             .QuestId = quest->Type->Id,
                             .Icon = m.Sprites->GetGeneralQuestSprite(quest->Type->Icon),
                             .Faction = faction,
                             .IsComplete = quest->State == STATE_COMPLETE,
                             .OnClick = [this, quest] { Open(quest); }});
        }
        return icons;
    }

 private:
    void Open(const QuestPtr& quest) const {
        // Set before the window opens, because opening without a quest throws. The notification is
        // forced since the same quest may be opened twice in a row, and an equal pointer would
        // otherwise pass for no change.
        m.Window->Quest.SetValueAndForceNotify(quest);
        m.Screens->GoTo({LocationType::MainScreenQuest});
    }

    const Needs m;
};

/// Keeps the column in step with its sources. What comes and goes does so before the player's eyes.
class MainScreenSideIconsController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<main_screen::UIMainScreenView> MainScreen;
        std::vector<std::shared_ptr<ISideIconsSource>> Sources;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    // The panel is looked up with inactive objects included, so it is found even if the main
    // screen is hidden when the controller is made.
    explicit MainScreenSideIconsController(Needs needs)
        : m(std::move(needs)),
          m_panel(Live(m.MainScreen->Object().GetComponentInChildren<MainScreenSideIconPanelView>(
              Inactive::Include))) {}

    void Initialize() override {
        for (const auto& source : m.Sources)
            Subscriptions += source->OnDataChanged.Subscribe([this] { OnAnyDataChanged(); });
        // The first value is the faction already selected, which UpdateViewsInstantly below takes
        // care of; only later ones are changes worth a fade. A running update is ended first, or
        // it would go on moving icons that the fade is about to replace.
        Subscriptions += m.Factions->SelectedFaction().AsObservable().Skip(1).Subscribe([this](FactionEnum) {
            m_update.End();
            TaskUtils::HVForgetWithCancelling(ChangeByFactionAsync(Cts.Token()));
        });
        UpdateViewsInstantly();
    }

 private:
    static constexpr Seconds kSlideTime{0.5};
    struct Icon {
        MainScreenSideIconData Data;
        Live<MainScreenSideIconView> View;
    };

    // An update may be waiting for the main screen for a long time, so it is ended together with
    // the controller.
    void DisposeInternal() override { m_update.End(); }

    bool IsOnMainScreen() const {
        return m.Screens->ActiveLocation().Value().first == LocationType::MainScreen;
    }

    /// Calendars by their texts, then what is complete, then the rest.
    std::vector<MainScreenSideIconData> TakeActualSortedData() const {
        // The key puts icons that are not quests first, by text, then complete quests, then
        // running ones. Faction numbers rise among the complete and fall among the running: with
        // factions 1 and 2, the order is 1, 2 for the former and 2, 1 for the latter. The sort is
        // stable, so equal keys keep the order of their sources.
        std::vector<MainScreenSideIconData> icons;
        for (const auto& source : m.Sources) std::ranges::move(source->Icons(), std::back_inserter(icons));
        std::ranges::stable_sort(icons, {}, [](const MainScreenSideIconData& icon) {
            const bool isQuest = icon.IconDataType == MainScreenSideIconDataType::Quest;
            const int faction = static_cast<int>(icon.Faction);
            return std::tuple(isQuest, isQuest ? "" : icon.Text, !icon.IsComplete,
                              icon.IsComplete ? faction : -faction);
        });
        return icons;
    }

    void OnAnyDataChanged() {
        // Once true, this stays true. Until the player has been seen on the main screen, changes
        // go in without motion; from then on they are animated.
        m_wasOnMainScreen = m_wasOnMainScreen || IsOnMainScreen();
        if (!m_wasOnMainScreen) return UpdateViewsInstantly();
        TaskUtils::HVForgetWithCancelling(UpdateViewsAsync(m_update.BeginAnew()));
    }

    // Brings the column to the wanted state in steps: old icons collapse, the rest are filled and
    // ordered anew, the layout is run, and then kept icons slide while new ones grow.
    Task<> UpdateViewsAsync(CancellationToken token) {
        co_await WaitUntil([this] { return IsOnMainScreen(); }, token);
        // Read only after the wait, so that changes made while the player was elsewhere are all in
        // it.
        const std::vector<MainScreenSideIconData> wanted = TakeActualSortedData();
        co_await RemoveOldAsync(wanted, token);
        // The list is emptied here and filled again by Show in the wanted order. No co_await
        // stands in between, so no other task meets it half full.
        std::vector<Icon> before = std::exchange(m_icons, {});
        std::vector<Task<>> motions;
        std::vector<std::pair<MainScreenSideIconView*, float>> places;
        std::vector<MainScreenSideIconView*> added;
        for (const MainScreenSideIconData& data : wanted) {
            const auto old =
                std::ranges::find(before, data.QuestId, [](const Icon& icon) { return icon.Data.QuestId; });
            MainScreenSideIconView& view = old != before.end() ? *old->View : TakeView();
            if (old != before.end()) {
                // The height has to be noted before the layout runs, since the layout overwrites
                // it. New icons have no former place and grow where they are put.
                places.emplace_back(&view, RectOf(view).AnchoredPosition().y);
            } else {
                added.push_back(&view);
            }
            Show(view, data);
        }
        m_panel->RecalculateGoodsLayout();
        for (const auto& [view, from] : places) motions.push_back(SlideAsync(RectOf(*view), from, token));
        for (MainScreenSideIconView* view : added) motions.push_back(view->ShowAndExpandViewAsync(token));
        // All motions are created before the first is awaited, so that none has to wait for
        // another to be made.
        for (Task<>& motion : motions) co_await std::move(motion);
    }

    Task<> RemoveOldAsync(const std::vector<MainScreenSideIconData>& wanted, CancellationToken token) {
        std::vector<Task<>> motions;
        // Goes over a copy, because the loop erases from m_icons.
        for (const Icon& icon : std::vector(m_icons)) {
            const int id = icon.Data.QuestId;
            if (std::ranges::count(wanted, id, &MainScreenSideIconData::QuestId)) continue;
            // An icon on its way out must no longer open its quest.
            icon.View->OnPress = nullptr;
            // Both lists are brought up to date before the motion is awaited, so a cancellation in
            // the middle of it leaves no view in m_icons that is about to hide.
            m_free.push_back(icon.View);
            std::erase_if(m_icons, [&icon](const Icon& other) { return other.View == icon.View; });
            motions.push_back(icon.View->CollapseAndHideViewAsync(token));
        }
        for (Task<>& motion : motions) co_await std::move(motion);
    }

    static Task<> SlideAsync(RectTransform& rect, float from, CancellationToken token) {
        // The layout has already put the icon at its new place. That is read as the goal, the icon
        // is set back to its former height and moves from there: with from at -100 and the layout
        // at -200, it slides from -100 to -200. A cancellation completes the move, so no icon
        // stops halfway.
        const float to = rect.AnchoredPosition().y;
        if (from == to) co_return;
        rect.SetAnchoredPosition({rect.AnchoredPosition().x, from});
        co_await MoveAnchoredTo(rect, Axis::Y, to, kSlideTime)->Ended(token, TweenCancel::Complete);
    }

    // Frees every view and takes as many as needed again, so a view may come back with another
    // quest. SetData therefore has to overwrite all that an icon shows.
    void UpdateViewsInstantly() {
        for (const Icon& icon : std::exchange(m_icons, {})) {
            icon.View->Hide();
            m_free.push_back(icon.View);
        }
        for (const MainScreenSideIconData& data : TakeActualSortedData()) Show(TakeView(), data);
        m_panel->RecalculateGoodsLayout();
    }

    // The icons are exchanged while the panel is fully transparent, so the player does not see the
    // jump.
    Task<> ChangeByFactionAsync(CancellationToken token) {
        co_await m_panel->FadePanelAsync(0, token);
        UpdateViewsInstantly();
        co_await m_panel->FadePanelAsync(1, token);
    }

    // Hands out a free view before it copies the template. The view may still hold the data of its
    // last use until Show fills it.
    MainScreenSideIconView& TakeView() {
        if (m_free.empty()) {
            SceneObject& icon =
                SceneObject::Copy(ViewTemplate("Quests/Icon"), {.Parent = &*m_panel->Content});
            return *Live(icon.GetComponent<MainScreenSideIconView>());
        }
        MainScreenSideIconView& view = *m_free.back();
        m_free.pop_back();
        return view;
    }

    /// Below those that are there.
    void Show(MainScreenSideIconView& view, const MainScreenSideIconData& data) {
        view.SetData(data);
        view.Show();
        // Moving each view to the end, kept ones included, makes the order of the calls the order
        // of the column.
        view.GetTransform().SetAsLastSibling();
        m_icons.push_back({data, Live(&view)});
    }

    // Has to stay above m_panel: members are initialised in the order of their declaration, and
    // the panel is found through m.
    const Needs m;
    const Live<MainScreenSideIconPanelView> m_panel;
    std::vector<Icon> m_icons;  // from the top down
    std::vector<Live<MainScreenSideIconView>> m_free;
    bool m_wasOnMainScreen = false;
    Period m_update;
};

}  // namespace

// Gives all open quests or none. Each faction has room for one plain quest and one upgrade, while
// quests without a faction share a single place. A light quest and a light upgrade make two counts
// of 1 and fit; the same pair without a faction makes one count of 2, which is logged and empties
// the list. An empty input passes the check and logs nothing.
std::vector<QuestPtr> GetQuestsToShow(const std::vector<QuestPtr>& quests) {
    constexpr int MAX_ON_SCREEN = 1;
    std::vector<QuestPtr> open;
    std::map<std::pair<FactionEnum, bool>, int> counts;
    for (const QuestPtr& quest : quests) {
        if (quest->State != STATE_IN_PROGRESS && quest->State != STATE_COMPLETE) continue;
        open.push_back(quest);
        const FactionEnum faction = quest->Type->Faction;
        ++counts[{faction, faction != FactionEnum::NONE && quest->IsUpgrade()}];
    }
    if (std::ranges::all_of(counts, [](const auto& count) { return count.second <= MAX_ON_SCREEN; }))
        return open;
    std::vector<std::string> names;
    for (const QuestPtr& quest : open) names.push_back(quest->ToString());
    HVLogger::Error(
        "MainScreenQuestUtils.GetQuestsToShow:: Available quests amount exceed visualization possibilities",
        {{CEParamNameS::MainScreenQuestsInfo, fmt::format("[{}]", fmt::join(names, ", "))}});
    return {};
}

void MainScreenSideIconView::OnCreated() {
    // The handler reads OnPress at each press, so SetData and RemoveOldAsync can replace or clear
    // it without subscribing again.
    m_button->OnSinglePressEvent.Add(this, [this] { HVSafeInvoke(OnPress); });
}

void MainScreenSideIconView::SetData(const MainScreenSideIconData& data) {
    const bool isQuest = data.IconDataType == MainScreenSideIconDataType::Quest;
    m_backgroundImage->Sprite = isQuest ? m_backgroundSprites[data.Faction] : data.Background;
    m_outlineImage->Sprite = isQuest ? m_outlineSprites[data.Faction] : data.Outline;
    m_iconImage->Sprite = data.Icon;
    m_iconImage->Object().SetActive(data.Icon != nullptr);
    m_text->SetText(data.Text);
    m_outlineImage->Object().SetActive(data.IsComplete);
    m_notification->SetActive(data.IsComplete && !isQuest);
    // Remembered before the mark is switched, so that it falls only when the icon turns from not
    // done to done. Refreshing an icon that is already complete does not play it again. The
    // animation has the view's own token, as it should outlive the update that started it.
    const bool wasDone = m_checkmark->IsActive();
    m_checkmark->SetActive(data.IsComplete && isQuest);
    if (!wasDone && m_checkmark->IsActive()) m_checkmark->PlayAnimationAsync(DestroyToken());
    m_shiny->SetActive(data.IsComplete);
    m_tutorialSlotView->SetSlotName(fmt::format(SlotNames::MAIN_SCREEN_QUEST_SLOT_NAME, data.QuestId));
    OnPress = data.OnClick;
}

Task<> MainScreenSideIconView::Scale(std::initializer_list<std::pair<float, Seconds>> steps,
                                     CancellationToken token) const {
    // The steps are appended, so each begins where the last one ended. If cancelled, the sequence
    // completes, and the view is left at the scale of the last step.
    const Ref<Sequence> sequence = NewSequence({.Owner = &Object()});
    for (const auto& [scale, time] : steps)
        sequence->Append(ScaleTo(*m_visualContainer, Vector3(scale), time, {.Ease = Ease::Linear}));
    return sequence->Ended(std::move(token), TweenCancel::Complete);
}

Task<> MainScreenSideIconView::ShowAndExpandViewAsync(CancellationToken token) {
    // Starts from nothing, since the controller has already shown the view at its place in the
    // layout.
    m_visualContainer->SetLocalScale(Vector3(0));
    m_startVfx->SetActive(true);
    // Runs when the method is left in whatever way, by its end or by a cancellation, so the effect
    // does not stay on. The view may be destroyed during the wait, hence the check.
    const Subscription end([self = Live(this)] {
        if (self) self->m_startVfx->SetActive(false);
    });
    PlaySound(SoundEventType::UIMetaQuestOpen);
    // Overshoots to 1.1, dips to 0.95 and settles at 1, in one and a half times ANIMS_DURATION.
    co_await Scale({{1.1f, ANIMS_DURATION}, {0.95f, ANIMS_DURATION / 4}, {1.f, ANIMS_DURATION / 4}}, token);
}

Task<> MainScreenSideIconView::CollapseAndHideViewAsync(CancellationToken token) {
    PlaySound(SoundEventType::UIMetaQuestClose);
    m_endVfx->SetActive(true);
    // Hiding comes after the collapse, also when that is cut short. The scale then returns to 1
    // because UpdateViewsInstantly shows used views without expanding them, and they would stay at
    // 0.
    const Subscription end([self = Live(this)] {
        if (!self) return;
        self->m_endVfx->SetActive(false);
        self->Hide();
        self->m_visualContainer->SetLocalScale(Vector3(1));
    });
    co_await Scale({{1.1f, ANIMS_DURATION / 4}, {0.f, ANIMS_DURATION}}, token);
}

void MainScreenSideIconView::DataParts(DataFields& data) {
    data("Backgrounds", m_backgroundSprites);
    data("Outlines", m_outlineSprites);
}

Task<> MainScreenSideIconPanelView::FadePanelAsync(float targetAlpha, CancellationToken token) const {
    constexpr Seconds kTime{0.3};
    // Takes 0.3 s each way, so a change of faction lasts about 0.6 s.
    return FadeTo(CanvasGroupOf(*this), targetAlpha, kTime)->Ended(std::move(token));
}

void UseSideIcons(Container& scene) {
    // Bound by its interface, as the controller takes a list of ISideIconsSource; another source
    // joins the column by being bound the same way.
    scene.BindInterfacesTo<MainScreenSideIconsQuestsModel>();
    scene.BindInterfacesTo<MainScreenSideIconsController>();
}

}  // namespace zarn::quests
