/*
 * Founds a clan or changes the player's own through requests to the server, with
 * ClanEditWindowModel as the draft that the edit windows share. Showing the edit window first
 * fills the whole draft, either with starting values or from the existing clan. CreateClanAsync
 * and SaveClanAsync turn the draft into a request, while name and emblem are handed in and saved
 * one by one. All saves run through the template Save, which checks rights, asks, and updates the
 * local clan only after consent. The tables at the top decide which dialog a refusal brings up.
 */
#include "client/meta/clans/edit/ClanEditServices.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/data/ParamNames.h"
#include "client/data/account/ChatLanguageRepository.h"
#include "client/data/clans/ClanRules.h"
#include "client/data/clans/PlayerClanRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/players/ClanEmblems.h"
#include "client/meta/ParamNames.h"
#include "client/meta/clans/PlayerClanCalls.h"
#include "client/texts/LocalizationStringIds.h"
#include "platform/math/Random.h"
#include "shared/protocol/clans/ClanEditMessages.h"

namespace zarn::clans {
namespace {

using Ids = LocalizationStringIds;
using Contents = AnswerStatusErrorHandler::ContentByAnswerStatus;

// kNotFounded and kNotSaved accompany the general failure title when a refusal is shown, while
// kNoRightToEdit is part of the dialog for players who may not edit.
enum EditErrorId : std::uint16_t { kNotFounded = 9, kNoRightToEdit = 10, kNotSaved = 11 };

// This and the next two contents serve both founding and renaming, so the same fault in a name
// reads alike in both.
const DialogWindowContent kInvalidLength{Ids::CLAN_NAME_IS_INAPPROPRIATE, Ids::CLAN_NAME_LENGTH_RULES, {}};
const DialogWindowContent kInvalidSymbols{Ids::CLAN_NAME_IS_INAPPROPRIATE, Ids::CLAN_NAME_ALPHABET_RULES, {}};
const DialogWindowContent kNameTaken{Ids::CLAN_NAME_IS_INAPPROPRIATE, Ids::CLAN_NAME_HAS_ALREADY_TAKEN, {}};
const DialogWindowContent kNotLeader{Ids::CLAN_ONLY_LEADER_CAN_EDIT_CLAN, {}, kNoRightToEdit};

// The statuses are those of ClanCreateAnswer. Each kind of request has an answer enum of its own,
// so this table must not be used for the refusals of another.
Contents DialogsOfFounding() {
    using Answer = ClanCreateAnswer;
    return {{Answer::STATUS_NAME_INVALID_LENGTH, kInvalidLength},
            {Answer::STATUS_NAME_INVALID_CHAR_SYMBOLS, kInvalidSymbols},
            {Answer::STATUS_NOT_UNIQUE_NAME, kNameTaken},
            {Answer::STATUS_NOT_ENOUGH_MONEY, {Ids::FAILED_TO_CREATE_CLAN, Ids::NOT_ENOUGH_RESOURCES, {}}},
            {Answer::STATUS_PARTICIPATE_IN_OTHER_CLAN,
             {Ids::FAILED_TO_CREATE_CLAN, Ids::YOU_ARE_ALREADY_CLAN_MEMBER, {}}}};
}

// Too many spaces and forbidden characters lead to the same dialog, as both break the rules for
// what a name may contain.
Contents DialogsOfRenaming() {
    using Answer = ClanChangeNameAnswer;
    return {{Answer::STATUS_INVALID_LENGTH, kInvalidLength},
            {Answer::STATUS_INVALID_CHAR_SYMBOLS, kInvalidSymbols},
            {Answer::STATUS_TOO_MUCH_SPACES, kInvalidSymbols},
            {Answer::STATUS_NOT_UNIQUE_NAME, kNameTaken},
            {Answer::STATUS_NOT_ENOUGH_MONEY, {Ids::FAILED_TO_EDIT_CLAN, Ids::NOT_ENOUGH_RESOURCES, {}}},
            {Answer::NOT_ENOUGH_RIGHT, kNotLeader}};
}

/// Of the emblem and of the settings.
Contents DialogsOfOtherChanges() {
    // One table serves two requests with separate answer enums, and it is keyed by the emblem's
    // status. The assertion stops the build if the two numbers ever part, since a refused change
    // of settings would then miss its dialog.
    static_assert(int{ClanEmblemChangeAnswer::NOT_ENOUGH_RIGHT} ==
                  ClanSettingsChangeAnswer::NOT_ENOUGH_RIGHT);
    return {{ClanEmblemChangeAnswer::NOT_ENOUGH_RIGHT, kNotLeader}};
}

// Ties a window for one part of the clan to the right it needs and to the warning logged without
// it.
struct WindowOfPart {
    LocationType Location;
    ClanActionEnum Action;
    const char* Refusal;
};
// Rank and language share EDIT_SETTINGS because SaveClanAsync sends them in one request. A window
// opened through ShowWindowOfPart needs a row here.
constexpr WindowOfPart kWindowsOfParts[] = {
    {LocationType::ClanEditEmblemWindow, ClanActionEnum::EDIT_EMBLEM,
     "Player try edit emblem without permission"},
    {LocationType::ClanEditMinJoinRankWindow, ClanActionEnum::EDIT_SETTINGS,
     "Player try edit min join rank without permission"},
    {LocationType::ClanEditLanguageWindow, ClanActionEnum::EDIT_SETTINGS,
     "Player try edit language without permission"},
    {LocationType::ClanEditNameWindow, ClanActionEnum::EDIT_NAME,
     "Player try edit clan name without permission"}};

// The message calls the flag the background. A new object is made at each call, so a request and
// the local update do not share one.
Ref<ClanIcon> IconOf(const ClanEmblemParts& emblem) {
    const auto icon = New<ClanIcon>();
    icon->BackgroundId = emblem.FlagId;
    icon->BackgroundColorId = emblem.FlagColorId;
    icon->IconId = emblem.IconId;
    icon->IconColorId = emblem.IconColorId;
    return icon;
}

}  // namespace

// m_refusals is built from m.Dialogs, so m has to be declared before it in the class.
MainClanCreateUIService::MainClanCreateUIService(Needs needs)
    : m(std::move(needs)), m_refusals(m.Dialogs, DialogsOfFounding()) {}

// Every field is set anew, because the model is shared and may still hold an earlier edit. This
// happens before the window is opened, so that it finds the new values.
void MainClanCreateUIService::ShowCreateClanWindow() {
    m.Model->IsEditMode = false;
    m.Model->Name = Text();
    m.Model->Description = Text();
    m.Model->Emblem = RandomizeEmblem();
    m.Model->Language = m.ChatLanguages->SelectedChatLanguage().Value();
    // The lowest division that the rules permit, which is also the first that the rank window
    // offers.
    m.Model->MinJoinDivision = m.Configuration->Rules().ClanJoinDivision;
    m.Model->ClanIsOpenedForJoin = false;
    m.Screens->GoTo({LocationType::ClanEditWindow});
}

// Draws each part independently. With 5 flags the call is Range(1, 6), which yields 1 to 5, so the
// ids must have no gaps. The colour of the icon is fixed, as the emblem window has no tab for it.
ClanEmblemParts MainClanCreateUIService::RandomizeEmblem() const {
    // The ids run from 1.
    const auto anyOf = [](const auto& choices) { return Random::Range(1, choices.Count() + 1); };
    return {.FlagId = anyOf(m.EmblemSprites->GetFlagSpritesByIdDictionary()),
            .FlagColorId = anyOf(m.EmblemColors->GetClanFlagPreviewColors()),
            .IconId = anyOf(m.EmblemSprites->GetIconSpritesByIdDictionary()),
            .IconColorId = 1};
}

// The draft is copied into the request before the wait, so later edits do not reach it. The task
// carries no result: a caller learns of success only from the changed screen and the updated clan.
Task<> MainClanCreateUIService::CreateClanAsync(CancellationToken token) {
    const auto request = New<ClanCreateRequest>();
    request->Name = m.Model->Name.Value();
    request->Description = m.Model->Description.Value().Str();
    request->MinJoinDivision = m.Model->MinJoinDivision.Value();
    request->LocaleEngineEnum = m.Model->Language.Value();
    request->ClanIcon = IconOf(m.Model->Emblem.Value());
    // Collected outside the try block because both handlers log it.
    const ParamsPairList details{{CEParamNameS::ClanName, request->Name},
                                 {CEParamNameS::ClanDescription, request->Description},
                                 {CEParamNameI::DivisionId, request->MinJoinDivision}};
    try {
        // Thrown inside the try block, so it ends in the general handler below: it is logged, and
        // no request is sent.
        if (const auto clan = m.PlayerClan->GetClientPlayerClanSafe())
            throw HVException("Player is already in clan", {{CEParamNameI::ClanId, clan->Id}});
        const auto answer = co_await m.Requests->Ask<ClanCreateException>(request, std::move(token));
        // The reference points into the answer, which stays in scope until the screens have
        // changed.
        const PublicClanDetailedInfo& founded = *answer->PublicClanDetailedInfo;
        // In this order: the short record does not say that the player leads the clan.
        m.PublicClan->SetData(founded.PublicClanInfo->PublicClanInfo);
        m.PlayerClan->UpdatePlayerClan(founded);
        m.Calls->ClearCalls();
        m.Screens->CloseWindow(LocationType::ClanEditWindow);
        // This is still inside the try block, so a failure to open the section is logged as well,
        // although the clan exists by then.
        co_await m.Screens->GoToAsync({LocationType::PlayerClanInfo});
    } catch (const ClanCreateException& refusal) {
        HVLogger::Exception("MainClanCreateUIService::CreateClanAsync", details, std::current_exception());
        // Only a refusal by the server opens a dialog. Other failures are just logged.
        m_refusals.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(refusal.Status()),
                                                  DomainEnum::CLANS, Ids::FAILED_TO_CREATE_CLAN, kNotFounded);
    } catch (const std::exception&) {
        HVLogger::Exception("MainClanCreateUIService::CreateClanAsync", details, std::current_exception());
    }
}

// Renaming can fail in more ways than the other changes, so it has its own table of dialogs.
MainClanEditUIService::MainClanEditUIService(Needs needs)
    : m(std::move(needs)),
      m_nameRefusals(m.Dialogs, DialogsOfRenaming()),
      m_otherRefusals(m.Dialogs, DialogsOfOtherChanges()) {}

void MainClanEditUIService::ShowEditClanWindow() {
    // Without the right nothing happens and nothing is logged.
    if (!m.Permissions->CanDoClanAction(ClanActionEnum::EDIT)) return;
    const auto clan = m.PlayerClan->GetClientPlayerClan();
    const ClientClanEmblem& emblem = *clan->Emblem.Value();
    m.Model->IsEditMode = true;
    // The current values are copied out of the clan, so what the windows change stays in the draft
    // until a save succeeds.
    m.Model->Name = clan->Name.Value();
    m.Model->Description = clan->Description.Value();
    m.Model->Emblem = {.FlagId = emblem.FlagId.Value(),
                       .FlagColorId = emblem.FlagColorId.Value(),
                       .IconId = emblem.IconId.Value(),
                       .IconColorId = emblem.IconColorId.Value()};
    m.Model->Language = clan->Language.Value();
    m.Model->MinJoinDivision = clan->MinJoinDivision.Value();
    m.Model->ClanIsOpenedForJoin = clan->AvailableToJoin.Value();
    m.Screens->GoTo({LocationType::ClanEditWindow});
}

void MainClanEditUIService::ShowWindowOfPart(LocationType location) {
    // The result of the search is used unchecked, so the location must be one from the table.
    const WindowOfPart& window = *std::ranges::find(kWindowsOfParts, location, &WindowOfPart::Location);
    // Rights count only for an existing clan. While one is being founded the player has none yet,
    // and every part may be chosen.
    if (m.Model->IsEditMode && !m.Permissions->CanDoClanAction(window.Action))
        return HVLogger::Warning(window.Refusal);
    m.Screens->GoTo({location});
}

// Membership is checked first, so that a player without a clan gets that reason and not a missing
// right. Save calls this within its try block, so the exception is logged there and ends as false.
void MainClanEditUIService::ThrowUnlessAllowed(ClanActionEnum action) const {
    if (!m.PlayerClan->IsPlayerInClan()) throw HVException("Player is not in clan");
    if (!m.Permissions->CanDoClanAction(action))
        throw HVException(fmt::format("Not enough permissions for {}", EnumText(action)));
}

// Gives true only once the server has agreed and OnSaved has run. Cancelling gives false without a
// log entry, a refusal gives a log entry and a dialog, and anything else a log entry. The change
// is taken by value, so that its request and callback live in the coroutine after the caller has
// returned.
template <class Request>
Task<bool> MainClanEditUIService::Save(Change<Request> change, CancellationToken token) {
    constexpr const char* kPlace = "MainClanEditUIService::Save";
    try {
        ThrowUnlessAllowed(change.Action);
        co_await m.Requests->Ask<ClanEditException>(change.What, std::move(token));
        // The local clan is updated from what was sent, as the answer is not read. Running this
        // before the request would show a change that may yet be refused.
        change.OnSaved();
        co_return true;
    } catch (const OperationCanceledException&) {
    } catch (const ClanEditException& refusal) {
        HVLogger::Exception(kPlace, change.Details, std::current_exception());
        change.Refusals.ShowDialogWindowByAnswerStatus(static_cast<std::uint16_t>(refusal.Status()),
                                                       DomainEnum::CLANS, Ids::FAILED_TO_EDIT_CLAN,
                                                       kNotSaved);
    } catch (const std::exception&) {
        HVLogger::Exception(kPlace, change.Details, std::current_exception());
    }
    co_return false;
}

Task<bool> MainClanEditUIService::SaveClanAsync(CancellationToken token) {
    // Carries the description and the settings only. Name and emblem have requests of their own,
    // so changes to them in the draft are not sent here.
    const auto settings = New<PublicClanDetailedInfo>();
    settings->Description = m.Model->Description.Value();
    settings->PublicClanInfo = New<PublicClanSettingsInfo>();
    settings->PublicClanInfo->MinJoinDivision = m.Model->MinJoinDivision.Value();
    settings->PublicClanInfo->Language = m.Model->Language.Value();
    settings->PublicClanInfo->AvailableToJoin = m.Model->ClanIsOpenedForJoin.Value();
    const auto request = New<ClanSettingsChangeRequest>();
    request->NewClanSettings = settings;
    return Save<ClanSettingsChangeRequest>(
        {.Action = ClanActionEnum::EDIT_SETTINGS,
         .What = request,
         .Details = {{CEParamNameS::ClanDescription, settings->Description},
                     {CEParamNameI::DivisionId, settings->PublicClanInfo->MinJoinDivision}},
         .Refusals = m_otherRefusals,
         .OnSaved =
             [this, settings] {
                 const PublicClanSettingsInfo& saved = *settings->PublicClanInfo;
                 // The callback reads the settings object that was sent and not the model, which
                 // may have changed again during the request.
                 m.PlayerClan->UpdateClanSettings(settings->Description, saved.MinJoinDivision,
                                                  saved.Language, saved.AvailableToJoin);
             }},
        std::move(token));
}

// The emblem is handed in and not read from the model, because the emblem window updates the model
// only after this has succeeded.
Task<bool> MainClanEditUIService::SaveClanEmblemAsync(ClanEmblemParts emblem, CancellationToken token) {
    const auto request = New<ClanEmblemChangeRequest>();
    request->ClanIcon = IconOf(emblem);
    return Save<ClanEmblemChangeRequest>(
        {.Action = ClanActionEnum::EDIT_EMBLEM,
         .What = request,
         .Refusals = m_otherRefusals,
         .OnSaved = [this, emblem] { m.PlayerClan->UpdateClanEmblem(*IconOf(emblem)); }},
        std::move(token));
}

// The callback keeps its own copy of the name, so the clan gets exactly the one that was asked
// for. The caller must have trimmed and validated it, since nothing here does.
Task<bool> MainClanEditUIService::SaveClanNameAsync(std::string newClanName, CancellationToken token) {
    const auto request = New<ClanChangeNameRequest>();
    request->Name = newClanName;
    return Save<ClanChangeNameRequest>(
        {.Action = ClanActionEnum::EDIT_NAME,
         .What = request,
         .Details = {{CEParamNameS::ClanName, newClanName}},
         .Refusals = m_nameRefusals,
         .OnSaved = [this, newClanName] { m.PlayerClan->UpdateClanName(newClanName); }},
        std::move(token));
}

}  // namespace zarn::clans
