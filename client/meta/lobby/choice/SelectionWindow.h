/*
 * Shows a grid of options and gives back the number of the one confirmed. A caller fills a
 * Selection and awaits SelectAsync; OnAsking then draws the items and subscribes to their buttons.
 * A tap merely moves `m_selected` and redraws, and the choice counts once Confirm is pressed.
 * Callers keep a list in the order of their options, as the number is all they get.
 */
#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/AskingWindowLayer.h"
#include "client/gui/lists/FillRow.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::lobby {

// Callers also fill this by position, so the order of the fields matters.
struct SelectionOption {
    std::function<std::string()> Name;  // in the language of the moment
    std::shared_ptr<const Sprite> Picture = nullptr;
    bool IsArena = false;
};

/// As many players as fight on each side.
std::shared_ptr<const Sprite> PictureOfMode(MissionPlayersConfigEnum players);

/// What the player chooses from.
struct Selection {
    LocalizationStringIds Title;
    std::vector<SelectionOption> Options;
    // An index into `Options`. The default 0 means that the first option is marked and can be
    // confirmed at once.
    int Selected = 0;
};

class SelectionItemView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Choose"};

    void Fill(const SelectionOption& option, bool isSelected) const;

 private:
    Part<Image> m_picture{this, "Picture"};
    Part<TextLabel> m_name{this, "Name"};
    Part<SceneObject> m_selected{this, "Selected"}, m_arena{this, "Arena"};
};

class SelectionWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Title{this, "Title"};
    Part<ScrollView> List{this, "List"};
    Part<UIButton> Confirm{this, "Confirm"};
    // One for each option and in the same order, as OnAsking finds an option's button by its
    // index.
    std::vector<Live<SelectionItemView>> Items;
};

/// A grid of options, of which the player confirms one. The windows of modes and of maps look alike.
template <LocationType kLocation, GUIManagedWindowDepth kDepth>
class SelectionWindow final : public AskingWindowLayer<SelectionWindowView, Selection> {
 public:
    // Location and depth are all that sets the windows of modes and maps apart.
    explicit SelectionWindow(const Needs& needs)
        : AskingWindowLayer(needs, {.Location = kLocation,
                                    .Depth = kDepth,
                                    .CanBeDiscarded = true,
                                    .DeactivateOtherWindows = false,
                                    .BlurBackground = true}) {}

    /// The number of the option; none where the player has closed the window.
    Task<std::optional<int>> SelectAsync(Selection selection, CancellationToken token) {
        // The window does not open for an empty list. Otherwise Confirm would return 0, and the
        // callers would index an empty list with it.
        if (selection.Options.empty()) co_return std::nullopt;
        const auto result = co_await AskAsync(std::move(selection), std::move(token));
        // Read after the wait, so it holds the last option tapped, or the one selected at the
        // start if none was.
        co_return result == UIDialogWindowResult::Ok ? std::optional(m_selected) : std::nullopt;
    }

 private:
    void OnAsking(SelectionWindowView& view, const Selection& selection) override {
        // Set before Refresh, which marks the item whose number equals it.
        m_selected = selection.Selected;
        SetLocalizedText(*view.Title, selection.Title);
        // Makes the items that the loop below subscribes to, so it cannot come later.
        Refresh(view, selection);
        // The view may still be scrolled from an earlier selection.
        view.List->SetScrolled(Vector2(0));
        WhileOpen += view.Confirm->OnSinglePressEvent.Subscribe([this] { Accept(); });
        for (int i = 0; i < std::ssize(selection.Options); ++i) {
            // `i` is copied, but the view and the selection are held by reference and must outlive
            // the subscription.
            WhileOpen += view.Items[i]->Button->OnSinglePressEvent.Subscribe([this, &view, &selection, i] {
                m_selected = i;
                Refresh(view, selection);
            });
        }
    }
    void Refresh(SelectionWindowView& view, const Selection& selection) const {
        // FillRow passes the option without its number, so it is counted here. With `m_selected` 2
        // the third item is marked.
        int index = 0;
        FillRow("Lobby/Option", selection.Options, view.Items, view.List->Content(),
                [&](const SelectionOption& option, SelectionItemView& item) {
                    item.Fill(option, index++ == m_selected);
                });
    }

    // One value for the whole window, so it serves one question at a time.
    int m_selected = 0;
};

using ModeSelectionWindow =
    SelectionWindow<LocationType::LobbyModeSelection, GUIManagedWindowDepth::ImportantWindow>;
using MapSelectionWindow =
    SelectionWindow<LocationType::LobbyMapSelection, GUIManagedWindowDepth::CommonWindow>;

}  // namespace zarn::lobby
