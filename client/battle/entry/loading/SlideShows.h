#pragma once
#include <string>
#include <vector>

#include "platform/reactive/ReactiveProperty.h"
#include "platform/scene/SceneObject.h"
#include "shared/protocol/missions/MissionDescription.h"

// A mission may have slides, which cover the screen in place of the loading window while its battle loads.

namespace zarn {
class Container;
class DataFields;
}  // namespace zarn

namespace zarn::view {

/// StartShowing is what leads from Loaded to SlideShowInitialized; the rest follow in this order.
ENUM(SlideShowState, None, Loading, LoadFailed, Loaded, SlideShowInitialized, StartShowing,
     OpeningSlideShowed, RequiredSlidesShowed, ReadyToShowClosingSlide)

/// The one slide show that there can be. The loading service asks for it here, and whoever shows it answers
/// here. It outlives the scenes.
class CampaignSlideShowModel {
 public:
    Ref<zarn::MissionDescription> MissionDescription;

    IReadOnlyReactiveProperty<SlideShowState>& State() const { return m_state; }
    void SetSlideShowState(SlideShowState state) { m_state = state; }
    void Reset() { m_state = SlideShowState::None; }
    bool IsSlideShowLaunched() const;
    bool NeedActivateSlideShow() const;

    /// The parent of the slides; null until the first ones are loaded.
    Transform* Root() const { return m_root ? &m_root->GetTransform() : nullptr; }
    void SetRoot(Transform& root) { m_root = &root.Object(); }

 private:
    ReactiveProperty<SlideShowState> m_state;
    Live<SceneObject> m_root;
};

struct SlideShowData {
    int MissionId = 0;
    std::string CampaignSlideShow;  // its template
    /// It is then shown only where the server has switched slide shows on.
    bool HideUnderFeatureToggle = false;

    void DataParts(DataFields& data);
};

struct CampaignAllSlideShowsConfig {
    static constexpr const char* NAME = "CampaignAllSlideShowsConfig";

    std::vector<SlideShowData> SlideShows;
    // The names of the template for their root, and of the settings with their sounds.
    std::string SlideShowRootTemplate, SoundSceneSettings;
    /// With their music; they do not wait for it.
    std::string MusicBank;

    /// The mission's first entry; null for none.
    const SlideShowData* SlideShowIsAvailable(int missionId) const;
    /// Throws HVException where there is none.
    const std::string& GetSlideShow(int missionId) const;

    void DataParts(DataFields& data);
};

/// What shows the slides. Whoever asks for them is served by the loading service.
void UseSlideShows(Container& project);

}  // namespace zarn::view
