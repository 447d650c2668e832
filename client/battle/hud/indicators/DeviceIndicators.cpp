// What the HUD says of the device and its connection. Only templates name these.

#include "client/battle/logic/BattleStartMode.h"
#include "client/gui/elements/UIElement.h"
#include "core/time/TimeUtils.h"
#include "platform/device/DeviceFacts.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::view {
namespace {

/// The colour of a figure that is good below the first threshold, and bad from the second on.
struct Rating {
    int MediumThreshold = 0, BadThreshold = 0;
    Color Good, Medium, Bad;

    Color Of(int value) const { return value < MediumThreshold ? Good : value < BadThreshold ? Medium : Bad; }

    void DataParts(DataFields& data) {
        data("MediumThreshold", MediumThreshold);
        data("BadThreshold", BadThreshold);
        data("Good", Good);
        data("Medium", Medium);
        data("Bad", Bad);
    }
};

/// Stands beside its label. It is there only in battles with a server.
class UIBattlePingIndicatorView final : public Component {
 public:
    void DataParts(DataFields& data) { m_rating.DataParts(data); }

 private:
    void OnFirstFrame() override { Object().SetActive(BattleStartModeHelper::IsWithServer()); }

    void OnUpdate() override {
        TextLabel& label = *Object().GetComponent<TextLabel>();
        const int ping = TimeUtils::Ping().Value();
        label.SetText(fmt::format("PING: {}", ping));
        label.Color = m_rating.Of(ping);
    }

    Rating m_rating;
};

/// Its parts "Cell1", "Cell2"... each stand for a threshold of the charge.
class UIBattleBatteryIndicator final : public Component {
 public:
    void DataParts(DataFields& data) { data("Thresholds", m_thresholds); }

 private:
    void OnUpdate() override {
        constexpr Seconds kInterval{60};
        const Seconds now = GameTime();
        if (now < m_nextUpdate) return;
        m_nextUpdate = now + kInterval;

        const float level = BatteryLevel();
        if (level < 0) return Object().SetActive(false);
        for (int index = 0; SceneObject * cell : PartsNamed<SceneObject>(*this, "Cell"))
            cell->SetActive(level > m_thresholds.at(index++));
    }

    std::vector<float> m_thresholds;
    Seconds m_nextUpdate{0};
};

class UICounterFPS final : public UIElement {
 private:
    void OnUpdate() override {
        constexpr Seconds kUpdateInterval{0.5};
        constexpr int kLeastGood = 21, kLeastMedium = 10;
        ++m_frameCount;
        if ((m_accumTime += FrameLoop::Current().Delta(FrameClock::Unscaled)) < kUpdateInterval) return;

        const int fps = std::lrint(std::exchange(m_frameCount, 0) / std::exchange(m_accumTime, {}).count());
        m_labelValue->SetText(fmt::format("FPS: {}", fps));
        m_labelValue->Color = ThemeValue<Color>(fps >= kLeastGood     ? "Good"
                                                : fps >= kLeastMedium ? "Yellow"
                                                                      : "Bad");
    }

    Part<TextLabel> m_labelValue{this, "Value"};
    int m_frameCount = 0;
    Seconds m_accumTime{0};
};

const TemplateClass<UIBattlePingIndicatorView> kPingIndicator;
const TemplateClass<UIBattleBatteryIndicator> kBatteryIndicator;
const TemplateClass<UICounterFPS> kCounterFps;

}  // namespace
}  // namespace zarn::view
