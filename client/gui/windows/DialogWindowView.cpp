#include "client/gui/windows/DialogWindowView.h"

#include "client/gui/elements/UIButton.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/scene/EngineUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/Image.h"

namespace zarn {
namespace {

struct DialogButtonVisualsConfig {
    static constexpr const char* FILE_PATH = "dialog_button_visuals_config";

    Map<ButtonColorEnum, std::shared_ptr<const Sprite>> ButtonBackgroundsByEnum;
    Map<ButtonIconEnum, std::shared_ptr<const Sprite>> ButtonIconsByEnum;

    void DataParts(DataFields& data) {
        data("ButtonBackgroundsByEnum", ButtonBackgroundsByEnum);
        data("ButtonIconsByEnum", ButtonIconsByEnum);
    }
};

/// Stands beside the UIButton and its image.
class DialogButtonView final : public UIElement {
 public:
    void Initialize(DialogButton buttonInfo) {
        m_buttonText->SetText(buttonInfo.Caption.Resolve());
        m_clicked = std::move(buttonInfo.Clicked);
        UIButton& button = *Live(Object().GetComponent<UIButton>());
        button.IgnoresBlocks = true;
        button.OnSinglePressEvent.Add(this, &DialogButtonView::OnClicked);

        const auto visuals =
            BuiltInResources::Current().Load<DialogButtonVisualsConfig>(DialogButtonVisualsConfig::FILE_PATH);
        if (!visuals) return;
        if (const auto* icon = visuals->ButtonIconsByEnum.Find(buttonInfo.Icon)) ShowIcon(*icon);
        if (const auto* background = visuals->ButtonBackgroundsByEnum.Find(buttonInfo.BackgroundColor)) {
            Live(Object().GetComponent<Image>())->Sprite = *background;
        }
    }

 private:
    void ShowIcon(std::shared_ptr<const Sprite> icon) const {
        m_buttonIcon->Sprite = std::move(icon);
        m_buttonIcon->Object().SetActive(true);
        RectTransform& text = RectOf(*m_buttonText);
        text.SetOffsets({RectOf(*m_buttonIcon).OffsetMax().x, text.OffsetMin().y}, text.OffsetMax());
    }
    void OnClicked() {
        const auto self = shared_from_this();  // the next dialog destroys this button
        if (m_clicked) m_clicked();
    }

    Part<TextLabel> m_buttonText{this, "Text"};
    Part<Image> m_buttonIcon{this, "Icon"};
    std::function<void()> m_clicked;
};

const TemplateClass<DialogButtonView> kDialogButtonView;
const TemplateClass<DialogWindowView> kDialogWindowView;

void ShowText(TextLabel& label, std::string_view text) {
    label.SetText(text);
    label.Object().SetActive(true);
}

}  // namespace

void DialogWindowView::DataParts(DataFields& data) { data("ButtonTemplate", m_buttonTemplate); }

WindowTraits DialogWindowView::Traits() const {
    return {.Location = LocationType::DialogWindow,
            .Depth = m_currentDepth,
            .DeactivateOtherWindows = true,
            .BlurBackground = true};
}

void DialogWindowView::ResetAllElements() const {
    EngineUtils::DisableChildrenOfObject(m_verticalLayoutGroup->GetTransform());
    for (SceneObject* button : EngineUtils::GetChildrenSceneObjects(*m_buttonsGroupRect))
        button->DestroyNow();
}

void DialogWindowView::AddHeaderWithSeparator(std::string_view header) const {
    ShowText(*m_headerText, header);
    m_separator->SetActive(true);
}

void DialogWindowView::AddErrorId(std::string_view id) const {
    const std::optional<std::string> label =
        Localization::Instance().TryGetString(LocalizationStringIds::ERROR_CODE);
    ShowText(*m_codeErrorText, fmt::format("{}: {}", label.value_or(CODE_ERROR_TEXT), id));
}

void DialogWindowView::AddMessage(std::string_view message) const { ShowText(*m_messageText, message); }

void DialogWindowView::AddNotice(std::string_view notice) const {
    ShowText(*m_noticeText, notice);
    m_verticalLayoutGroup->Recalculate();
}

void DialogWindowView::AddButton(DialogButton buttonInfo) const {
    if (m_buttonsGroupRect->FindChild(buttonInfo.SceneObjectName)) {
        throw ArgumentException("The dialog has a button '" + buttonInfo.SceneObjectName + "' already");
    }
    SceneObject& button = SceneObject::Copy(*m_buttonTemplate, {.Parent = m_buttonsGroupRect.Get()});
    button.Name = buttonInfo.SceneObjectName;
    Live(button.GetComponent<DialogButtonView>())->Initialize(std::move(buttonInfo));
}

void DialogWindowView::ShowDialogWindow(GUIManagedWindowDepth depth) {
    m_currentDepth = depth;
    m_shown = WindowManager->WindowShow(*this, depth);
}

void DialogWindowView::CloseWindowIfActive() {
    if (const WindowHandlePtr shown = std::exchange(m_shown, nullptr)) WindowManager->WindowClose(shown);
}

void DialogWindowView::OnWindowActivate(const WindowHandlePtr& handle) {
    UIManagedWindowBehaviour::OnWindowActivate(handle);
    m_buttonsGroupRect->Object().SetActive(true);
    m_verticalLayoutGroup->Recalculate();
    Show();
}

void DialogWindowView::OnWindowDeactivate(const WindowHandlePtr& handle) {
    UIManagedWindowBehaviour::OnWindowDeactivate(handle);
    Hide();
}

void DialogWindowView::OnWindowClose(const WindowHandlePtr& handle) {
    UIManagedWindowBehaviour::OnWindowClose(handle);
    Hide();
    m_shown = nullptr;
    Closed.Raise();
}

}  // namespace zarn
