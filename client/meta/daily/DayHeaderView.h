#pragma once
#include "platform/ui/View.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::daily {

/// "Day 3" above a reward, in gold for today. Template "Daily/Header".
class DayHeaderView final : public View {
 public:
    void Show(int day, bool isToday) const;

 private:
    Part<SceneObject> m_goldHeader{this, "Gold"}, m_normalHeader{this, "Normal"};
    Part<TextLabel> m_text{this, "Day"};
};

}  // namespace zarn::daily
