#include "client/battle/markers/UIBattleMarkerMessages.h"

#include "client/gui/elements/CanvasGroupOf.h"
#include "client/layout/ManualLayout.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"
#include "platform/ui/text/TextTags.h"

namespace zarn::view {

namespace {

const TemplateClass<UIBattleMarkerMessage> kMessage;
const TemplateClass<UIBattleMarkerMessages> kMessages;

}  // namespace

void UIBattleMarkerMessage::Initiate(std::string_view nickname, std::string_view message, Color nicknameColor,
                                     std::function<void()> onClick) {
    m_textName->SetText(nickname.empty() ? "" : EscapeTags(nickname) + ": ");
    m_textName->Color = nicknameColor;
    m_textMessage->SetText(std::string(message));
    RecalculateLayoutsAround(m_textMessage->Object());
    m_messageClicked = std::move(onClick);
    Object().GetComponent<UIButton>()->OnSinglePressEvent.Add(this, &UIBattleMarkerMessage::OnClick);
}

void UIBattleMarkerMessages::DataParts(DataFields& data) {
    data("MessageLimit", m_messageLimit);
    data("AnimDuration", m_animDuration);
    data("Height", m_height);
    data("Space", m_space);
}

UIBattleMarkerMessage& UIBattleMarkerMessages::CreateMessage() {
    const SceneObject& original = *BuiltInResources::Current().LoadTemplate("Hud/Markers/Message");
    UIBattleMarkerMessage& message =
        *SceneObject::Copy(original, {&GetTransform()}).GetComponent<UIBattleMarkerMessage>();
    m_items.insert(m_items.begin(), &message);

    RectTransform& rect = RectOf(message);
    rect.SetAnchoredPosition({-rect.Size().x, 0});
    CanvasGroupOf(message).Alpha = 0;
    MoveAnchoredTo(rect, Axis::X, 0, m_animDuration, {.Ease = Ease::OutBack});
    FadeTo(CanvasGroupOf(message), 1, m_animDuration);
    return message;
}

void UIBattleMarkerMessages::RemoveMessage(const Live<UIBattleMarkerMessage>& message) {
    if (!message || std::erase(m_items, message) == 0) return;
    RectTransform& rect = RectOf(*message);
    MoveAnchoredTo(rect, Axis::X, -rect.Size().x, m_animDuration);
    FadeTo(CanvasGroupOf(*message), 0, m_animDuration,
           {.OnComplete = [message] { message->Object().Destroy(); }});
}

void UIBattleMarkerMessages::UpdateViewList() {
    int slot = 0;
    for (const Live<UIBattleMarkerMessage>& message : std::vector(m_items)) {
        if (!message->Object().IsActiveSelf()) continue;
        if (slot == m_messageLimit) {
            RemoveMessage(message);
        } else {
            MoveAnchoredTo(RectOf(*message), Axis::Y, -slot++ * (m_height + m_space), m_animDuration);
        }
    }
}

}  // namespace zarn::view
