/*
 * Puts badges on the main screen's tiles that tell what the next victory brings for the battle
 * pass. The controller collects the badges once, when it is built, and gives them all the same
 * state. Data becoming ready, a change of language and the end of the countdown all lead to one
 * method, which decides whether the badges are shown, whether the bonus is active and what the
 * hint says. While victories of the day still bring something, the text is the next bonus; after
 * that it is the time left until the day ends.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/elements/UIButton.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/UILayer.h"
#include "client/gui/widgets/Countdown.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/tiles/ModeTiles.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/time/TimeUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/values/ParseNumber.h"

namespace zarn::main_screen {
namespace {

using Ids = LocalizationStringIds;
using enum FeaturePackEffectEnum;

/// In the corner of a tile: what the next victory there brings for the battle pass. Template "Main/BpBonus".
class BpBonusMainScreenView final : public UIElement {
 public:
    Part<UIButton> Button{this, "Button"};

    // A bonus such as "+30" and a countdown differ in width, so the layout around the label is
    // computed again after each change.
    void SetText(const std::string& text) const {
        m_text->SetText(text);
        RecalculateLayoutsAround(m_text->Object());
    }
    void SetBonusActive(bool isActive) const {
        m_active->SetActive(isActive);
        m_inactive->SetActive(!isActive);
    }

 private:
    Part<TextLabel> m_text{this, "Points"};
    Part<SceneObject> m_active{this, "Active"}, m_inactive{this, "Inactive"};
};
const TemplateClass<BpBonusMainScreenView> kBpBonusMainScreenView;

/// The first victories of a day bring more to who has the bonus; the tiles say how much.
class UIMainModesBpBonusController final : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<UIMainScreenView> MainScreen;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<RichHintUIService> Hints;
    };

    explicit UIMainModesBpBonusController(Needs needs)
        : PlaceController(LocationType::MainScreen), m(std::move(needs)) {
        // Inactive::Include also finds badges that are hidden at this moment, which SetupBonusView
        // may show later. A badge added to the screen after this is not served.
        for (BpBonusMainScreenView* badge :
             m.MainScreen->Object().GetComponentsInChildren<BpBonusMainScreenView>(Inactive::Include)) {
            m_badges.emplace_back(badge);
            // The press reads m_hint at the time it happens, so this one subscription stays right
            // however often the hint is rewritten.
            badge->Button->OnSinglePressEvent.Add(badge, [this] { m.Hints->ShowHint(m_hint); });
        }
        // When the countdown ends the day is over: the fresh setup finds zero wins and the badges
        // go from the time left back to the first bonus.
        m.Timer->OnTimerEndAction = [this] { SetupBonusView(); };
    }

    // A language may be set before the data has come. Nothing is read from the repositories then,
    // and the subscription made in OnOpen does the setup later.
    void Localize() override {
        if (m.Packs->IsReady() && m.Features->IsReady()) SetupBonusView();
    }

 private:
    /// What the server says of the day.
    struct Day {
        int Wins = 0;  // that have brought the bonus
        DateTime End;
    };

    void OnOpen() override {
        WhileOpen += SubscribeToAllDataReady([this] { SetupBonusView(); }, m.Packs, m.Features);
    }

    void ForEachBadge(const auto& action) const {
        for (const Live<BpBonusMainScreenView>& badge : m_badges) action(*badge);
    }

    void SetupBonusView() {
        const bool isOffered = m.Features->IsFeatureEnabled(CommonFeature::PREMIUM_BASE) &&
                               m.Packs->IsFeaturePackEnabled(BuyBPPremium);
        // The pack is looked up only after it is known to be enabled. An empty list of values
        // counts as no bonus; otherwise 0 wins of 0 would pass for a day that is used up.
        const bool hasBonus = m.Packs->IsFeaturePackEnabled(BPVictoriesBonus) &&
                              m.Packs->FeaturePacks()[BPVictoriesBonus]->EffectValue.Count() > 0;
        ForEachBadge([=](BpBonusMainScreenView& badge) {
            badge.SetActive(isOffered);
            badge.SetBonusActive(hasBonus);
        });
        if (!isOffered) return;
        // The hint is replaced as a whole, so a subtitle from an earlier setup does not linger.
        // The inactive description stands unless SetupActiveBpBonus overwrites it.
        m_hint = {.TitleText = Localized(Ids::BP_VICTORIES_BONUS_TITLE),
                  .DescriptionText = Localized(Ids::BP_BONUS_INACTIVE_HINT)};
        if (hasBonus) SetupActiveBpBonus(*m.Packs->FeaturePacks()[BPVictoriesBonus]);
    }

    void SetupActiveBpBonus(const FeaturePackData& bonus) {
        const Day day = DayOf(bonus);
        const int most = bonus.EffectValue.Count();
        // With the values 30, 20 and 10, the third win makes 3 >= 3 and the day is used up. Below
        // this line day.Wins is therefore a valid index.
        if (day.Wins >= most) {
            m_hint.DescriptionText = Localized(Ids::BP_BONUS_USED_HINT);
            return CountDownTo(day.End);
        }
        // Stopped before the bonus is written, or a countdown begun earlier could put its time
        // over it.
        m.Timer->StopTimer();
        // The sign is part of the format: one win out of 30, 20 and 10 gives "+20".
        SetBonusText(fmt::format("{:+}", bonus.EffectValue[day.Wins]));
        m_hint.SubtitleText = Localized(Ids::BP_VICTORIES_BONUS_SUB_TITLE, day.Wins, most);
        // The format applies to each joined element, which makes "+30, +20, +10".
        m_hint.DescriptionText = Localized(Ids::BP_VICTORIES_BONUS_DESCRIPTION, most,
                                           fmt::format("{:+}", fmt::join(bonus.EffectValue, ", ")));
    }

    /// None has counted yet where the server says nothing, or speaks of an earlier day.
    Day DayOf(const FeaturePackData& bonus) const {
        // An entry that is absent, unreadable or negative counts as 0, so the number of wins can
        // serve as an index.
        const auto number = [&bonus](FeaturePackCustomDataType which) {
            const Text* const text = bonus.CustomData.Find(which);
            return std::max(0, text ? ParseNumber<int>(text->Str()).value_or(0) : 0);
        };
        const DateTime end =
            TimeUtils::GetExpireDateFromSeconds(number(FeaturePackCustomDataType::ExpireDate));
        // The very moment of the end already belongs to the new day, and the wins stored for the
        // old one are dropped. A count of 3 whose end has passed is read as 0.
        const bool isOver = end <= m.Time->GetDateTimeNow();
        return {isOver ? 0 : number(FeaturePackCustomDataType::WinsPerDayBP), end};
    }

    void CountDownTo(DateTime end) {
        // When the timer needs no restart for this end, its present text is written again and the
        // running cycle is left alone, as on a second setup within the same day.
        if (!m.Timer->NeedRestartTimer(end)) return SetBonusText(m.Timer->ReVisualizeTime());
        m.Timer->UpdateTimeCycle(end, [this](const std::string& left) { SetBonusText(left); }, Cts.Token());
    }
    void SetBonusText(const std::string& text) const {
        ForEachBadge([&text](BpBonusMainScreenView& badge) { badge.SetText(text); });
    }

    const Needs m;
    std::vector<Live<BpBonusMainScreenView>> m_badges;
    RichHintData m_hint;
};

}  // namespace

void UseBpBonus(Container& scene) { scene.BindInterfacesTo<UIMainModesBpBonusController>(); }

}  // namespace zarn::main_screen
