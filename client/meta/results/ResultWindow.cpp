#include "client/meta/results/ResultWindow.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/gui/sides/BattleSideColorQueue.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/ads/AdsServices.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/TemplateFile.h"
#include "shared/protocol/account/Account.h"

namespace zarn::results {
namespace {

using Ids = LocalizationStringIds;
using Header = PostcombatHeaderPanelView;

const TemplateClass<PostcombatHeaderPanelView> kHeaderPanelView;
const TemplateClass<PostCombatView> kPostCombatView;

constexpr Seconds kPatienceForData{5};

/// The colour that the side had in the battle: the alliances choose in the order of their first sides.
Color ColorOfSide(const PostCombatData& data) {
    std::vector<Ref<BattleSideStatistics>> sides;
    const auto& lines = data.ExtendedBattleResult->BaseResult->SideStatistics;
    for (const Ref<BattleSideStatistics>& first : lines) {
        if (std::ranges::count(sides, first) > 0) continue;
        std::ranges::copy_if(lines, std::back_inserter(sides), [&](const Ref<BattleSideStatistics>& line) {
            return line->Alliance == first->Alliance;
        });
    }
    BattleSideColorQueue colors(*data.ExtendedBattleResult);
    Color color;
    for (const Ref<BattleSideStatistics>& side : sides) {
        color = colors.GetByColor(BattleSideColor::Default, side->Alliance).OtherColor;
        if (side->Side == data.BattleSideStatistics->Side) break;
    }
    return color;
}

void ShowResult(const PostCombatData& data, const PostcombatHeaderPanelView& header) {
    const BattleSideStatistics& side = *data.BattleSideStatistics;
    if (data.IsArena) {
        const auto look = side.Position == 1   ? Header::Look::Gold
                          : side.Position == 2 ? Header::Look::Silver
                                               : Header::Look::Red;
        header.SetResult(Localized(Ids::ARENA_WIN_PLACE, side.Position), look, side.Faction, data.IsWin);
    } else {
        header.SetResult(Localized(data.IsWin ? Ids::WIN_CAPS : Ids::LOSE_CAPS),
                         data.IsWin ? Header::Look::Gold : Header::Look::Red, side.Faction, data.IsWin);
    }
}

}  // namespace

// The header

void PostcombatHeaderPanelView::SetResult(std::string_view title, Look look, FactionEnum faction,
                                          bool isWin) const {
    if (faction != FactionEnum::LIGHT && faction != FactionEnum::DARK)
        throw ArgumentOutOfRangeException("value");
    const Colors& colors = m_looks[look];
    m_title->SetText(title);
    m_title->Gradient = {colors.Text.Evaluate(0), colors.Text.Evaluate(1)};
    m_band->Color = colors.Band;
    m_light->Color = colors.Light;
    m_resultImage->UpdateIndex((faction == FactionEnum::LIGHT ? 0 : 2) + (isWin ? 0 : 1));
}

void PostcombatHeaderPanelView::SetTime(int totalSeconds) const {
    m_timeText->SetText(
        fmt::format("<sprite name=\"icon_clock\"> {}:{:02}", totalSeconds / 60, totalSeconds % 60));
}

void PostcombatHeaderPanelView::SetActivity(std::optional<int> percent) const {
    m_activityText->Object().SetActive(percent.has_value());
    m_activityText->SetText(fmt::format("<sprite name=\"icon:sword\"> {}%", percent.value_or(0)));
}

void PostcombatHeaderPanelView::Colors::DataParts(DataFields& data) {
    data("Text", Text);
    data("Band", Band);
    data("Light", Light);
}

void PostcombatHeaderPanelView::DataParts(DataFields& data) { data("Looks", m_looks); }

// The window

PostCombatUILayer::PostCombatUILayer(const Needs& needs, Services services)
    : AskingWindowLayer(needs, {.Location = LocationType::PostCombat,
                                .Depth = GUIManagedWindowDepth::ImportantWindow,
                                .DeactivateOtherWindows = true,
                                .BlurBackground = true,
                                .OnClickOnBlur = [] {}}),
      m(std::move(services)) {}

Task<bool> PostCombatUILayer::ShowAsync(Ref<Message> result, CancellationToken token) {
    const Seconds start = FrameLoop::Current().Now(FrameClock::Game);
    co_await WaitUntil(
        [this, start] {
            return m.Results->IsDataSourcesReady() ||
                   FrameLoop::Current().Now(FrameClock::Game) - start > kPatienceForData;
        },
        token);
    m.Results->ThrowIfSourcesNotReady();
    m.Results->SetDataForWindow(*result);
    if (m.Results->IsLobby()) co_return false;
    co_return co_await AskAsync(std::move(result), std::move(token)) == UIDialogWindowResult::Ok;
}

void PostCombatUILayer::Localize() {
    if (IsShown()) Present(WindowView());
}

void PostCombatUILayer::OnAsking(PostCombatView& view, const Ref<Message>&) {
    WhileOpen += view.ContinueButton->OnSinglePressEvent.Subscribe([this] { Leave(); });
    WhileOpen += view.ReplayButton->OnSinglePressEvent.Subscribe([this] { Accept(); });
    Present(view);
}

void PostCombatUILayer::OnAnswered(PostCombatView& view) {
    EndPresentation();
    view.Mission->Clear(*m.Cards);
    view.Duel->Clear(*m.Cards);
}

void PostCombatUILayer::Leave() {
    if (m_presentation.IsOn()) TaskUtils::HVForgetWithCancelling(LeaveAsync(m_presentation.Token()));
}

/// The trophies of an advert can only be added before the result is left.
Task<> PostCombatUILayer::LeaveAsync(CancellationToken closed) {
    co_await WaitWhile([this] { return m.AdsWindow->IsShowing(); }, closed);
    CloseWindow();
}

/// Whoever waits for the presentation hears that first, and does not go on with it at full speed.
void PostCombatUILayer::EndPresentation() {
    m.Timer->StopTimer();
    m_presentation.End();
    m_untilSkipped.End();
}

void PostCombatUILayer::Present(PostCombatView& view) {
    EndPresentation();
    const PostCombatData& data = m.Results->Data();
    const Pace pace{.Skipped = m_untilSkipped.BeginAnew(), .Closed = m_presentation.BeginAnew()};

    HVSafeInvoke([&] { view.SetFaction(data.BattleSideStatistics->Faction); });
    FillHeader(data, *view.Header);
    view.Mission->Object().SetActive(data.IsPve);
    view.Duel->Object().SetActive(!data.IsPve);
    view.ReplayButton->Object().SetActive(data.IsPve);
    RecalculateLayoutsAround(view.ContinueButton->Object());
    view.BattlePass->Object().SetActive(m.BattlePass != nullptr);
    if (m.BattlePass)
        view.BattlePass->Fill(m.BattlePass->BattlePassProgress().Value(), data.EarnedBattlePassPoints,
                              *m.Currencies);
    if (data.IsPve) {
        view.Mission->Fill(data, {.Cards = m.Cards, .Hints = m.Hints}, m_presentation);
    } else {
        view.Duel->Fill(data,
                        {.Cards = m.Cards,
                         .Hints = m.Hints,
                         .Medals = m.Medals,
                         .Ads = m.Ads,
                         .AdsWindow = m.AdsWindow,
                         .Timer = m.Timer,
                         .HasPremium = m.Results->HasPremium()},
                        m_presentation);
    }

    view.SkipButton->Object().SetActive(true);
    m_presentation += view.SkipButton->OnSinglePressEvent.Subscribe([this] { m_untilSkipped.End(); });
    TaskUtils::HVForgetWithCancelling(PlayAsync(pace, view));
    // There is nothing to look forward to after a defeat in a mission.
    if (data.IsPve && !data.IsWin) m_untilSkipped.End();
}

Task<> PostCombatUILayer::PlayAsync(Pace pace, PostCombatView& view) {
    if (m.ClientFeatures->IsFeatureEnabled(ClientFeatureToggleTypes::FastUIMode)) {
        co_await NextFrame(pace.Closed);
        co_return CloseWindow();
    }
    const PostCombatData& data = m.Results->Data();
    PostCombatBattlePassView* const battlePass = m.BattlePass ? &*view.BattlePass : nullptr;
    co_await (data.IsPve ? view.Mission->PlayAsync(pace, data, battlePass)
                         : view.Duel->PlayAsync(pace, data, battlePass));
    view.SkipButton->Object().SetActive(false);
}

/// Whatever cannot be shown is logged and leaves the rest alone.
void PostCombatUILayer::FillHeader(const PostCombatData& data,
                                   const PostcombatHeaderPanelView& header) const {
    const BattleSideStatistics& side = *data.BattleSideStatistics;
    HVSafeInvoke([&] { ShowResult(data, header); });
    HVSafeInvoke([&] {
        header.SetTime(TimeUtils::ConvertTicksToSeconds(data.ExtendedBattleResult->BaseResult->Duration));
        header.SetActivity(data.IsPve ? std::nullopt : std::optional(data.CurrentActivity));
    });
    HVSafeInvoke([&] { header.Frame->Color = ColorOfSide(data); });
    HVSafeInvoke([&] {
        const AccountItemDataPtr player = m.Accounts->GetItemData(m.Account->Account());
        header.Profile->Initialize(player->AvatarData, player->Nickname().Str(), player->IsPremium(),
                                   player->ClanName().Str());
        header.ClanEmblem->Object().SetActive(player->ClanEmblemData.has_value());
        if (player->ClanEmblemData) header.ClanEmblem->SetData(*player->ClanEmblemData);
    });
    HVSafeInvoke([&] {
        const bool isLight = side.Faction == FactionEnum::LIGHT;
        auto& rating = isLight ? m.Leagues->LightRating() : m.Leagues->DarkRating();
        m.Ratings->Build(rating.Value(), side.Faction, *header.Rating, data.RatingAdd);
    });
}

}  // namespace zarn::results
