/*
 * Lets the player combine a flag, an icon and a flag colour while a preview follows. The draft is
 * m_emblem: a press on a cell assigns a new value to it, and its subscribers redraw the preview,
 * move the highlight in each tab and enable saving. The shared model is read once at opening and
 * written only by SaveEmblemAsync, which for an existing clan waits for the server's consent
 * first. Each tab is a panel that makes one cell per element and fills the rest of the grid with
 * empty cells.
 */
#include "client/gui/lists/CellGrid.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/clans/edit/ClanEditWindows.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/ScrollView.h"

namespace zarn::clans {
namespace {

// Twelve sprites in view make three rows of four, and sixteen colours make two rows of eight.
constexpr CellGrid kSpritesGrid{.InRow = 4, .InView = 12}, kColorsGrid{.InRow = 8, .InView = 16};

/// A flag, an icon or a colour that the player can take.
struct EmblemElement {
    int Id;
    ClanEmblemViewData Look;
};

class ClanEditEmblemEntityView final : public UIElement {
 public:
    void SetElement(const EmblemElement& element, std::function<void()> onPress) {
        m_id = element.Id;
        m_icon->SetData(element.Look);
        // Assigning the new subscription drops the one before, so a cell that is given another
        // element does not also call the handler of its former one.
        m_press = Live(Object().GetComponent<UIButton>())->OnSinglePressEvent.Subscribe(std::move(onPress));
    }
    // Compares with the id from SetElement, which therefore has to be called first.
    void SetUsed(int usedId) const { m_usedPanel->SetActive(m_id == usedId); }
    void SetHighlighted(int chosenId) const { m_highlightPanel->SetActive(m_id == chosenId); }

 private:
    Part<UIClanEmblemView> m_icon{this, "Emblem"};
    Part<SceneObject> m_usedPanel{this, "Used"}, m_highlightPanel{this, "Selected"};
    int m_id = 0;
    NotCopied<Subscription> m_press;
};
const TemplateClass<ClanEditEmblemEntityView> kEmblemEntityView;

class ClanEditElementsPanelView final : public UIElement {
 public:
    /// The used one stays marked, whatever is chosen.
    void ShowElements(const std::vector<EmblemElement>& elements, CellGrid grid, int usedId,
                      const std::function<void(int)>& onPress) {
        Transform& cells = m_scroll->Content();
        FillRow("Clans/EmblemCell", elements, m_cells, cells,
                [&](const EmblemElement& element, ClanEditEmblemEntityView& cell) {
                    // The press handler outlives this call, so it takes copies of onPress and of
                    // the id. The enclosing lambda may refer to locals, as it is needed only while
                    // the row is being filled.
                    cell.SetElement(element, [onPress, id = element.Id] { onPress(id); });
                    cell.SetUsed(usedId);
                });
        const int missing = grid.CountPlaceholders(static_cast<int>(elements.size()));
        // The vector serves only by its length, and its values are ignored. Moving each empty cell
        // to the end keeps the placeholders behind the real cells, even where real ones were added
        // after them.
        FillRow("Clans/EmptyEmblemCell", std::vector<int>(missing), m_emptyCells, cells,
                [](int, const UIElement& empty) { empty.GetTransform().SetAsLastSibling(); });
    }
    void Highlight(int chosenId) const {
        for (const Live<ClanEditEmblemEntityView>& cell : m_cells) cell->SetHighlighted(chosenId);
    }

 private:
    Part<ScrollView> m_scroll{this, "Cells"};
    NotCopied<std::vector<Live<ClanEditEmblemEntityView>>> m_cells;
    NotCopied<std::vector<Live<UIElement>>> m_emptyCells;
};
const TemplateClass<ClanEditElementsPanelView> kElementsPanelView;

class ClanEditEmblemWindowView final : public OrderedWindowAbstract {
 public:
    Part<UIClanEmblemView> EmblemPreview{this, "Preview"};
    Part<DynamicTabLayout> Tabs{this, "Tabs"};
    Part<ClanEditElementsPanelView> Flags{this, "Flags"}, Icons{this, "Icons"},
        FlagColors{this, "FlagColors"};
    Part<UIButton> SaveButton{this, "Save"};
};
const TemplateClass<ClanEditEmblemWindowView> kEmblemWindowView;

/// Puts an emblem together. That of the player's clan is saved at once, that of a new clan with the clan.
class ClanEditEmblemWindowUILayer final : public ClanEditBaseUIWindowLayer<ClanEditEmblemWindowView> {
 public:
    struct Services {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<MainClanEditUIService> Editing;
        std::shared_ptr<ClanEmblemElementVisualDataProvider> Sprites;
        std::shared_ptr<ClanEmblemColorsConfig> Colors;
        std::shared_ptr<ClanEmblemDrawUIService> Drawing;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    ClanEditEmblemWindowUILayer(const Needs& needs, Services services)
        : ClanEditBaseUIWindowLayer(needs, LocationType::ClanEditEmblemWindow, 5, services.Dialogs),
          m(std::move(services)) {}

 private:
    void ShowClan(ClanEditEmblemWindowView& view) override {
        // This has to come first, because the tabs take the used ids and the colour tab takes its
        // flag from this draft. The colour of the icon has no tab, so it passes through unchanged.
        m_emblem = m.Model->Emblem.Value();
        view.Tabs->BuildTabs(true);
        ShowTab(*view.Flags, &ClanEmblemParts::FlagId, Flags(), kSpritesGrid);
        ShowTab(*view.Icons, &ClanEmblemParts::IconId, Icons(), kSpritesGrid);
        ShowTab(*view.FlagColors, &ClanEmblemParts::FlagColorId, FlagColors(), kColorsGrid);
        WhileOpen += m_emblem.Subscribe([this, &view](const ClanEmblemParts& emblem) {
            m.Drawing->DrawEmblem(*view.EmblemPreview, emblem.FlagId, emblem.IconId, emblem.FlagColorId);
        });
        // An existing clan has nothing to save until something is changed. A new clan already has
        // an emblem drawn by lot, which the player may accept as it is.
        view.SaveButton->SetInteractive(!m.Model->IsEditMode);
        // Changes() leaves out the current value, which would otherwise enable the button at
        // opening. Once enabled, the button stays so even if the player returns to the emblem in
        // use.
        WhileOpen += m_emblem.Changes().Subscribe(
            [&view](const ClanEmblemParts&) { view.SaveButton->SetInteractive(true); });
        WhileOpen += view.SaveButton->OnSinglePressEvent.Subscribe([this] {
            // The emblem is copied at the press, so later choices do not alter what is being
            // saved. The pointer to this layer keeps it alive until the coroutine is done.
            TaskUtils::HVForgetWithCancelling(SaveEmblemAsync(m_emblem.Value()), shared_from_this());
        });
    }

    // Serves all the tabs alike, with part naming the field that a tab changes. With
    // &ClanEmblemParts::IconId, a press on icon 7 turns flag 3, flag colour 2, icon 5 into flag 3,
    // flag colour 2, icon 7. The used id is read once, here, so its mark does not follow the
    // choice.
    void ShowTab(ClanEditElementsPanelView& tab, int ClanEmblemParts::* part,
                 const std::vector<EmblemElement>& elements, CellGrid grid) {
        tab.ShowElements(elements, grid, m_emblem.Value().*part, [this, part](int id) {
            // The whole emblem is copied, changed and assigned back, because it is the assignment
            // to the property that notifies the preview, the highlights and the save button.
            ClanEmblemParts emblem = m_emblem.Value();
            emblem.*part = id;
            m_emblem = emblem;
        });
        WhileOpen +=
            m_emblem.Subscribe([&tab, part](const ClanEmblemParts& emblem) { tab.Highlight(emblem.*part); });
    }
    std::vector<EmblemElement> Flags() const {
        std::vector<EmblemElement> flags;
        for (const auto& [id, sprite] : m.Sprites->GetFlagSpritesByIdDictionary())
            flags.push_back({id, {.Flag = sprite}});
        return flags;
    }
    std::vector<EmblemElement> Icons() const {
        std::vector<EmblemElement> icons;
        for (const auto& [id, sprite] : m.Sprites->GetIconSpritesByIdDictionary())
            icons.push_back({id, {.Icon = sprite}});
        return icons;
    }
    /// On the flag that the clan has.
    std::vector<EmblemElement> FlagColors() const {
        // The flag is looked up once, when the window opens, so the colour cells keep showing it
        // while another flag is being chosen.
        const auto flag = m.Sprites->GetClanFlagSprite(m_emblem.Value().FlagId);
        std::vector<EmblemElement> colors;
        for (const auto& [id, textureOffset] : m.Colors->GetClanFlagPreviewColors())
            colors.push_back({id, {.Flag = flag, .TextureOffset = textureOffset}});
        // Puts the colours in the order of their ids, whatever order the configuration yields.
        // Flags and icons keep the order of their dictionaries.
        std::ranges::sort(colors, {}, &EmblemElement::Id);
        return colors;
    }

    /// The window may be closed, or show something else, before the server has answered.
    Task<> SaveEmblemAsync(ClanEmblemParts emblem) {
        // For a new clan the left side is false, and the server is not asked at all. For an
        // existing one a failed save leaves the window open and the model as it was. The empty
        // token means that closing the window does not cancel the save.
        if (m.Model->IsEditMode && !co_await m.Editing->SaveClanEmblemAsync(emblem, {})) co_return;
        // Written even if the window has closed meanwhile, since the server has accepted the
        // emblem by then.
        m.Model->Emblem = emblem;
        if (IsShown()) CloseWindow();
    }

    const Services m;
    ReactiveProperty<ClanEmblemParts> m_emblem;
};

}  // namespace

void UseClanEditEmblemWindow(Container& scene) {
    BindWindow<ClanEditEmblemWindowUILayer>(scene, "Clans/EditEmblem");
}

}  // namespace zarn::clans
