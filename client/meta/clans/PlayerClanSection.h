#pragma once
#include "client/meta/frame/MainSubSectionUILayer.h"

namespace zarn::clans {

/// Tells the row of tabs below the sections of the player's clan when one of them opens and closes.
class ClanBottomBarModel {
 public:
    Event<> ClanUILayerPreparedToOpen, ClanUILayerClosed;
};

/// The base of those sections.
class AbstractPlayerClanSubSectionUILayer : public frame::MainSubSectionUILayer {
 protected:
    AbstractPlayerClanSubSectionUILayer(std::shared_ptr<frame::SectionFrame> frame,
                                        std::shared_ptr<ClanBottomBarModel> bottomBar, LocationType location,
                                        frame::MainSubSectionViewSettings viewSettings)
        : MainSubSectionUILayer(std::move(frame), location, viewSettings),
          m_bottomBarModel(std::move(bottomBar)) {}

    void PrepareBottomBar() override { m_bottomBarModel->ClanUILayerPreparedToOpen.Raise(); }
    /// To be called last by those that override it.
    void CloseInternal() override { m_bottomBarModel->ClanUILayerClosed.Raise(); }

 private:
    const std::shared_ptr<ClanBottomBarModel> m_bottomBarModel;
};

}  // namespace zarn::clans
