/*
 * Celebrates a new division and holds up the reward queue until its window has closed. The handler
 * of the league notification stores the division and its products in the leagues repository, opens
 * the window and waits. The window's layer reads them back, refuses what it cannot show, and gives
 * the view a Content with everything to display. The view first puts its parts into their starting
 * state and then plays one sequence, so PrepareWindow has to come before VisualizeWindowAsync.
 */
#include "client/meta/leagues/TransferWindow.h"

#include "client/app/ParamNames.h"
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/queue/QueueHandlers.h"
#include "client/meta/rewards/RewardItemDataFactory.h"
#include "client/sound/SoundEventType.h"
#include "client/sound/SoundSystem.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/collections/DictionaryUtils.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/UiTweens.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::leagues {
namespace {

using enum SoundEventType;
using Ids = LocalizationStringIds;

const TemplateClass<LeaguesTransferView> kLeaguesTransferView;

// When each part begins, from the opening on.
constexpr Seconds kBlur{0.5}, kFlag{0.65}, kHeader{2}, kRewards{2.1};

// Starting scales, all brought to 1 by the sequence. The flag grows out of 0.2, while the plate,
// the star and the name start larger and shrink into place.
constexpr float kSmallFlag = 0.2f, kLargePlate = 1.8f, kLargeName = 1.5f;
/// The light behind the name widens from one to the other.
constexpr float kNarrowRay = 0.02f;
// Begun at 2 seconds, the ray ends at 4.45 and is the last part to finish, so it sets the length
// of the whole sequence. The Take button has faded in by 3.85.
constexpr Seconds kRayTime{2.45};

/// The two factions do not cut each other's sounds short.
void PlayOfFaction(SoundEventType sound, FactionEnum faction) {
    using namespace SoundIdentifiers;
    // Without a sound system the call does nothing, and the animation goes on in silence.
    if (const SoundSystemLocator* locator = SoundSystemLocator::Instance())
        locator->SoundSystem().RaiseEvent(
            faction == FactionEnum::LIGHT ? IDENTIFIER_NOTIFICATION_LIGHT : IDENTIFIER_NOTIFICATION_DARK,
            SoundsGroupType::Meta, sound);
}

// Wraps the action in a sequence of its own so that it can be inserted like a tween. The time
// counts from the start of the outer sequence. The action runs long after the caller has returned,
// so it must not hold references to the caller's locals.
void At(Sequence& sequence, Seconds time, std::function<void()> action) {
    const Ref<Sequence> call = NewSequence();
    call->Append(std::move(action));
    sequence.Insert(time, call);
}

Transform& PlaceOf(const Component& element) { return element.GetTransform(); }

// The options rule out discarding and cancelling, so the player leaves by the Take button alone.
// The layer itself closes the window when the content cannot be shown.
class LeaguesTransferUILayer final : public ViewWindowLayer<LeaguesTransferView> {
 public:
    // A division's number counts within its league and is also its number of stars, so 1 means
    // that the player has just entered the league.
    static constexpr int FIRST_DIVISION_IN_NEW_LEAGUE_NUMBER = 1;
    struct Services {
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<rewards::RewardItemDataFactory> Rewards;
        std::shared_ptr<RatingViewProvider> Ratings;
    };

    LeaguesTransferUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::LeaguesTransfer,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = false,
                                  .DeactivateOtherWindows = true,
                                  .CanBeCancelled = false}),
          m(std::move(services)) {}

 private:
    void OnOpening(LeaguesTransferView& view) override {
        // SetLeaguesTransferData must have been called before the window is opened, since the
        // division is used here without a check.
        const Ref<Division> division = m.Leagues->LeaguesTransferNextDivision();
        // Closing at once ends the handler's wait, so a reward that cannot be shown does not hold
        // up those behind it.
        if (!CanShow(view, *division)) return CloseWindow();
        const LeaguesTransferView::Content content = Describe(*division);
        view.PrepareWindow(content);
        const bool isDark = content.Faction == FactionEnum::DARK;
        // The rating is that of the division's faction, which need not be the one selected on the
        // main screen.
        m.Ratings->Build((isDark ? m.Leagues->DarkRating() : m.Leagues->LightRating()).Value(),
                         content.Faction, *view.RatingView);
        // Subscribed from the start, but presses reach the button only after ShowRewards lets its
        // group take hits.
        WhileOpen += view.TakeButton->OnSinglePressEvent.Subscribe([this] { CloseWindow(); });
        // The animation is not awaited. Its token belongs to WhileOpen, so closing the window
        // early cancels it.
        TaskUtils::HVForgetWithCancelling(view.VisualizeWindowAsync(content, WhileOpen.Token()));
    }

    // The faction comes first because the looks, the ratings and the sounds are all chosen by it.
    // As many rewards as there are slots still pass; one more is refused, since PrepareWindow
    // would leave it out without a word.
    bool CanShow(const LeaguesTransferView& view, const Division& division) const {
        if (division.Faction != FactionEnum::LIGHT && division.Faction != FactionEnum::DARK) {
            HVLogger::Error("LeaguesTransferUILayer.ConstructWindow::Unable to construct window for faction ",
                            {{CEParamNameS::Faction, division.Faction}});
            return false;
        }
        const int rewards = m.Leagues->LeaguesTransferRewards().Count(), slots = view.RewardSlots();
        if (rewards <= slots) return true;
        HVLogger::Error(fmt::format("LeaguesTransferView.VisualizeRewardAsync::Leagues transfer window dont "
                                    "support more than {} rewards to visualize!",
                                    slots),
                        {{CEParamNameI::Count, rewards}});
        return false;
    }

    // Gathers all that the view needs, so that the view never asks the repositories. Division
    // number 1 with no rewards, for example, gives one star, the new league's congratulation and
    // TAKE_REWARD, as the singular text serves for none and one alike.
    LeaguesTransferView::Content Describe(const Division& division) const {
        const List<Ref<ProductItem>>& rewards = m.Leagues->LeaguesTransferRewards();
        LeaguesTransferView::Content content{
            .Faction = division.Faction,
            .Stars = division.Number,
            .Congratulation = division.Number == FIRST_DIVISION_IN_NEW_LEAGUE_NUMBER
                                  ? Ids::CONGRATS_NEW_LEAGUE
                                  : Ids::CONGRATS_NEW_DIVISION,
            .TakeText = rewards.Count() < 2 ? Ids::TAKE_REWARD : Ids::TAKE_REWARDS,
            .Division = division.Name};
        // The order is kept: the first product's sprite goes to the first slot.
        for (const Ref<ProductItem>& reward : rewards)
            content.Rewards.push_back(m.Rewards->GetRewardDataByProductItem(reward).Sprite);
        return content;
    }

    const Services m;
};

/// Shows each new division, and takes its reward when the player has.
class ReactiveRewardHandlerLeague final : public queue::ReactiveRewardBehavior<LeagueRewardNotification> {
 public:
    ReactiveRewardHandlerLeague(std::shared_ptr<net::IServerMessagesService> messages,
                                std::shared_ptr<PersistentLeaguesRepository> leagues,
                                std::shared_ptr<ScreenDispatcher> screens)
        : ReactiveRewardBehavior(queue::ReactiveQueueItemType::League, std::move(messages)),
          m_leagues(std::move(leagues)),
          m_screens(std::move(screens)) {}

 private:
    /// What cannot be shown is the player's all the same.
    Task<> HandleRewardAsync(Ref<LeagueRewardNotification> reward, CancellationToken token) override {
        // Without a faction there is no division to show, and the notification counts as handled.
        if (reward->Faction == FactionEnum::NONE) co_return;
        // Whatever fails from here to the closing of the window is logged and the task still ends
        // normally, so the reward can be taken.
        try {
            // Has to be stored before the window opens, because OnOpening reads it from the
            // repository. A notification without products becomes an empty list, and the window
            // then shows the division alone.
            m_leagues->SetLeaguesTransferData(
                GetValueEx(m_leagues->DivisionInfos(), reward->League)->Division,
                reward->Products ? reward->Products->ProductItems : List<Ref<ProductItem>>(Present));
            // Resumes only when the window has closed, which is what ties the taking of the reward
            // to the player's press.
            co_await m_screens->GoToAndWaitForCloseAsync({LocationType::LeaguesTransfer}, token);
        } catch (const std::exception&) {
            HVLogger::Exception(
                "ReactiveRewardHandlerLeague.ShowLeaguesTransferWindow::Can not set division info",
                {{CEParamNameI::LeagueId, reward->League}, {CEParamNameS::Faction, reward->Faction}},
                std::current_exception());
        }
    }

    const std::shared_ptr<PersistentLeaguesRepository> m_leagues;
    const std::shared_ptr<ScreenDispatcher> m_screens;
};

}  // namespace

// Sets every picture, colour and text for the content and hides what the sequence will reveal. It
// must leave all parts at the alphas and scales from which the tweens start.
void LeaguesTransferView::PrepareWindow(const Content& content) const {
    const Look& look = m_looks.Of(content.Faction);
    // ShowFlag brings back the first two groups, ShowHeader the third and ShowRewards the last
    // two.
    for (const Part<CanvasGroup>* group : {&m_flag, &m_league, &m_header, &m_rewards, &m_take})
        (*group)->Alpha = 0;
    // Being transparent does not keep a group from taking presses, so the button is blocked
    // separately.
    m_take->BlocksHits = false;
    m_blurPanel->Color = look.Veil;
    // The veil takes its colour now but stays clear; VisualizeWindowAsync fades it to the alpha
    // given by the look.
    m_blurPanel->Color.A = 0;
    m_imageFlag->Sprite = look.Crest;
    m_flagCloth->Color = look.Cloth;
    m_headerBackground->Color = look.Band;
    m_headerGradient->Color = look.Ray;
    m_textHeaderHint->Color = look.Congratulation;
    SetColorOfParts(*this, "Ring", look.Flash);
    // The flashes wait switched off, and the sequence activates each at its moment.
    for (const char* flash : {"FlagFlash", "LeagueFlash", "StarFlash", "RewardFlash"}) {
        for (SceneObject* one : PartsNamed<SceneObject>(*this, flash)) one->SetActive(false);
    }
    const std::vector<Image*> stars = PartsNamed<Image>(*this, "Lit");
    for (int star = 0; star < std::ssize(stars); ++star) {
        // The newest star stays transparent until ShowFlag drops it in. With three stars, the
        // first two are lit at once, the third is clear, and the holders of any further ones are
        // switched off.
        stars[star]->Color.A = star == content.Stars - 1 ? 0 : 1;
        PlaceOf(*stars[star]).Parent()->Object().SetActive(star < content.Stars);
    }
    // Done after the holders are switched, so that the remaining stars are laid out by their
    // actual number.
    RecalculateLayoutsAround(PlaceOf(*stars.front()).Parent()->Object());
    const std::vector<Image*> rewards = PartsNamed<Image>(*this, "Reward");
    // Slots beyond the rewards are hidden. The reverse, more rewards than slots, has already been
    // refused by CanShow.
    for (std::size_t slot = 0; slot < rewards.size(); ++slot) {
        const bool isUsed = slot < content.Rewards.size();
        rewards[slot]->Object().SetActive(isUsed);
        if (isUsed) rewards[slot]->Sprite = content.Rewards[slot];
    }
    m_textRewardHint->Object().SetActive(!content.Rewards.empty());
    SetLocalizedText(*m_textHeaderHint, content.Congratulation);
    SetLocalizedText(*m_textLeagueHeader, content.Division);
    SetLocalizedText(*m_textButtonTake, content.TakeText);
    // Comes after the texts and slots have been set, as both affect the layout.
    RecalculateLayoutsAround(rewards.front()->Object());

    PlaceOf(*m_flag).SetLocalScale(Vector3(kSmallFlag));
    PlaceOf(*m_league).SetLocalScale(Vector3(kLargePlate));
    PlaceOf(*m_textLeagueHeader).SetLocalScale(Vector3(kLargeName));
    PlaceOf(*m_headerGradient).SetLocalScale({kNarrowRay, 1, 1});
}

// Not a coroutine: the content is read while the sequence is being built, so the caller may pass a
// local. Anything that runs later has to copy what it needs, as ShowFlag does with the faction.
Task<> LeaguesTransferView::VisualizeWindowAsync(const Content& content, CancellationToken token) const {
    const Ref<Sequence> sequence = NewSequence({.Owner = &Object()});
    // kBlur serves as both start and length, so the veil fades in from 0.5 to 1 second.
    sequence->Insert(kBlur, FadeTo(*m_blurPanel, m_looks.Of(content.Faction).Veil.A, kBlur));
    ShowFlag(*sequence, content);
    ShowHeader(*sequence);
    ShowRewards(*sequence);
    return sequence->Ended(std::move(token));
}

/// The flag springs up, the division's plate falls onto it, and then the new star onto that.
void LeaguesTransferView::ShowFlag(Sequence& sequence, const Content& content) const {
    const FactionEnum faction = content.Faction;
    // Times given to this helper count from kFlag, so 0.8 here is 1.45 seconds after the opening.
    // At and Insert take the full time, which is why they add kFlag themselves.
    const auto scale = [&](Seconds time, Transform& part, float to, Seconds duration) {
        sequence.Insert(kFlag + time, ScaleTo(part, Vector3(to), duration));
    };
    At(sequence, kFlag, [faction] { PlayOfFaction(UIMetaLeaguesFlagAppear, faction); });
    // The flag overshoots to 1.05 and settles back to 1, which gives it its spring.
    scale(Seconds(0), PlaceOf(*m_flag), 1.05f, Seconds(0.2));
    scale(Seconds(0.2), PlaceOf(*m_flag), 1, Seconds(0.15));
    sequence.Insert(kFlag, FadeTo(*m_flag, 1, Seconds(0.3)));

    // The plate shrinks from 1.8 past its size to 0.9 at 0.48, then recovers to 1. The flash and
    // its sound come at 0.35, while it is still falling.
    scale(Seconds(0.18), PlaceOf(*m_league), 0.9f, Seconds(0.3));
    scale(Seconds(0.48), PlaceOf(*m_league), 1, Seconds(0.15));
    sequence.Insert(kFlag + Seconds(0.18), FadeTo(*m_league, 1, Seconds(0.3)));
    At(sequence, kFlag + Seconds(0.35), [this, faction] {
        m_flagVfx->SetActive(true);
        m_leagueVfx->SetActive(true);
        PlayOfFaction(UIMetaLeaguesFlash, faction);
    });

    const std::vector<Image*> stars = PartsNamed<Image>(*this, "Lit");
    // A number without a matching star, such as 0, leaves the flag and plate to play without one.
    if (content.Stars < 1 || content.Stars > std::ssize(stars)) return;
    Image& star = *stars[content.Stars - 1];
    // Set at once and not in the sequence; nobody sees it, as PrepareWindow has made this star
    // transparent.
    PlaceOf(star).SetLocalScale(Vector3(kLargePlate));
    SceneObject& flash = *PartsNamed<SceneObject>(*this, "StarFlash").at(content.Stars - 1);
    sequence.Insert(kFlag + Seconds(0.8), FadeTo(star, 1, Seconds(0.25)));
    // The star swells from 1.8 to 2 as it fades in, and from 1.05 on it drops to 1 together with
    // its flash. It rests 1.9 seconds after the opening.
    scale(Seconds(0.8), PlaceOf(star), 2, Seconds(0.1));
    At(sequence, kFlag + Seconds(1.05), [&flash, faction] {
        flash.SetActive(true);
        PlayOfFaction(UIMetaLeaguesStar, faction);
    });
    scale(Seconds(1.05), PlaceOf(star), 1, Seconds(0.2));
}

// The name shrinks to its size in 0.55 seconds, while the ray behind it goes on widening evenly
// long after.
void LeaguesTransferView::ShowHeader(Sequence& sequence) const {
    At(sequence, kHeader, [] { PlaySound(UIMetaLeaguesRankPanel); });
    sequence.Insert(kHeader, FadeTo(*m_header, 1, Seconds(0.7)))
        .Insert(kHeader, ScaleTo(PlaceOf(*m_textLeagueHeader), Vector3(1), Seconds(0.55)))
        .Insert(kHeader, ScaleTo(PlaceOf(*m_headerGradient), Vector3(1), kRayTime, {.Ease = Ease::Linear}));
}

void LeaguesTransferView::ShowRewards(Sequence& sequence) const {
    // Measured from the opening, the rewards fade in at 2.45 seconds and the button at 3.05.
    constexpr Seconds kAppear = kRewards + Seconds(0.35), kTake = kRewards + Seconds(0.95);
    At(sequence, kRewards, [this] {
        PlaySound(UIMetaLeaguesChestAppear);
        for (SceneObject* flash : PartsNamed<SceneObject>(*this, "RewardFlash")) flash->SetActive(true);
    });
    sequence.Insert(kAppear, FadeTo(*m_rewards, 1, Seconds(0.6)));
    // Presses count from the start of the button's fade, not from its end at 3.85.
    At(sequence, kTake, [this] { m_take->BlocksHits = true; });
    sequence.Insert(kTake, FadeTo(*m_take, 1, Seconds(0.8)));
}

void LeaguesTransferView::DataParts(DataFields& data) {
    OrderedWindowAbstract::DataParts(data);
    m_looks.DataParts(data);
}

// The strings are the keys under which the values are read, so a renamed key has to be changed in
// the template's data as well.
void LeaguesTransferView::Look::DataParts(DataFields& data) {
    data("Crest", Crest);
    data("Cloth", Cloth);
    data("Veil", Veil);
    data("Band", Band);
    data("Ray", Ray);
    data("Congratulation", Congratulation);
    data("Flash", Flash);
}

// The two belong together: the handler goes to LocationType::LeaguesTransfer, which the window
// bound here serves.
void UseTransferWindow(Container& scene) {
    BindWindow<LeaguesTransferUILayer>(scene, "Leagues/Transfer");
    scene.BindInterfacesTo<ReactiveRewardHandlerLeague>();
}

}  // namespace zarn::leagues
