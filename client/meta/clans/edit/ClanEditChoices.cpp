/*
 * Provides two windows that each pick one value of the clan being edited: the lowest division for
 * joining, and the language. Both write the accepted choice into the shared ClanEditWindowModel
 * and close; neither asks the server, so the choice takes effect only when the model is sent
 * later. The rank window starts from the division in the model, whereas the language window starts
 * from the language of the chat. In the rank window m_divisions runs parallel to the rows of the
 * view, and the callbacks turn a row index into a division through it.
 */
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/data/ParamNames.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/gui/lists/ChoiceWindow.h"
#include "client/gui/players/AccountViewData.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/edit/ClanEditWindows.h"
#include "client/texts/LabelTexts.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

// Adds nothing to its base, but gives this window a type of its own to which a template can be
// tied.
class ClanEditMinJoinRankWindowView final : public ChoiceWindowView {};
const TemplateClass<ClanEditMinJoinRankWindowView> kMinJoinRankWindowView;

/// The lowest division from which players may join.
class ClanEditMinJoinRankWindowUILayer final
    : public ClanEditBaseUIWindowLayer<ClanEditMinJoinRankWindowView> {
 public:
    struct Services {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
        std::shared_ptr<FactionInfoViewDataFactory> Divisions;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    // Reading services.Dialogs for the base is sound although services is moved from afterwards,
    // because bases are initialised before members.
    ClanEditMinJoinRankWindowUILayer(const Needs& needs, Services services)
        : ClanEditBaseUIWindowLayer(needs, LocationType::ClanEditMinJoinRankWindow, 7, services.Dialogs),
          m(std::move(services)) {}

 private:
    void ShowClan(ClanEditMinJoinRankWindowView& view) override {
        m.Leagues->ThrowIfDataNotReady();
        // The list is a member because the callbacks and WriteTexts need it after this method
        // returns. It is emptied first, or a second showing would append to the rows of the first.
        m_divisions.clear();
        // It stays at -1 when the wanted division exists but lies below the lowest one allowed. No
        // row is preselected then, and the log takes the id from the model. The fallback to row 0
        // further down is for an id that the leagues do not know at all.
        int selected = -1;
        for (const auto& info : m.Leagues->GetDivisionInfos(FactionEnum::LIGHT)) {
            const Ref<Division>& division = info->Division;
            // With ClanJoinDivision 5, divisions 3 and 4 are skipped and 5, 6 and 7 become rows 0,
            // 1 and 2. The index is read before the division is added, so a wanted division 6
            // finds one entry in the list and gives row 1.
            if (division->Id < m.Configuration->Rules().ClanJoinDivision) continue;
            if (division->Id == m.Model->MinJoinDivision.Value()) selected = std::ssize(m_divisions);
            m_divisions.push_back(division);
        }
        if (m_divisions.empty()) throw HVException("There is no division from which players may join clans");
        // The clan may still want one that is no division.
        if (!m.Leagues->DivisionInfos().Contains(m.Model->MinJoinDivision.Value())) selected = 0;
        SetLocalizedText(*view.Title, Ids::CLAN_REQUIRED_LEAGUE);
        // Only the number of strings matters here. The badges follow in the loop below, and the
        // names come from WriteTexts.
        view.SetChoices(std::vector<std::string>(m_divisions.size()), selected);
        for (std::size_t i = 0; i < m_divisions.size(); ++i) {
            auto* const badge = view.Items()[i]->Object().GetComponent<UIAccountFactionInfoView>();
            badge->SetDivision(m.Divisions->CreateFactionViewData(m_divisions[i], {}));
        }
        WhileOpen += view.OnSelected.Subscribe([this](int chosen) { LogSelection(m_divisions[chosen]->Id); });
        WhileOpen += view.OnAccepted.Subscribe([this](int chosen) {
            // Accepting with nothing chosen keeps the division in the model.
            if (chosen >= 0) m.Model->MinJoinDivision = m_divisions[chosen]->Id;
            CloseWindow();
        });
        LogSelection(selected >= 0 ? m_divisions[selected]->Id : m.Model->MinJoinDivision.Value());
    }
    // Rows are found by their position in m_divisions, so ShowClan must have set them up before.
    void WriteTexts(ClanEditMinJoinRankWindowView& view) override {
        for (std::size_t i = 0; i < m_divisions.size(); ++i)
            view.Items()[i]->SetName(Localization::Instance().ParseLocalizationString(m_divisions[i]->Name));
    }
    static void LogSelection(int divisionId) {
        HVLogger::Info("Selected division", {{CEParamNameI::DivisionId, divisionId}});
    }

    const Services m;
    std::vector<Ref<Division>> m_divisions;
};

/// It begins with the language in which the player chats.
class ClanEditLanguageWindowUILayer final : public ClanEditBaseUIWindowLayer<ChangeLanguageView> {
 public:
    struct Services {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<IAvailableLocalesDataSource> Locales;
        std::shared_ptr<ChatLanguageRepository> ChatLanguages;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    ClanEditLanguageWindowUILayer(const Needs& needs, Services services)
        : ClanEditBaseUIWindowLayer(needs, LocationType::ClanEditLanguageWindow, 6, services.Dialogs),
          m(std::move(services)) {}

 private:
    void ShowClan(ChangeLanguageView& view) override {
        const List<Ref<HolmvikLocale>> locales = m.Locales->Locales();
        const Ref<HolmvikLocale> current = LocaleOf(locales, m.ChatLanguages->SelectedChatLanguage().Value());
        // This is checked before the view is touched, because the list needs a current entry to
        // start from.
        if (!current) throw HVException("No clan can speak the language of the chat");
        SetLocalizedText(*view.Title, Ids::CLAN_LANGUAGE);
        view.SetLocales(locales, current);
        WhileOpen += view.OnAcceptButtonPressed.Subscribe([this](const Ref<HolmvikLocale>& locale) {
            m.Model->Language = locale->Language;
            HVLogger::Info("Clan language changed.",
                           {{CEParamNameS::HolmvikLocale, EnumText(locale->Language)}});
            CloseWindow();
        });
    }

    const Services m;
};

}  // namespace

void UseClanEditChoices(Container& scene) {
    BindWindow<ClanEditMinJoinRankWindowUILayer>(scene, "Clans/EditRank");
    scene.BindInterfacesAndSelfTo<ClanEditLanguageWindowUILayer>().NonLazy();
}

}  // namespace zarn::clans
