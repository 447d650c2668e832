#include "client/meta/clans/Installer.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/meta/clans/PlayerClanCalls.h"
#include "client/meta/clans/edit/ClanEditModelValidator.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/clans/edit/ClanEditWindows.h"

namespace zarn::clans {

void UseClanEditing(Container& scene) {
    scene.Bind<ClanEditWindowModel>();
    scene.Bind<ClanEditModelValidator>();
    scene.Bind<ClanEditCostButton>();
    scene.Bind<MainClanCreateUIService>();
    scene.Bind<MainClanEditUIService>();
    UseClanEditChoices(scene);
    UseClanEditNameWindow(scene);
    UseClanEditWindow(scene);
    UseClanEditEmblemWindow(scene);
}

}  // namespace zarn::clans
