/*
 * Writes the day's number and shows one of two headers, gold for today.
 */
#include "client/meta/daily/DayHeaderView.h"

#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::daily {
namespace {

const TemplateClass<DayHeaderView> kDayHeaderView;

}  // namespace

void DayHeaderView::Show(int day, bool isToday) const {
    // Days count from 0 in code and from 1 on the screen: 2 reads "Day 3".
    SetLocalizedText(*m_text, LocalizationStringIds::DAY_1, day + 1);
    m_goldHeader->SetActive(isToday);
    m_normalHeader->SetActive(!isToday);
}

}  // namespace zarn::daily
