/*
 * Sets the look of the main screen's buttons: whether they can be pressed, their signs of news,
 * and their faction pictures. The layout button handles the common signs, and the
 * faction-dependent one adds an icon chosen from two remembered facts, the faction and whether
 * there is news. The shop button derives that news from its plates, so plates should be switched
 * through SetSlotNotify to keep the icon right.
 */
#include "client/meta/frame/buttons/MainButtons.h"

#include "platform/scene/TemplateFile.h"
#include "platform/ui/graphics/ShineEffect.h"

namespace zarn::frame {
namespace {

const TemplateClass<UIMainLayoutButton> kUIMainLayoutButton;
const TemplateClass<UIMainShopButton> kUIMainShopButton;
const TemplateClass<UIMainBattlePassButton> kUIMainBattlePassButton;
const TemplateClass<UIMainLeaguesButton> kUIMainLeaguesButton;

}  // namespace

void UIMainLayoutButton::SetButtonInteractive(bool isInteractive,
                                              LocalizationStringIds hintOnNonInteractive) const {
    GUIUtils::SetButtonInteractive(Button(), isInteractive, hintOnNonInteractive);
    // Parts are found by name, so a button may have several icons or texts, and they fade
    // together.
    for (const char* name : {"Icon", "Text"}) {
        for (Graphic* graphic : PartsNamed<Graphic>(*this, name))
            graphic->Color.A = isInteractive ? m_interactiveAlpha : m_notInteractiveAlpha;
    }
}

void UIMainLayoutButton::SetNotify(bool value) {
    for (SceneObject* notifier : PartsNamed<SceneObject>(*this, "Notifier")) notifier->SetActive(value);
    ShineEffect* const shiny = Object().GetComponentInChildren<ShineEffect>(Inactive::Include);
    if (!shiny) return;
    value ? shiny->Play() : shiny->Stop();
    // The factor is reset after playing as well as after stopping, so a stopped shine is not left
    // halfway.
    shiny->EffectFactor = 0;
}

void UIMainLayoutButton::DataParts(DataFields& data) {
    data("Location", Location);
    data("InteractiveAlpha", m_interactiveAlpha);
    data("NotInteractiveAlpha", m_notInteractiveAlpha);
}

void UIMainFactionDependentButton::SetNotify(bool value) {
    UIMainLayoutButton::SetNotify(value);
    // The flag must be stored before ShowSprite, which reads it to choose the icon.
    m_notificationIsActive = value;
    ShowSprite();
}

void UIMainFactionDependentButton::SetFactionSprite(FactionEnum faction) {
    // NONE leaves the last real faction in place, and with it the icon.
    if (faction != FactionEnum::NONE) m_faction = faction;
    ShowSprite();
}

void UIMainFactionDependentButton::ShowSprite() const {
    // News wins over the faction, but only where the button has an active sprite; otherwise the
    // faction's icon stays.
    m_icon->Sprite = m_notificationIsActive && m_activeSprite ? m_activeSprite : m_icon.Of(m_faction);
}

void UIMainFactionDependentButton::DataParts(DataFields& data) {
    UIMainLayoutButton::DataParts(data);
    data("Icon", m_icon);
    data("ActiveSprite", m_activeSprite);
}

void UIMainShopButton::SetActiveVisual(bool value) const {
    m_imageDisabledFunctionality->SetActive(!value);
    // The parent is switched rather than the plates, which keep their own state while the shop is
    // closed.
    m_plates->SetActive(value);
    m_text->Color = value ? m_colorMarkingEnabledFunctionality : m_colorMarkingDisabledFunctionality;
}

void UIMainShopButton::SetSlotNotify(UIMainButtonNotification& plate, bool value) {
    plate.SetActive(value);
    // The plate is switched first, then both are read: turning Free off while New is on keeps the
    // sign. Each plate's own state is asked, so the answer holds even under a hidden parent.
    SetNotify(m_free->Object().IsActiveSelf() || m_new->Object().IsActiveSelf());
}

void UIMainShopButton::DataParts(DataFields& data) {
    UIMainFactionDependentButton::DataParts(data);
    data("EnabledColor", m_colorMarkingEnabledFunctionality);
    data("DisabledColor", m_colorMarkingDisabledFunctionality);
}

void UIMainBattlePassButton::UpdateBattlePointsText(int currentPlayerPoint, int battlePassLimit) const {
    m_currentBattlePassPoints->SetText(fmt::format("{}/{}", currentPlayerPoint, battlePassLimit));
}

void UIMainBattlePassButton::SetAvailable(bool value) {
    Button().SetInteractive(value);
    m_currentBattlePassPoints->Object().SetActive(value);
    m_unavailablePanel->SetActive(!value);
    // Becoming available again does not bring the sign back; it has to be set anew.
    if (!value) SetNotify(false);
}

void UIMainLeaguesButton::ChangeFaction(FactionEnum faction) const {
    const auto* const background = m_backgrounds.Find(faction);
    // A faction without a background changes nothing at all, neither the rating nor the title.
    if (!background) return;
    m_background->Sprite = *background;
    m_ratingViewLocation->SetActive(faction != FactionEnum::NONE);
    UpdateTitle();
}

void UIMainLeaguesButton::DataParts(DataFields& data) { data("Backgrounds", m_backgrounds); }

}  // namespace zarn::frame
