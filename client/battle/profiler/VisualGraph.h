#pragma once
#include <deque>

#include "platform/ui/graphics/Graphic.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// The latest samples of a counter, each coloured by the thresholds that it passes.
class VisualGraph final : public Graphic {
 public:
    int Resolution = 120;  // how many samples it keeps
    float GoodThreshold = 0, CautionThreshold = 0;

    void AddValue(float value);
    /// The value at the top. It jumps to a new peak, and sinks by one a sample once that is out of sight.
    float HighestValue() const { return m_highestValue; }

    /// Of the samples that it keeps.
    float Average() const { return m_average; }
    void UpdateColors(zarn::Color good, zarn::Color caution, zarn::Color critical);

    void Draw(Painter& painter) override;
    void DataParts(DataFields& data);

 private:
    zarn::Color ColorOf(float value) const;

    std::deque<float> m_values;  // the oldest first
    float m_highestValue = 0, m_average = 0;
    zarn::Color m_goodColor, m_cautionColor, m_criticalColor;
};

}  // namespace zarn::view
