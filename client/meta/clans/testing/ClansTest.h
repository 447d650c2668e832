#pragma once
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/meta/captcha/Installer.h"
#include "client/meta/clans/ClanInfoServices.h"
#include "client/meta/clans/Installer.h"
#include "client/meta/friends/Installer.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/queue/Installer.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/testing/EmptySection.h"
#include "client/meta/testing/MetaTest.h"
#include "client/meta/testing/SectionSurroundings.h"
#include "core/tasks/TaskUtils.h"
#include "server/game/Clans.h"
#include "server/game/Residents.h"

namespace zarn::clans {

/// A new player, and all that the main scene has of clans.
class ClansTest : public MetaTest {
 protected:
    ClansTest() {
        const auto context = frame::BindSectionSurroundings(Scene);
        BindHiddenView<main_screen::UIMainDefaultBottomBar>(Scene, "Main/BottomBar", context.TopLayerRoot);
        Scene.Bind<view::IGoToBattleConnector, queue::TestQueue::BattleConnector>();
        Scene.Bind<view::MatchingStateModel>();
        Scene.Bind<view::MatchingActionsBlocker>();
        Scene.BindInterfacesAndSelfTo<EmptySection<LocationType::MainScreen>>().NonLazy();
        captcha::UseCaptchaConfirmDialogWindow(Scene);
        friends::UsePeople(Scene);
        queue::UseReactiveRewards(Scene);
        Scene.BindInterfacesAndSelfTo<ChatLanguageRepository>();
        BindViewLoader<ChangeLanguageView>(Scene, "Widgets/LanguageWindow", UI::Root());
        UseClans(Scene, context);
    }

    void Start() {
        MetaTest::Start();
        auto& toggles = App.Get<FeatureToggleDataSource>();
        Set<CommonFeature> features = toggles.CommonFeatures();
        features.Remove(CommonFeature::NEW_LEAGUES_PROGRESS);  // it hides the badges of ranks
        toggles.SetCommonFeatures(features);
    }
    /// The number of the clan with that name.
    int IdOf(std::string_view name) {
        for (const server::Clan& clan : server::Clan::All(Player.Server)) {
            if (clan.Name() == name) return clan.Id();
        }
        throw ArgumentException("There is no such clan");
    }
    void Look(std::string_view clan) {
        TaskUtils::HVForgetWithCancelling(Get<ClanInfoUIService>().TryShowClanInfoWindowAsync(IdOf(clan)));
        Wait(1);
    }
    void PressClansButton() {
        Get<main_screen::UIMainDefaultBottomBar>().ClansButton->OnCenterButtonClick.Raise(
            LocationType::ClanList);
        Wait(1);
    }
    /// The servers go on for so long, and then the client hears of it.
    void Pass(TimeSpan time) {
        MoveOn(time);
        for (const server::FeatureParts& feature : server::Feature::All()) {
            if (feature.OnBeat) AtServer([&] { feature.OnBeat(Player.Server); });
        }
        Wait(1);
    }
    /// Makes the player a member, or the leader of a clan of two.
    void Join(bool asLeader) {
        AtServer([&] {
            if (!asLeader) return server::Clan(Player.Server, IdOf("Oak Court")).Add(Player.AccountId);
            const auto info = New<PublicClanDetailedInfo>();
            info->Description = "Ours";
            info->PublicClanInfo = New<PublicClanSettingsInfo>();
            info->PublicClanInfo->Language = LocaleEngineEnum::English;
            info->PublicClanInfo->MinJoinDivision = 1;
            info->PublicClanInfo->PublicClanInfo = New<PublicClanInfo>();
            info->PublicClanInfo->PublicClanInfo->Name = "Ours";
            info->PublicClanInfo->PublicClanInfo->Emblem = New<ClanIcon>();
            server::Clan::Found(Player.Server, Player.AccountId, info)
                .Add(server::ResidentNamed(Player.Server, "Little Finn"));
        });
        Start();
    }
};

}  // namespace zarn::clans
