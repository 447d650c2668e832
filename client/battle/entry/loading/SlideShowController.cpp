#include "client/battle/entry/loading/SlideShowView.h"
#include "client/battle/entry/loading/SlideShows.h"
#include "client/sound/SoundBanks.h"
#include "client/sound/SoundData.h"
#include "client/sound/SoundSystem.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/Period.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn::view {
namespace {

/// Loads the slides that are asked for, and turns what happens to them into the states that others wait for.
class CampaignSlideShowController final : public IInitializable, public DisposableWithCts {
    using enum SlideShowState;

 public:
    struct Needs {
        std::shared_ptr<CampaignAllSlideShowsConfig> Config;
        std::shared_ptr<CampaignSlideShowModel> Model;
        std::shared_ptr<ISoundSystem> Sounds;
        std::shared_ptr<AudioEngineAssetCatalogBankLoader> Banks;
    };

    explicit CampaignSlideShowController(Needs needs) : m(std::move(needs)) {}

    void Initialize() override {
        Subscriptions += m.Model->State().Subscribe([this](SlideShowState state) { OnStateChange(state); });
    }

 private:
    void DisposeInternal() override { TakeDown(); }

    void OnStateChange(SlideShowState state) {
        if (state == Loading) TaskUtils::HVForget(LoadSlideShowAsync(Cts.Token()));
        if (state == LoadFailed) UnloadSlideShow();
        if (state == StartShowing && m_view) m_view->Show();
        // Without a closing slide, or before there are any, nothing would ever take them away.
        if (state == ReadyToShowClosingSlide && !(m_view && m_view->ShowClosingSlide())) UnloadSlideShow();
    }

    Task<> LoadSlideShowAsync(CancellationToken token) {
        try {
            const std::string& name = m.Config->GetSlideShow(m.Model->MissionDescription->Id);
            if (!m.Config->SoundSceneSettings.empty())
                co_await m.Sounds->ReinitializeSoundSystemAsync(
                    BuiltInResources::Current().Load<SoundsSceneSettings>(m.Config->SoundSceneSettings));
            token.ThrowIfCancellationRequested();
            if (m.Model->State().Value() != Loading) co_return;  // it is no longer wanted
            InstantiateSlideShowView(name);
            m.Model->SetSlideShowState(Loaded);
        } catch (const OperationCanceledException&) {
        } catch (const std::exception&) {
            HVLogger::Exception("CampaignSlideShowController::LoadSlideShowAsync", std::current_exception());
            m.Model->SetSlideShowState(LoadFailed);
        }
    }

    void InstantiateSlideShowView(const std::string& name) {
        m_view = Copy(name, &Root()).GetComponent<CampaignSlideShowView>();
        if (!m.Config->MusicBank.empty()) m_musicBanks = {m.Config->MusicBank};
        m.Banks->LoadBanks(m_musicBanks, /*preloadSamples=*/true);
        m_whileThere.BeginAnew();
        const auto become = [this](Event<>& event, SlideShowState state, bool canSkip) {
            m_whileThere += event.Subscribe([this, state, canSkip] {
                m_view->SetSkipButtonInteractive(canSkip);
                // The closing slide leaves out what has not been shown.
                if (m.Model->State().Value() != ReadyToShowClosingSlide) m.Model->SetSlideShowState(state);
            });
        };
        become(m_view->SlideShowInitialized, SlideShowInitialized, false);
        become(m_view->OpeningSlideShowed, OpeningSlideShowed, true);
        become(m_view->RequiredSlidesShowed, RequiredSlidesShowed, false);
        m_whileThere += m_view->ClosingSlideShowed.Subscribe([this] { UnloadSlideShow(); });
    }

    /// It stays when scenes come and go.
    Transform& Root() const {
        if (!m.Model->Root()) {
            SceneObject& root = Copy(m.Config->SlideShowRootTemplate, nullptr);
            root.SetActive(true);
            root.SurviveSceneLoads();
            m.Model->SetRoot(root.GetTransform());
        }
        return *m.Model->Root();
    }

    /// Not active yet.
    static SceneObject& Copy(const std::string& name, Transform* parent) {
        const SceneObject* const original = BuiltInResources::Current().LoadTemplate(name);
        if (!original)
            throw HVException("A slide show has no template", {{CEParamNameS::TemplateName, name}});
        return SceneObject::Copy(*original, {.Parent = parent});
    }

    /// What ends with the view no longer counts as shown.
    void TakeDown() {
        m_whileThere.End();
        if (CampaignSlideShowView* const view = std::exchange(m_view, nullptr).Get())
            view->Object().Destroy();
        m.Banks->UnloadBanks(std::exchange(m_musicBanks, {}));
    }
    void UnloadSlideShow() {
        TakeDown();
        m.Sounds->RemoveAdditiveAudioEngineSystem();
        m.Model->Reset();
    }

    const Needs m;
    Live<CampaignSlideShowView> m_view;
    BankReferences m_musicBanks;
    Period m_whileThere;
};

}  // namespace

void UseSlideShows(Container& project) { project.BindInterfacesTo<CampaignSlideShowController>(); }

}  // namespace zarn::view
