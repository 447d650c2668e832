#include "client/meta/clans/ClanInfoViews.h"

#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/data/ParamNames.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClientPublicClan.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/RatingViewProvider.h"
#include "client/layout/ManualLayout.h"
#include "client/meta/ParamNames.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/PressMeaning.h"
#include "platform/ui/text/TextTags.h"
#include "shared/protocol/session/Locale.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;
using enum ClanStatisticTypeEnum;

const TemplateClass<ClanCallView> kCallView;
const TemplateClass<ClanCommonInfoView> kCommonInfoView;
const TemplateClass<ClanStatisticsItemView> kStatisticsItemView;
const TemplateClass<ClanStatisticsView> kStatisticsView;

struct PlateLook {
    ClanStatisticTypeEnum Mode;
    const char* Icon;
    Ids Title, Hint;
};
/// In the order in which they are shown.
constexpr PlateLook kPlates[] = {
    {PVP_1X1, "icon:sword", Ids::STAT_1x1, Ids::HINT_STATISTIC_PVP},
    {PVP_2X2, "icon:account-multiple", Ids::STAT_2x2, Ids::HINT_STATISTIC_PVP22},
    {PVP_3X3, "icon:account-multiple-plus", Ids::STAT_3x3, Ids::HINT_STATISTIC_PVP33},
    {ARENA, "icon:trophy", Ids::ARENA, Ids::HINT_STATISTIC_ARENA}};
constexpr PlateLook kTotal{{}, "icon:flag-variant", Ids::HINT_STATISTIC_COMMON, Ids::WINS_BATTLES};
constexpr int kTotalPlate = -1;

/// Null where the clan has not fought that way.
const PlateStatistics* ResultsIn(const ClientPublicClan& clan, FactionEnum faction,
                                 ClanStatisticTypeEnum mode) {
    const List<Ref<PlateStatistics>>* const results = clan.Statistics.Find(faction);
    if (!results) return nullptr;
    const auto found =
        std::ranges::find_if(*results, [=](const auto& result) { return result->Type == mode; });
    return found == results->end() ? nullptr : (*found).get();
}

void LogUnknownModes(const ClientPublicClan& clan) {
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        const List<Ref<PlateStatistics>>* const results = clan.Statistics.Find(faction);
        for (const Ref<PlateStatistics>& result : results ? *results : List<Ref<PlateStatistics>>()) {
            if (!std::ranges::count(kPlates, result->Type, &PlateLook::Mode))
                HVLogger::Error(
                    "AbstractClanStatisticsController::SpawnPlateStatisticsView: Can't spawn plate, not "
                    "found "
                    "visual data",
                    {{CEParamNameS::ClanStatisticsType, EnumText(result->Type)}});
        }
    }
}

}  // namespace

void ClanCallView::SetCallHint(std::string_view hint, bool isWarningColor) const {
    m_callHint->SetText(hint);
    m_callHint->Color = ThemeValue<Color>(isWarningColor ? "Bad" : "TextFaint");
}

void ClanCallView::SwitchButton(ClanCallButtonState state) const {
    const bool isCalled = state == ClanCallButtonState::Cancel;
    PressMeaning::Set(*this, isCalled);  // both have one place
    JoinToClanButton->Object().SetActive(!isCalled);
    JoinToClanButton->SetInteractive(state == ClanCallButtonState::AvailableToJoin);
    CancelCallButton->Object().SetActive(isCalled);
}

void ClanCommonInfoView::SetClanParticipantsCount(const ClientPublicClan& clan) const {
    ClanParticipantsCount->SetText(
        fmt::format("{}/{}", clan.ParticipantsAmount.Value(), clan.MaxParticipantsNumber.Value()));
}

std::string NameOfLanguage(const IAvailableLocalesDataSource& locales, LocaleEngineEnum language) {
    for (const Ref<HolmvikLocale>& locale : locales.Locales()) {
        if (locale->Language == language) return locale->Name.Str();
    }
    return EnumText(language);
}

void ClanCommonInfoFiller::FillClanInfo(const ClientPublicClan& clan, const ClanCommonInfoView& view,
                                        bool showEditClanButton) const {
    view.ClanName->SetText(EscapeTags(clan.Name.Value()));
    view.SetClanParticipantsCount(clan);
    view.ClanDescription->SetText(EscapeTags(clan.Description.Value()));
    RecalculateLayoutsAround(view.ClanDescription->Object());
    view.ClanEditButton->Object().SetActive(showEditClanButton);
    const ClientClanEmblem& emblem = *clan.Emblem.Value();
    m.Emblems->DrawEmblem(*view.EmblemView, emblem.FlagId.Value(), emblem.IconId.Value(),
                          emblem.FlagColorId.Value());
    FillLeader(clan.Leader.get(), view);
    LocalizeClanInfo(clan, view);
}

void ClanCommonInfoFiller::LocalizeClanInfo(const ClientPublicClan& clan,
                                            const ClanCommonInfoView& view) const {
    view.ClanLanguage->SetText(NameOfLanguage(*m.Locales, clan.Language.Value()));
    TryFillClanMinimalDivision(clan.MinJoinDivision.Value(), view);
}

void ClanCommonInfoFiller::FillLeader(const PublicAccount* leader, const ClanCommonInfoView& view) const {
    view.OpenLeaderProfileButton->Object().SetActive(leader != nullptr);
    if (!leader) return;
    view.AvatarView->SetAvatarAndFrame(m.Avatars->CreateAvatarViewData(leader->AccountAvatar.get()));
    view.NicknameView->SetNickname(leader->Name, leader->Premium);
}

void ClanCommonInfoFiller::TryFillClanMinimalDivision(int division, const ClanCommonInfoView& view) const {
    if (!m.Leagues->IsReady()) return;
    try {
        const Division& least = *m.Leagues->GetDivisionByIdUnsafe(division)->Division;
        m.Ratings->Build(least.Rating, least.Faction, *view.MinimalDivision);
    } catch (const HVException&) {
        HVLogger::Error("ClanCommonInfoFiller::TryFillClanMinimalDivision: Can't fill clan division",
                        {{CEParamNameI::DivisionId, division}});
    }
}

void ClanStatisticsView::ShowClan(const ClientPublicClan& clan) {
    LogUnknownModes(clan);
    std::vector<Plate> fought, others;
    Plate totals[] = {{.Mode = kTotalPlate, .Faction = FactionEnum::LIGHT},
                      {.Mode = kTotalPlate, .Faction = FactionEnum::DARK}};
    for (int mode = 0; mode < std::ssize(kPlates); ++mode) {
        const auto resultsOf = [&](const Plate& total) {
            return ResultsIn(clan, total.Faction, kPlates[mode].Mode);
        };
        const bool isLocked = std::ranges::none_of(totals, resultsOf);
        for (Plate& total : totals) {
            Plate plate{.Mode = mode, .Faction = total.Faction, .IsLocked = isLocked};
            if (const PlateStatistics* const results = resultsOf(total)) {
                total.Victories += plate.Victories = results->AmountOfVictories;
                total.Battles += plate.Battles = results->AmountOfBattles;
            }
            (isLocked ? others : fought).push_back(plate);
        }
    }
    m_shown.assign(std::begin(totals), std::end(totals));
    m_shown.insert(m_shown.end(), fought.begin(), fought.end());
    m_shown.insert(m_shown.end(), others.begin(), others.end());
    ShowPlates();
}

void ClanStatisticsView::ClearPlates() {
    m_shown.clear();
    ShowPlates();
}

void ClanStatisticsView::ShowPlates() {
    FillRow("Clans/Plate", m_shown, m_pool, *m_plates, [](const Plate& plate, ClanStatisticsItemView& item) {
        const PlateLook& look = plate.Mode == kTotalPlate ? kTotal : kPlates[plate.Mode];
        item.Title->SetText(Localized(look.Title));
        item.Icon->Sprite = Sprite::Named(look.Icon);
        item.FactionDecor->Color =
            ThemeValue<Color>(plate.Faction == FactionEnum::DARK ? "DarkFaction" : "LightFaction");
        item.Score->SetText(plate.IsLocked ? "-" : fmt::format("{}/{}", plate.Victories, plate.Battles));
        CanvasGroupOf(item).Alpha = plate.IsLocked ? 0.4f : 1;
        item.HintButton->FormattedHint = Localized(look.Hint);
    });
}

}  // namespace zarn::clans
