/*
 * Lists the player's battles in the profile's window, narrowed by faction, mission type and
 * favorites. Enabling the tab fills the three dropdowns and begins the list; a change in one of
 * them begins it again with the values of all three. The dropdowns themselves hold the choice, and
 * their positions go to the server as enum values. Construct has to come before the tab is enabled
 * for anything to load.
 */
#include "client/data/ParamNames.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/ParamNames.h"
#include "client/meta/history/BattleHistoryView.h"
#include "client/meta/history/ReplayWindow.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/Dropdown.h"
#include "shared/protocol/history/BattleHistoryMessages.h"

namespace zarn::history {
namespace {

using Ids = LocalizationStringIds;

/// The battles in the profile's window, in its earlier look. What is chosen stays as long as the main scene.
class UIMainProfilePrivateReplaysTab final : public UIElement, public EventListener {
 public:
    void Construct(std::shared_ptr<net::IServerMessagesService> messages,
                   std::shared_ptr<ScreenDispatcher> screens) {
        m_messages = std::move(messages);
        m_screens = std::move(screens);
    }

 private:
    void OnCreated() override {
        // Listeners are added once, on creation. The new value is ignored because Load() reads all
        // three dropdowns itself.
        for (const Part<Dropdown>* filter : {&m_faction, &m_missionType, &m_historyType})
            (*filter)->ValueChanged.Add(this, [this](int) { Load(); });
    }
    void OnEnabled() override {
        if (!m_messages) return;  // only the template
        // Texts are set anew at each enabling, so they follow the current language. The chosen
        // position is put back without notifying; otherwise a listener could start a load before
        // the others are filled, and the one at the end would repeat it.
        const auto offer = [](Dropdown& filter, std::initializer_list<Ids> options) {
            std::vector<std::string> texts;
            for (const Ids option : options) texts.push_back(Localized(option));
            const int value = filter.Value();
            filter.SetOptions(std::move(texts));
            filter.SetValueWithoutNotify(value);
        };
        // The order of options must match the numbers of the enums to which Load() casts them: the
        // third mission type, Ids::ARENA, is sent as value 2.
        offer(*m_faction, {Ids::ALL, Ids::LIGHT, Ids::DARK});
        offer(*m_missionType, {Ids::MISSION_TYPE_ALL, Ids::MISSION_TYPE_PVP, Ids::ARENA});
        offer(*m_historyType, {Ids::ALL, Ids::FAVORITES});
        Load();
    }

    void Load() {
        // Holds the filters as they are now. The callback keeps it, so later pages use the same
        // filters.
        const auto request = New<BattleHistoryListRequest>();
        request->FactionFilter = static_cast<FactionEnum>(m_faction->Value());
        request->MultiplayerMissionTypeFilter =
            static_cast<MultiplayerMissionTypeEnum>(m_missionType->Value());
        request->HistoryTypeFilter = static_cast<HistoryTypeEnum>(m_historyType->Value());
        m_battles->Begin(
            {.Ask =
                 [messages = m_messages, screens = m_screens, request](int page, CancellationToken token) {
                     return AskForPage(messages, screens, *request, page, std::move(token));
                 },
             .Parameters = {{CEParamNameI::FactionId, m_faction->Value()},
                            {CEParamNameI::BattleType, m_missionType->Value()},
                            {CEParamNameI::HistoryType, m_historyType->Value()}}});
    }
    static Task<List<Ref<PublicBattleHistory>>> AskForPage(
        std::shared_ptr<net::IServerMessagesService> messages, std::shared_ptr<ScreenDispatcher> screens,
        BattleHistoryListRequest wanted, int page, CancellationToken token) {
        // Each page gets a request of its own, so setting its number can't disturb another page
        // still under way.
        const auto request = New<BattleHistoryListRequest>(wanted);
        request->Page = page;
        const auto answer = co_await messages->Ask(request, std::move(token));
        // Closing the window must come before the check below, which throws if the answer is not
        // confirmed.
        if (answer->Status == BattleHistoryListAnswer::STATUS_SERVICE_UNAVAILABLE)
            screens->CloseWindow(LocationType::Profile);
        MessageHelper::ThrowIfNotConfirmed(*answer);
        co_return answer->BattleHistories;
    }

    Part<BattleHistoryView> m_battles{this, "History"};
    Part<Dropdown> m_faction{this, "FactionFilter"}, m_missionType{this, "ModeFilter"},
        m_historyType{this, "TypeFilter"};
    std::shared_ptr<net::IServerMessagesService> m_messages;
    std::shared_ptr<ScreenDispatcher> m_screens;
};

const TemplateClass<UIMainProfilePrivateReplaysTab> kUIMainProfilePrivateReplaysTab;

}  // namespace
}  // namespace zarn::history
