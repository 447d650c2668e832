#pragma once
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/frame/CommonBackground.h"
#include "client/meta/frame/TopBar.h"

namespace zarn::frame {

struct MainSubSectionViewSettings {
    MainSubSectionViewElements ViewElements = MainSubSectionViewElements::FullTopBar;
    frame::ScreenBackground ScreenBackground = ScreenBackground::Main;
};

/// What a section takes as its first argument and hands on to its base.
struct SectionFrame {
    SectionFrame(std::shared_ptr<CommonBackgroundView> background,
                 std::shared_ptr<UIMainDefaultTopBar> topBar,
                 std::shared_ptr<PersistentSelectedFactionRepository> factions,
                 std::shared_ptr<UILayerStorage> storage, std::shared_ptr<ScreenDispatcher> screens)
        : Background(std::move(background)),
          TopBar(std::move(topBar)),
          Factions(std::move(factions)),
          Storage(std::move(storage)),
          Screens(screens) {}

    const std::shared_ptr<CommonBackgroundView> Background;
    const std::shared_ptr<UIMainDefaultTopBar> TopBar;
    const std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    const std::shared_ptr<UILayerStorage> Storage;
    const std::weak_ptr<ScreenDispatcher> Screens;  // which holds the open section
};

/// The base of the main scene's sections. It gives them the scenery, the top bar and the way back to the main
/// screen.
class MainSubSectionUILayer : public SectionUILayer, public IAsyncPreparable {
 public:
    /// A failure is only logged.
    Task<> PrepareAsync(CancellationToken token) final;
    void Back() override { GoToMainScreen(); }

 protected:
    MainSubSectionUILayer(std::shared_ptr<SectionFrame> frame, LocationType location,
                          MainSubSectionViewSettings viewSettings)
        : SectionUILayer(frame->Storage, location), Frame(std::move(frame)), m_viewSettings(viewSettings) {}

    virtual Task<> PrepareInternalAsync(CancellationToken) { co_return; }
    void GoToMainScreen() const;

    const std::shared_ptr<SectionFrame> Frame;

 private:
    void PrepareLayerToOpenInternal() final;
    void PrepareLayerToCloseInternal() final;
    void PrepareTopBar();
    bool Shows(MainSubSectionViewElements elements) const;

    const MainSubSectionViewSettings m_viewSettings;
};

}  // namespace zarn::frame
