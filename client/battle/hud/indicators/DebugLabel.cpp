#include "client/app/config/FeatureToggles.h"
#include "client/app/shell/BuildUtils.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/logic/AICommandContext.h"
#include "client/battle/logic/BattleStartMode.h"
#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/data/SmallModels.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;

std::string DebugText() {
    const LogicTicksTime time = Context::LogicExecutor->TicksTime();
    std::string text =
        fmt::format("Tick: {}({})/{}\n", Context::CurrentTick(), Context::LogicExecutor->LogicTick(),
                    Context::Run.AICommandContext->Graphics().LogicExecutionInterval.LastTick);
    text += fmt::format("Logic Duration: avg {}ms, max {}ms ({}ms)\n", time.AvgLogicTime, time.MaxLogicTime,
                        time.MaxLogicTimeAll);
    if (BattleStartModeHelper::IsWithServer()) text += fmt::format("Ping: {}\n", TimeUtils::Ping().Value());
    if (const UIBattleAbstractLayout* const layout = Dispatcher().ActiveLayout())
        text += fmt::format("Current Layout: {}\n", layout->Name());
    return text;
}

/// Tells a tester how far the views, the logic and the server have come. It stands beside its label.
class UIBattleDebugLabel final : public Component {
 public:
    void Construct(std::shared_ptr<PersistentFeatureToggleRepository> featureToggle,
                   std::shared_ptr<PersistentDebugButtonsModel> debugModel) {
        m_isTester =
            debugModel->Enabled.Value() && (BuildUtils::BuildType != BuildTypeEnum::RELEASE ||
                                            featureToggle->IsFeatureEnabledSafe(CommonFeature::CHEATS));
    }

 private:
    void OnUpdate() override {
        // A sample battle has every feature, whoever plays it.
        if (!m_isTester || BuildUtils::IsEditor) return Object().SetActive(false);
        if (Context::BattleState() == BattleState::Run)
            Object().GetComponent<TextLabel>()->SetText(DebugText());
    }

    bool m_isTester = false;
};

const TemplateClass<UIBattleDebugLabel> kDebugLabel;

}  // namespace
}  // namespace zarn::view
