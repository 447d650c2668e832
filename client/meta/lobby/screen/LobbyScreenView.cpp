#include "client/meta/lobby/screen/LobbyScreenView.h"

#include "client/gui/players/ProfileShowDataService.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::lobby {
namespace {

const TemplateClass<LobbySlotView> kSlotView;
const TemplateClass<LobbySlotsTeamView> kTeamView;
const TemplateClass<LobbyCustomScreenView> kCustomScreenView;
const TemplateClass<RankedScreenView> kRankedScreenView;
const TemplateClass<LobbyScreenView> kScreenView;

}  // namespace

void LobbySlotView::EmptySlot() const {
    m_accountItem->Object().SetActive(false);
    EmptySlotButton->Object().SetActive(true);
    m_leaderInfo->SetActive(false);
}

void LobbySlotView::SetPlayer(const AccountItemDataPtr& account, FactionEnum selectedFaction, bool isLeader,
                              const Color& frameColor) const {
    EmptySlotButton->Object().SetActive(false);
    m_accountItem->Object().SetActive(true);
    m_accountItem->Customize(account);
    m_leaderInfo->SetActive(isLeader);
    SetFaction(selectedFaction, frameColor);
}

void LobbyModeBaseScreenView::SetStartButtonState(bool isInteractive, GoToBattleButtonSpriteType look,
                                                  LocalizationStringIds hint) const {
    static constexpr const char* kSprites[] = {"LockedButton", "GreenButton", "RedButton"};
    GoToBattleButton->SetInteractive(isInteractive);
    GoToBattleButton->HintStringId = hint;
    GoToBattleButton->HintEnable = hint != kNoTextId;
    Live(GoToBattleButton->Object().GetComponent<Image>())->Sprite =
        Sprite::Named(kSprites[static_cast<int>(look)]);
}

}  // namespace zarn::lobby
