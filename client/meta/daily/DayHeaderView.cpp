#include "client/meta/daily/DayHeaderView.h"

#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::daily {
namespace {

const TemplateClass<DayHeaderView> kDayHeaderView;

}  // namespace

void DayHeaderView::Show(int day, bool isToday) const {
    m_text->SetText(Localized(LocalizationStringIds::DAY_1, day + 1));
    m_goldHeader->SetActive(isToday);
    m_normalHeader->SetActive(!isToday);
}

}  // namespace zarn::daily
