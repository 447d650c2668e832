#include "client/battle/entry/loading/SlideShows.h"

#include "client/app/ParamNames.h"
#include "core/logging/HVException.h"
#include "platform/scene/DataFields.h"

namespace zarn::view {

bool CampaignSlideShowModel::IsSlideShowLaunched() const {
    return m_state.Value() != SlideShowState::None && m_state.Value() != SlideShowState::LoadFailed;
}

bool CampaignSlideShowModel::NeedActivateSlideShow() const {
    return m_state.Value() == SlideShowState::Loading || m_state.Value() == SlideShowState::Loaded;
}

void SlideShowData::DataParts(DataFields& data) {
    data("MissionId", MissionId);
    data("CampaignSlideShow", CampaignSlideShow);
    data("HideUnderFeatureToggle", HideUnderFeatureToggle);
}

const SlideShowData* CampaignAllSlideShowsConfig::SlideShowIsAvailable(int missionId) const {
    const auto found = std::ranges::find(SlideShows, missionId, &SlideShowData::MissionId);
    return found == SlideShows.end() ? nullptr : &*found;
}

const std::string& CampaignAllSlideShowsConfig::GetSlideShow(int missionId) const {
    if (const SlideShowData* const entry = SlideShowIsAvailable(missionId)) return entry->CampaignSlideShow;
    throw HVException("CampaignAllSlideShowsConfig::GetSlideShow::Can't find slide show by missionId",
                      {{CEParamNameI::MissionId, missionId}});
}

void CampaignAllSlideShowsConfig::DataParts(DataFields& data) {
    data("SlideShows", SlideShows);
    data("SlideShowRootTemplate", SlideShowRootTemplate);
    data("SoundSceneSettings", SoundSceneSettings);
    data("MusicBank", MusicBank);
}

}  // namespace zarn::view
