/*
 * Gives the rest of the interface its way to the canvas of the current scene, to the parts under
 * it and to points on it. The static accessors go through Current, which finds the object even
 * before it has become the instance. World points are turned into screen points first and then
 * into points of the root. The feed of notices is copied from a template on awakening, whereas the
 * hint is looked up when first asked for.
 */
#include "client/gui/elements/UI.h"

#include "client/gui/elements/UIHintRich.h"
#include "client/gui/widgets/UIInfoFeed.h"
#include "client/layout/ScreenFitting.h"
#include "core/scene/EngineUtils.h"
#include "platform/physics/Collider.h"
#include "platform/render/Camera.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn {
namespace {

const TemplateClass<UI> kUI;

}  // namespace

UI& UI::Create() {
    return *EngineUtils::InstantiateTemplateFromResourcesUnsafe("Common/UI", nullptr).GetComponent<UI>();
}

/// A scene binds its services before its objects are created, and so before this one is the instance.
UI& UI::Current() {
    if (Instance()) return *Instance();
    const std::vector<UI*> waiting = Scenes::Current().Active().GetComponents<UI>(Inactive::Include);
    return *Live(waiting.empty() ? nullptr : waiting.front());
}

void UI::DataParts(DataFields& data) { data("InfoFeedTemplate", m_infoFeedTemplate); }

RectTransform& UI::Child(std::string_view name) const {
    return RectOf(*Live(FindAround(GetTransform(), name)));
}

void UI::OnSingletonAwake() {
    // Without a template m_infoFeed stays empty.
    if (!m_infoFeedTemplate) return;
    const SceneObject* customRoot = FindAround(GetTransform(), "InfoFeedRoot");
    // A scene may name its own place for the feed; otherwise it goes under the root.
    Transform& parent = customRoot ? customRoot->GetTransform() : Root();
    m_infoFeed = SceneObject::Copy(*m_infoFeedTemplate, {.Parent = &parent}).GetComponent<UIInfoFeed>();
}

void UI::OnSingletonStart() {
    // SetRootCanvasEnabled may have prepared the scaler before this runs.
    if (!CanvasScaler().IsReady()) CanvasScaler().Prepare();
}

Canvas& UI::Canvas() { return *Live(Current().Object().GetComponent<zarn::Canvas>()); }

TabletCanvasScaler& UI::CanvasScaler() {
    return *Live(Current().Object().GetComponent<TabletCanvasScaler>());
}

UIInfoFeed& UI::InfoFeed() { return *Current().m_infoFeed; }

UIHintRich* UI::HintRich() {
    UI& ui = Current();
    // The hint is kept once found, and looked for again if it has been destroyed. Inactive ones
    // count too, since a hint that is not showing may be switched off.
    if (!ui.m_richHint) {
        const std::vector<UIHintRich*> hints =
            ui.Object().GetScene().GetComponents<UIHintRich>(Inactive::Include);
        if (!hints.empty()) ui.m_richHint = hints.front();
    }
    return ui.m_richHint.Get();
}

Vector2 UI::ScreenToUI(const RectTransform& rect, Vector2 screenPosition) {
    return zarn::Canvas::ScreenToLocal(rect, screenPosition);
}

Vector2 UI::WorldToUI(const Camera& worldCamera, Vector3 worldPosition) {
    return ScreenToUI(Vector2(worldCamera.WorldToScreenPoint(worldPosition)));
}

Vector2 UI::GetContextMenuPosition(const Camera& worldCamera, const Collider& collider) {
    // Extents are half sizes, so twice their height is the full one: with 1.5 the point lies 3
    // units above the object's position. That is over the head where the position is at the feet.
    return WorldToUI(worldCamera,
                     collider.GetTransform().Position() + kUp * (2 * collider.WorldBounds().Extents.y));
}

void UI::SetRootCanvasEnabled(bool enabled) {
    // Tested here because CanvasScaler and Canvas would throw in a scene that has none.
    if (!Instance()) return;
    // Read before Prepare, which may change the answer. A call to switch off that comes before the
    // scaler is ready prepares it and leaves the canvas as it is.
    const bool wasReady = CanvasScaler().IsReady();
    if (!wasReady) CanvasScaler().Prepare();
    if (wasReady || enabled) Canvas().SetEnabled(enabled);
}

}  // namespace zarn
