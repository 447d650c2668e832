/*
 * Shows the whole clan in one window, which either founds a new one or edits the player's own, as
 * IsEditMode says when it opens. Input goes into the shared ClanEditWindowModel, and subscriptions
 * bring changes of the model back to the view, so what is chosen in the smaller windows appears
 * here too. Before anything is sent the model is validated; then the founding or the editing
 * service does the work. The subscriptions are kept in WhileOpen and end with the window.
 */
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/data/leagues/DivisionInfoExtendedService.h"
#include "client/gui/elements/UIToggle.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/ClanInfoViews.h"
#include "client/meta/clans/edit/ClanEditModelValidator.h"
#include "client/meta/clans/edit/ClanEditServices.h"
#include "client/meta/clans/edit/ClanEditWindows.h"
#include "client/texts/LabelTexts.h"
#include "core/tasks/TaskUtils.h"
#include "core/text/StringUtils.h"
#include "platform/scene/TemplateFile.h"
#include "platform/values/Utf16.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;

// The tests find the controls by these same names, so a part that is renamed here must be renamed
// there as well.
class ClanEditWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Title{this, "Title"};
    Part<UIClanEmblemView> Emblem{this, "Emblem"};
    Part<InputField> Name{this, "NameInput"}, Description{this, "Description"};
    Part<TextLabel> SymbolsCount{this, "SymbolsCount"};
    Part<UIButton> ChangeEmblem{this, "ChangeEmblem"}, ChangeName{this, "ChangeName"},
        ChangeLanguage{this, "ChangeLanguage"}, ChangeMinJoinRank{this, "ChangeMinJoinRank"};
    Part<SceneObject> NameRules{this, "NameRules"}, Applications{this, "Applications"};
    Part<UIToggle> IsClosedForJoin{this, "IsClosedForJoin"};
    Part<CurrencyView> Currency{this, "Currency"};
    Part<CostButtonView> Create{this, "CreateClan"};
    Part<UIButton> Save{this, "Save"};
};
const TemplateClass<ClanEditWindowView> kEditWindowView;

/// The whole clan. A new one is named here; for that of the player the name and the emblem have windows of
/// their own, which save them at once.
class ClanEditWindowUILayer final : public ClanEditBaseUIWindowLayer<ClanEditWindowView> {
 public:
    struct Services {
        std::shared_ptr<ClanEditWindowModel> Model;
        std::shared_ptr<ClanEditModelValidator> Validator;
        std::shared_ptr<MainClanCreateUIService> Founding;
        std::shared_ptr<MainClanEditUIService> Editing;
        std::shared_ptr<ClanEditCostButton> CostButton;
        std::shared_ptr<PersistentClanConfigurationModel> Configuration;
        std::shared_ptr<PersistentPlayerClanRepository> PlayerClan;
        std::shared_ptr<ClanEmblemDrawUIService> Emblems;
        std::shared_ptr<DivisionInfoExtendedService> Divisions;
        std::shared_ptr<IAvailableLocalesDataSource> Locales;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    // The base is built before the members, so it copies Dialogs while the services are still
    // whole; only then are they moved into m. The 4 is the error id the base shows when opening
    // fails.
    ClanEditWindowUILayer(const Needs& needs, Services services)
        : ClanEditBaseUIWindowLayer(needs, LocationType::ClanEditWindow, 4, services.Dialogs),
          m(std::move(services)) {}

 private:
    // Sets the parts of both modes either way, on or off, so the result does not depend on how the
    // view was before. An exception from here reaches the base, which tells the player and passes
    // it on.
    void ShowClan(ClanEditWindowView& view) override {
        const bool isEditMode = m.Model->IsEditMode;
        SetLocalizedText(*view.Title, isEditMode ? Ids::CLAN_EDIT : Ids::CREATE_CLAN);
        SetLocalizedText(*view.ChangeEmblem->Caption(),
                         isEditMode ? Ids::CLAN_CHANGE_EMBLEM : Ids::CREATE_EMBLEM);
        view.Name->Interactable = !isEditMode;
        view.NameRules->SetActive(!isEditMode);
        for (SceneObject* const part :
             {&view.ChangeName->Object(), &*view.Applications, &view.Save->Object()})
            part->SetActive(isEditMode);
        for (UIElement* const part : std::initializer_list<UIElement*>{&*view.Create, &*view.Currency})
            part->SetActive(!isEditMode);
        isEditMode ? ShowOwnClan(view) : ShowNewClan(view);
        ShowDescription(view);
        ShowParts(view);
    }

    void ShowNewClan(ClanEditWindowView& view) {
        // Emptied before the handler below is subscribed, so this does not write an empty name
        // into the model.
        view.Name->SetText("");
        AllowNameOnly(*view.Name, m.Validator);
        // A text that IsValidInputText refuses is replaced by the last one the model took. The
        // filter for typed characters is not enough: taking the b out of "a b c" would leave two
        // spaces side by side.
        WhileOpen += view.Name->TextChanged.Subscribe([this, &view](std::string_view name) {
            // What is deleted can spoil a name, too.
            if (m.Validator->IsValidInputText(name))
                m.Model->Name = name;
            else
                view.Name->SetText(m.Model->Name.Value());
        });
        // The price is read once and handed over as a number, so a new price counts from the next
        // opening.
        WhileOpen += m.CostButton->Follow(*view.Name, m.Configuration->Rules().ClanCreateCost,
                                          Ids::CREATE_CLAN, *view.Create, *view.Currency);
        // The button itself watches only the name and the gems, so the whole model is checked here
        // once more.
        WhileOpen += view.Create->OnClick().Subscribe([this] {
            if (IsValid()) TaskUtils::HVForgetWithCancelling(m.Founding->CreateClanAsync({}));
        });
    }

    void ShowOwnClan(ClanEditWindowView& view) {
        // The name field is filled nowhere else in this mode, so this relies on Subscribe handing
        // over the present value at once. It also brings in a name saved in the window for names.
        WhileOpen += m.Model->Name.Subscribe([&view](const Text& name) { view.Name->SetText(name); });
        // Subscribes one update to several settings, whose types differ. They must be the same
        // settings that HasChanges compares: one that is missing here would change without Save
        // being unlocked.
        const auto follow = [&](const auto&... settings) {
            const auto update = [this, &view](const auto&) { view.Save->SetInteractive(HasChanges()); };
            ((WhileOpen += settings.Subscribe(update)), ...);
        };
        follow(m.Model->MinJoinDivision, m.Model->Language, m.Model->Description,
               m.Model->ClanIsOpenedForJoin);
        // The toggle says closed and the model says open, so the value is turned round in both
        // directions.
        view.IsClosedForJoin->SetIsToggled(!m.Model->ClanIsOpenedForJoin.Value());
        WhileOpen += view.IsClosedForJoin->OnToggleChanged.Subscribe(
            [this](UIToggle&, bool isClosed) { m.Model->ClanIsOpenedForJoin = !isClosed; });
        // SaveAsync belongs to this layer and uses it again after the server's answer, so
        // shared_from_this() is handed over with the task.
        WhileOpen += view.Save->OnSinglePressEvent.Subscribe([this] {
            if (IsValid()) TaskUtils::HVForgetWithCancelling(SaveAsync(), shared_from_this());
        });
    }
    /// In what is saved here.
    bool HasChanges() const {
        // Compares with the saved clan, so going back to the old value locks Save again: with
        // "Ours" saved, "Mine" unlocks it and "Ours" locks it. Without a clan there is nothing to
        // save, and the answer is false.
        const auto clan = m.PlayerClan->GetClientPlayerClanSafe();
        const ClanEditWindowModel& model = *m.Model;
        return clan && (model.MinJoinDivision.Value() != clan->MinJoinDivision.Value() ||
                        model.Language.Value() != clan->Language.Value() ||
                        model.Description.Value().Str() != clan->Description.Value().Str() ||
                        model.ClanIsOpenedForJoin.Value() != clan->AvailableToJoin.Value());
    }

    void ShowDescription(ClanEditWindowView& view) {
        const int limit = m.Configuration->Rules().DescriptionMaxLen;
        view.Description->CharacterLimit = limit;
        view.Description->SetText(m.Model->Description.Value());
        WhileOpen += m.Model->Description.Subscribe([&view, limit](const Text& description) {
            // Counts UTF-16 units, so "We fall" gives 7 and a character outside the basic plane
            // gives 2. Blanks alone count as 0, but beside other text they count in full: " a "
            // gives 3.
            const int length = Trim(description).empty() ? 0 : Utf16Length(description);
            view.SymbolsCount->SetText(fmt::format("({}/{})", length, limit));
        });
        // Subscribed after the text was set, so that opening the window is not logged as a change.
        // The model gets the text untrimmed, and its change updates the count above.
        WhileOpen += view.Description->TextChanged.Subscribe([this](std::string_view description) {
            m.Model->Description = description;
            HVLogger::Info("Clan description changed.", {{CEParamNameS::ClanDescription, description}});
        });
    }

    /// What is chosen in windows of its own.
    void ShowParts(ClanEditWindowView& view) {
        // As with the name, the drawing and the captions below come only from these subscriptions,
        // both on opening and after a choice.
        WhileOpen += m.Model->Emblem.Subscribe([this, &view](const ClanEmblemParts& emblem) {
            m.Emblems->DrawEmblem(*view.Emblem, emblem.FlagId, emblem.IconId, emblem.FlagColorId);
        });
        WhileOpen += m.Model->Language.Subscribe([this, &view](LocaleEngineEnum language) {
            view.ChangeLanguage->Caption()->SetText(NameOfLanguage(*m.Locales, language));
        });
        WhileOpen += m.Model->MinJoinDivision.Subscribe([this, &view](int division) {
            // The text is given as a function, which copies the division because it can be called
            // after this handler has returned.
            SetLocalizedText(*view.ChangeMinJoinRank->Caption(), [this, division] {
                return m.Divisions->TryGetDivisionLocalizedName(division).Str();
            });
        });
        // A further part needs a pair here and a location that ShowWindowOfPart knows. ChangeName
        // is in the list for both modes, though it is hidden while a clan is founded. The location
        // is captured by value, since the loop's variables end before a button is pressed.
        for (const auto& [button, location] :
             {std::pair(&*view.ChangeName, LocationType::ClanEditNameWindow),
              {&*view.ChangeEmblem, LocationType::ClanEditEmblemWindow},
              {&*view.ChangeLanguage, LocationType::ClanEditLanguageWindow},
              {&*view.ChangeMinJoinRank, LocationType::ClanEditMinJoinRankWindow}})
            WhileOpen += button->OnSinglePressEvent.Subscribe(
                [this, location] { m.Editing->ShowWindowOfPart(location); });
    }

    // More than a question: it also tells the player the fault. Call it on a press, not while text
    // is being typed.
    bool IsValid() const {
        const ClanValidationResult result = m.Validator->ValidateClanModel(*m.Model);
        if (result != ClanValidationResult::Success) m.Validator->TellFault(result);
        return result == ClanValidationResult::Success;
    }

    Task<> SaveAsync() {
        // IsShown is asked only after the answer, as the player can have left the window
        // meanwhile. If the saving fails, the window stays open with what was entered.
        if (co_await m.Editing->SaveClanAsync({}) && IsShown()) CloseWindow();
    }

    const Services m;
};

}  // namespace

// The classes above stay in the unnamed namespace, so the rest of the program gets the window
// through this binding and its location, not by its type.
void UseClanEditWindow(Container& scene) { BindWindow<ClanEditWindowUILayer>(scene, "Clans/Edit"); }

}  // namespace zarn::clans
