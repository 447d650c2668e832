#pragma once
#include "client/battle/entry/handover/BattleHandOver.h"
#include "platform/tasks/Task.h"

namespace zarn::view {

/// Every battle is entered through it. This class switches the scenes at once; where missions have slide
/// shows, one that derives from it and waits for them is bound in its place.
class IBattleLoadingService {
 public:
    virtual ~IBattleLoadingService() = default;

    virtual bool NeedToLaunchSlideShow(const MissionDescription*) const { return false; }
    /// Ends when the slide show is there or has failed.
    virtual Task<> TryLaunchSlideShowAsync(Ref<MissionDescription>) { co_return; }
    /// While it is, no loading window is shown.
    virtual bool IsSlideShowLaunched() const { return false; }
    virtual void UnloadSlideShow() {}

    virtual Task<> LaunchBattleLoadingSceneAsync(ToBattleData toBattleData);
    virtual Task<> LaunchBattleSceneAsync();
};

using BattleLoadingService = IBattleLoadingService;

}  // namespace zarn::view
