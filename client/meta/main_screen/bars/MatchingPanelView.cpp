#include "client/meta/main_screen/bars/MatchingPanelView.h"

#include "platform/motion/Sequence.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"

namespace zarn::main_screen {
namespace {

const TemplateClass<MatchingInfoPanelView> kMatchingInfoPanelView;
const TemplateClass<MatchingPanelView> kMatchingPanelView;

}  // namespace

Task<> MatchingInfoPanelView::ShowAsync(CancellationToken token) {
    Show();
    return MoveTo(0, 1, std::move(token));
}

Task<> MatchingInfoPanelView::HideAsync(CancellationToken token) {
    const Live<MatchingInfoPanelView> self = this;
    co_await MoveTo(m_plate->Size().y / 2, 0, std::move(token));
    if (self) Hide();
}

Task<> MatchingInfoPanelView::MoveTo(float y, float alpha, CancellationToken token) const {
    const Ref<Sequence> slide = NewSequence({.Owner = &Object()});
    slide->Append(MoveAnchoredTo(*m_plate, {0, y}, m_slideDuration))
        .Join(FadeTo(*Live(Object().GetComponent<CanvasGroup>()), alpha, m_slideDuration));
    co_await slide->Ended(std::move(token), TweenCancel::CompleteQuietly);
}

void MatchingInfoPanelView::DataParts(DataFields& data) {
    data("Decor", m_decorImage);
    data("SlideDuration", m_slideDuration);
}

void MatchingPanelView::SetStyle(FactionEnum faction) const {
    m_backgroundImage.SetColorByFaction(faction);
    InfoPanelView->SetStyle(faction);
}

void MatchingPanelView::SetCountdown(bool isCountdown) const {
    m_frameImage->SetActive(isCountdown);
    m_timerImage->SetActive(!isCountdown);
    CancelButton->Object().SetActive(!isCountdown);
    m_text->FontSize = isCountdown ? m_minMaxFontSize.y : m_minMaxFontSize.x;
}

void MatchingPanelView::DataParts(DataFields& data) {
    data("Background", m_backgroundImage);
    data("MinMaxFontSize", m_minMaxFontSize);
}

}  // namespace zarn::main_screen
