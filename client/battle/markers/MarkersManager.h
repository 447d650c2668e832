#pragma once

#include <list>

#include "client/battle/markers/MarkerViews.h"
#include "client/battle/markers/UIBattleMarkerMessages.h"
#include "core/geometry/Points.h"

namespace zarn {
class ClientRemoteParams;
enum class PrefKeysB : int;
}  // namespace zarn

namespace zarn::view {

/// The markers with which allies point each other to places. Each shows on the battlefield, on the minimap
/// and as a message, until its time is up or its side puts too many of its type. It is a part of the HUD.
class MarkersManager final : public Component {
 public:
    static constexpr int DEFAULT_MARKER_NUMBERS = 1, DEFAULT_LIFE_TIME_DURATION = 10'000;
    static constexpr bool DEFAULT_NICKNAME_VISIBILITY = false;

    void Construct(std::shared_ptr<ClientRemoteParams> remoteParams);
    void TryCreateMarker(int sideId, int markerTypeId, Point2I logicPoint);

 private:
    struct MarkerViewsData {
        int SideId;
        MarkerTypes MarkerType;
        Live<view::ScreenMarkerView> ScreenMarkerView;
        Live<SceneObject> MarkerAction;  // on the minimap
        Live<UIBattleMarkerMessage> MarkerMessage;
        Seconds End;  // of its life, and then of its fading
        bool IsFading = false;
    };

    void OnCreated() override;
    void OnUpdate() override;
    void OnSettingToggled(PrefKeysB key);
    void MakeRoomFor(int sideId, MarkerTypes type);
    void UpdateMarkersView() const;
    static void Fade(MarkerViewsData& marker);

    int m_numberMarkersOfSameType = 0;
    bool m_displayNicknamesOnMarker = false;
    Seconds m_lifeTimeDuration{0};
    std::list<MarkerViewsData> m_markers;  // the oldest first
};

}  // namespace zarn::view
