#pragma once
#include <optional>

#include "client/gui/elements/UIElement.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {

ENUM(PopupDialogType, Green, Red, Orange, Blue)

/// A notice with a coloured header that goes by itself. A new one takes the place of the one before. Template
/// "Dialogs/Popup".
class UIBattlePopupDialog final : public UIDialog {
 public:
    /// With the timer it stays, counting down, until the battle starts.
    void Show(const std::string& headerText, const std::string& text, bool withTimer,
              PopupDialogType dialogType);
    void Show(int headerId, int stringId, bool withTimer);

    /// For what is said before the start is appointed; only the last one is kept.
    void SaveDataShow(int headerId, int stringId) { m_saveData = {headerId, stringId}; }
    bool TrySavedShow();

    void DataParts(DataFields& data);

 private:
    struct SaveData {
        int HeaderId, StringId;
    };
    struct Style {
        Color Background, Title, Content;
        void DataParts(DataFields& data);
    };

    using UIDialog::Show;
    Routine Present(bool withTimer);

    Part<CanvasGroup> m_fader{this, "Notice"};
    Part<Image> m_headerBackground{this, "Header"};
    Part<TextLabel> m_headerLabel{this, "Title"}, m_contentLabel{this, "Text"}, m_labelTimer{this, "Timer"};
    Map<PopupDialogType, Style> m_styles;
    Seconds m_fadeDuration{0.3};
    std::optional<SaveData> m_saveData;
};

}  // namespace zarn::view
