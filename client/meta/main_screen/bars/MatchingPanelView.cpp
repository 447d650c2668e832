/*
 * Gives the matching panel and its notice their colours, their two looks and their animations. The
 * notice plays its tweens through a shared helper that lets a token jump to the end.
 */
#include "client/meta/main_screen/bars/MatchingPanelView.h"

#include "platform/scene/TemplateFile.h"

namespace zarn::main_screen {
namespace {

const TemplateClass<MatchingInfoPanelView> kMatchingInfoPanelView;
const TemplateClass<MatchingPanelView> kMatchingPanelView;

// Cancelling completes the tween, so that the awaited play ends in its final state. The
// registration lives as long as the coroutine, and the Live pointer covers a tweener destroyed in
// the meantime.
Task<> Play(HVTweener& tweener, CancellationToken token) {
    const Task<> play = tweener.PlayAsync();
    const Subscription cutShort = token.Register([playing = Live(&tweener)] {
        if (playing) playing->Complete();
    });
    co_await play;
}

}  // namespace

Task<> MatchingInfoPanelView::ShowAsync(CancellationToken token) {
    // Shown before the tween starts, so that the movement can be seen.
    Show();
    return Play(*m_showTweener, std::move(token));
}

Task<> MatchingInfoPanelView::HideAsync(CancellationToken token) {
    const Live<MatchingInfoPanelView> self = this;
    co_await Play(*m_hideTweener, std::move(token));
    // The view may have been destroyed during the wait, hence the check. Hiding comes after the
    // tween, also when the token has cut it short.
    if (self) Hide();
}

void MatchingInfoPanelView::DataParts(DataFields& data) { data("Decor", m_decorImage); }

void MatchingPanelView::SetStyle(FactionEnum faction) const {
    for (const UIFactionSpecificColor* part :
         {&m_backgroundImage, &m_frameImage, &m_timerImage, &m_cancelButtonImage, &m_textColor})
        part->SetColorByFaction(faction);
    InfoPanelView->SetStyle(faction);
}

void MatchingPanelView::SetCountdown(bool isCountdown) const {
    m_frameImage->Object().SetActive(isCountdown);
    m_timerImage->Object().SetActive(!isCountdown);
    CancelButton->Object().SetActive(!isCountdown);
    // By default 38 for the name during a search and 64 for the figures of a countdown; the
    // template may set others.
    m_text->FontSize = isCountdown ? m_minMaxFontSize.y : m_minMaxFontSize.x;
}

void MatchingPanelView::DataParts(DataFields& data) {
    data("Background", m_backgroundImage);
    data("Frame", m_frameImage);
    data("Timer", m_timerImage);
    data("CancelButton", m_cancelButtonImage);
    data("Text", m_textColor);
    data("MinMaxFontSize", m_minMaxFontSize);
}

}  // namespace zarn::main_screen
