#include "client/battle/hud/UIBattle.h"

#include "client/battle/entities/BattleSettings.h"
#include "client/battle/entry/scene/BattleEvents.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/hud/HudForInput.h"
#include "client/battle/hud/Notices.h"
#include "client/battle/hud/UIBattleInfoMessage.h"
#include "client/battle/hud/ending/BattleEnding.h"
#include "client/battle/hud/world/WorldContextsController.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/minimap/UIBattleMinimapRenderer.h"
#include "client/gui/elements/UI.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/gui/windows/WindowDepth.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/SceneContainers.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::view {
namespace {

const TemplateClass<UIBattleContext> kContext;
Live<UIBattleContext> s_hud;

}  // namespace

bool IsFrameRateMeasured() {
    const auto& description = ClientBattleContext::Session.Description;
    if (!description || !description->Mission || !description->Mission->BattleType) return false;
    return description->Mission->BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::TEST_FPS;
}

UIBattleContext& Hud() { return *s_hud; }
GUIBattleSwitcher& UISwitcher() { return Hud().UISwitcher; }

void UIBattleContext::Construct() { s_hud = this; }

void UIBattleContext::OnCreated() {
    const bool isSpectator = ClientBattleContext::Session.IsSpectator;
    m_spectatorElementsRoot->SetActive(isSpectator);
    m_battleElementsRoot->SetActive(!isSpectator || BattleStartModeHelper::IsReplay());

    auto& safeArea = Object().AddComponent<SafeAreaRectTransformHandler>();
    safeArea.Construct(std::shared_ptr<IInterfaceSides>(std::make_shared<BattleSettings>()));
    safeArea.ConsidersSettings = true;
    safeArea.ResizingRectTransforms = {{.RectTransforms = {&*m_panels}}};
    BattleSettings::Toggled.Add(this, [&safeArea](PrefKeysB) { safeArea.RecalculateAllSafeAreas(); });
}

void UIBattleContext::Initiate() {
    for (UIElement* element : Object().GetComponentsInChildren<UIElement>(Inactive::Include)) {
        const std::optional<HudElement> role = EnumFromName<HudElement>(element->Object().Name);
        if (!role) continue;
        m_elements.try_emplace(*role, element);
        const bool isThereFromStart = role == HudElement::SpectatorIndicators ||
                                      (role == HudElement::CounterFPS && IsFrameRateMeasured());
        if (!isThereFromStart) element->Hide();
    }
    SetMiddleRaycastBlockerActive(false);
}

UIElement* UIBattleContext::Find(HudElement element) { return m_elements[element].Get(); }

UIBattleMinimapRenderer& UIBattleContext::MinimapRenderer() { return Widget<UIBattleMinimapRenderer>(); }
UIBattleInfoMessage& UIBattleContext::InfoMessage() const {
    return dynamic_cast<UIBattleInfoMessage&>(*m_infoMessage);
}
UIBattleInfoMessage& UIBattleContext::TutorialMessage() const {
    return dynamic_cast<UIBattleInfoMessage&>(*m_tutorialMessage);
}
UIBattleInfoMessage& UIBattleContext::DialogMessage() const {
    return dynamic_cast<UIBattleInfoMessage&>(*m_dialogMessage);
}

/// Elsewhere notices lie over every window, as an answer to what is done there. In a battle they would cover
/// the menu that the player reads.
class FeedBelowWindows {
 public:
    FeedBelowWindows() {
        constexpr int kBelowWindows = std::to_underlying(GUIManagedWindowDepth::Background) - 1;
        m_usualOrder = std::exchange(m_canvas->SortOrder, kBelowWindows);
    }
    ~FeedBelowWindows() {
        if (m_canvas) m_canvas->SortOrder = m_usualOrder;
    }

 private:
    const Live<Canvas> m_canvas = UI::InfoFeed().GetTransform().Parent()->Object().GetComponent<Canvas>();
    int m_usualOrder;
};

/// What serves the entities and the input, and has no place in the template.
struct UIBattle::Followers {
    FeedBelowWindows Feed;
    HudForInput Input;
    WorldContextsController WorldContexts;
    BattleUIEventHelper Notices;
    BattleEnding Ending;
};

UIBattle::UIBattle() {
    Container& services = *SceneContainers::Current().Of(ClientBattleContext::Screen->Object().GetScene());
    const Live original = BuiltInResources::Current().LoadTemplate("Hud/Battle");
    m_context = &CopyWithServices<UIBattleContext>(services, *original, &UI::Root());
    // Below all windows, but above the surface that takes the battlefield's pointers.
    m_context->GetTransform().SetSiblingIndex(UI::Root().FindChild("Battlefield") ? 1 : 0);
    m_context->Initiate();
    m_followers.reset(new Followers{.Ending = BattleEnding(*services.Resolve<BattleEventsRepository>())});
}

UIBattle::~UIBattle() {
    m_followers.reset();
    if (m_context) m_context->Object().DestroyNow();
}

}  // namespace zarn::view
