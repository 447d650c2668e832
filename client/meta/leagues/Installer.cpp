#include "client/meta/leagues/Installer.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/meta/leagues/ScrollPreviewWindow.h"
#include "client/meta/leagues/TransferWindow.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"

namespace zarn::leagues {
namespace {

/// Tells the analytics when the player stands in a higher division than at the start of the scene.
class DivisionChangeAnalyticsEventSender final : public IInitializable, public DisposableWithCts {
 public:
    DivisionChangeAnalyticsEventSender(std::shared_ptr<AnalyticsAdaptersMediator> analytics,
                                       std::shared_ptr<PersistentLeaguesRepository> leagues)
        : m_analytics(std::move(analytics)), m_leagues(std::move(leagues)) {}

    void Initialize() override {
        Follow(m_leagues->LightDivisionInfo());
        Follow(m_leagues->DarkDivisionInfo());
    }

 private:
    using Info = PersistentLeaguesRepository::Info;

    void Follow(IReadOnlyReactiveProperty<Info>& current) {
        Subscriptions += current.Subscribe([this, first = current.Value()](const Info& info) {
            if (first && info->Division->Rating > first->Division->Rating)
                m_analytics->SendCustomEvent(AnalyticsEventType::System_6_Initialization_Division_Up);
        });
    }

    const std::shared_ptr<AnalyticsAdaptersMediator> m_analytics;
    const std::shared_ptr<PersistentLeaguesRepository> m_leagues;
};

}  // namespace

void UseLeagues(Container& scene, const frame::UIMainContext& context) {
    const auto features = scene.Resolve<PersistentFeatureToggleRepository>();
    if (features->IsFeatureEnabledSafe(CommonFeature::NEW_LEAGUES_PROGRESS)) {
        UseRatingTrack(scene, context);
    } else {
        UseDivisions(scene, context);
    }
    UseMainScreenButton(scene);
}

void UseDivisions(Container& scene, const frame::UIMainContext& context) {
    UseLeaguesSection(scene, context);
    UseTransferWindow(scene);
    UseScrollPreviewWindow(scene);
    scene.BindInterfacesTo<DivisionChangeAnalyticsEventSender>();
}

}  // namespace zarn::leagues
