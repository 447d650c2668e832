#include "client/battle/markers/MarkersManager.h"

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/entities/BattleSettings.h"
#include "client/battle/hud/UIBattle.h"
#include "client/battle/logic/BattleSides.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/minimap/UIBattleMinimapRenderer.h"
#include "client/battle/stage/BattleStage.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {

namespace {

using Settings = BattleSettings;
using Ids = LocalizationStringIds;

const TemplateClass<MarkersManager> kMarkersManager;

constexpr Ids kTextByMarkerType[] = {Ids::MARKER_ATTACK, Ids::MARKER_MOVE_TO_POSITION,
                                     Ids::MARKER_DEFEND_POSITION, Ids::MARKER_DANGER,
                                     Ids::MARKER_NEED_RECONNAISSANCE};

UIBattleMarkerMessages& Messages() { return Hud().Widget<UIBattleMarkerMessages>(); }
bool IsShown(int sideId) {
    return sideId == Entities().OwnSide().Id || !Settings::IsOn(PrefKeysB::HideMarkers);
}

}  // namespace

void MarkersManager::Construct(std::shared_ptr<ClientRemoteParams> remoteParams) {
    using enum ClientRemoteParameters;
    m_numberMarkersOfSameType =
        remoteParams->GetValueInt(BattleLogic_NumberMarkersOfSameType, DEFAULT_MARKER_NUMBERS);
    m_displayNicknamesOnMarker =
        remoteParams->GetValueBool(BattleLogic_DisplayNicknamesOnMarker, DEFAULT_NICKNAME_VISIBILITY);
    m_lifeTimeDuration = std::chrono::milliseconds(
        remoteParams->GetValueInt(BattleLogic_MarkerLifeTime, DEFAULT_LIFE_TIME_DURATION));
}

void MarkersManager::OnCreated() { Settings::Toggled.Add(this, &MarkersManager::OnSettingToggled); }

void MarkersManager::OnSettingToggled(PrefKeysB key) {
    if (key == PrefKeysB::HideMarkers) UpdateMarkersView();
}

void MarkersManager::TryCreateMarker(int sideId, int markerTypeId, Point2I logicPoint) {
    const ClientBattleSide& side = Entities().Side(sideId);
    if (!BattleEntityUtils::IsAllySide(side)) return;
    if (markerTypeId < 0 || markerTypeId >= std::ssize(kTextByMarkerType)) {
        return HVLogger::Error("MarkersManager.TryCreateMarker:: Marker type ID out of range.",
                               {{CEParamNameI::MarkerTypeId, markerTypeId}});
    }
    const MarkerTypes type{markerTypeId};
    MakeRoomFor(sideId, type);

    const Vector3 position = BattleSurfaceUtils::GetPointOnSurfaceFast(
        BattleMap3DUtils::LogicPointToWorldPoint(logicPoint.X, logicPoint.Y));
    if (IsShown(sideId))
        Sounds().RaiseEventForMarkers(SoundEventType::MarkerActivate, markerTypeId, position);
    const std::string nickname = PlayerNameOf(sideId);
    const Color color = side.Appearance.MarkerNicknameColor;

    UIBattleMarkerMessage& message = Messages().CreateMessage();
    message.Initiate(nickname, Localized(kTextByMarkerType[markerTypeId]), color,
                     [position] { Stage().Camera.TranslateTo(position); });
    SceneObject& onMinimap = Hud().MinimapRenderer().CreateActionPoint("PlayerMarker", position);
    for (const SceneObject* view : {&message.Object(), &onMinimap})
        view->GetComponent<UIBattleMarkerView>()->SetType(type);

    const SceneObject& original = *BuiltInResources::Current().LoadTemplate("Hud/Markers/OnScreen");
    auto& onScreen =
        *SceneObject::Copy(original, {&Hud().UnitContextRoot()}).GetComponent<ScreenMarkerView>();
    onScreen.Initiate(nickname, m_displayNicknamesOnMarker, color, position, type);

    m_markers.push_back({sideId, type, &onScreen, &onMinimap, &message, GameTime() + m_lifeTimeDuration});
    UpdateMarkersView();
}

void MarkersManager::MakeRoomFor(int sideId, MarkerTypes type) {
    const auto isAlike = [=](const MarkerViewsData& marker) {
        return marker.SideId == sideId && marker.MarkerType == type && !marker.IsFading;
    };
    if (std::ranges::count_if(m_markers, isAlike) >= std::max(m_numberMarkersOfSameType, 1))
        Fade(*std::ranges::find_if(m_markers, isAlike));
}

void MarkersManager::Fade(MarkerViewsData& marker) {
    marker.ScreenMarkerView->StopAnim();
    marker.IsFading = true;
    marker.End = GameTime() + ScreenMarkerView::TIME_TO_DIE;
}

void MarkersManager::OnUpdate() {
    std::erase_if(m_markers, [](MarkerViewsData& marker) {
        if (GameTime() < marker.End) return false;
        if (!marker.IsFading) {
            Fade(marker);
            return false;
        }
        Messages().RemoveMessage(marker.MarkerMessage);
        marker.MarkerAction->Destroy();
        marker.ScreenMarkerView->Object().Destroy();
        return true;
    });
}

void MarkersManager::UpdateMarkersView() const {
    for (const MarkerViewsData& marker : m_markers) {
        const bool isShown = IsShown(marker.SideId);
        marker.MarkerAction->SetActive(isShown);
        marker.ScreenMarkerView->Object().SetActive(isShown);
        if (marker.MarkerMessage) marker.MarkerMessage->SetActive(isShown);
    }
    Messages().UpdateViewList();
}

}  // namespace zarn::view
