/*
 * Leads what is typed into a panel to a search by name. Every change updates the button and the
 * hint at once, while texts to be searched go through a queue, filled by a pause in typing or by
 * the button. A single loop reads the queue and awaits each search, so results cannot overtake one
 * another.
 */
#include "client/gui/players/AccountsFreeSearch.h"

#include "client/data/people/AccountsRepositories.h"
#include "client/gui/ParamNames.h"
#include "client/gui/players/AccountsListTab.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/text/StringUtils.h"
#include "platform/reactive/Operators.h"

namespace zarn {
namespace {

using enum LocalizationStringIds;

constexpr int kShortestName = 4;
constexpr std::chrono::milliseconds kPause{500};

// Blanks at the ends do not count: " Bob " has a length of 3 and is too short, "Anna" has 4 and
// will do. The length is in UTF-16 units, so a character outside the basic plane counts as two.
bool IsTooShort(std::string_view text) { return Utf16Length(Trim(text)) < kShortestName; }

}  // namespace

void AccountsFreeSearchController::Initialize() {
    const InputField& input = *m_panel.Input;
    // The field may already hold a text, and the button and the hint have to fit it before
    // anything is typed.
    OnInputValueChanged(input.GetText());
    // The event hands out a view, but AfterQuiet passes the text on only after the pause, so each
    // one is copied into a string of its own.
    const Observable<std::string> typed([&changed = m_panel.Input->TextChanged](auto observer) {
        return changed.Subscribe([observer](std::string_view text) { observer(std::string(text)); });
    });
    Subscriptions += typed.Subscribe([this](const std::string& text) { OnInputValueChanged(text); });
    Subscriptions +=
        AfterQuiet(typed, kPause).Subscribe([this](const std::string& text) { m_texts.Write(text); });
    if (m_panel.SearchButton) {
        Subscriptions += m_panel.SearchButton->OnSinglePressEvent.Subscribe(
            [this, &input] { m_texts.Write(input.GetText()); });
    }
    TaskUtils::HVForgetWithCancelling(ForEach(m_texts.ReadAll(Cts.Token()), [this](std::string text) {
        return OnInputCompletedAsync(std::move(text));
    }));
}

void AccountsFreeSearchController::OnInputValueChanged(std::string_view text) const {
    const bool isTooShort = IsTooShort(text);
    if (m_panel.SearchButton) {
        GUIUtils::SetButtonInteractive(*m_panel.SearchButton, !isTooShort,
                                       isTooShort ? ENTER_AT_LEAST_4_CHARACTERS : kNoTextId);
    }
    // While an earlier search still has results, the hint stays hidden.
    const bool isExplained = isTooShort && m_accounts->FoundIds().Count() == 0;
    ShowErrorText(isExplained ? std::optional(ENTER_AT_LEAST_4_CHARACTERS) : std::nullopt);
}

Task<> AccountsFreeSearchController::OnInputCompletedAsync(std::string text) {
    // A press of the button is often followed by the pause with the same text, which would
    // otherwise search twice. The texts are compared before trimming.
    if (m_lastFilter == text) co_return;
    m_lastFilter = text;
    HVLogger::Info("AccountsFreeSearchController: Filter changed", {{CEParamNameS::Filter, text}});
    const bool isTooShort = IsTooShort(text);
    // A text that is too short still goes to the repository, as an empty name.
    const std::string name(isTooShort ? "" : Trim(text));
    try {
        co_await m_accounts->FindAccountsAsync(name, Cts.Token());
    } catch (const OperationCanceledException&) {
        // After a cancellation the panel is left alone.
        co_return;
    } catch (const std::exception&) {
        HVLogger::Exception("Exception during accounts searching", {{CEParamNameS::Filter, name}},
                            std::current_exception());
    }
    if (isTooShort) co_return ShowErrorText(ENTER_AT_LEAST_4_CHARACTERS);
    const bool isNobodyFound = m_accounts->FoundIds().Count() == 0;
    ShowErrorText(isNobodyFound ? std::optional(THERE_ARE_NO_SEARCH_RESULTS_TRY_TO_ENTER_OTHER_NAME)
                                : std::nullopt);
}

void AccountsFreeSearchController::ShowErrorText(std::optional<LocalizationStringIds> error) const {
    if (!m_panel.ErrorText) return;
    m_panel.ErrorText->Object().SetActive(error.has_value());
    if (error) SetLocalizedText(*m_panel.ErrorText, *error);
}

}  // namespace zarn
