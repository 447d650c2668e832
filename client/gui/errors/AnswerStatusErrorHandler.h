#pragma once
#include <map>
#include <memory>

#include "client/gui/windows/DialogWindowUIService.h"

namespace zarn {

/// Tells the player why the server refused a request. Each feature has one with its own table of statuses.
class AnswerStatusErrorHandler {
 public:
    using ContentByAnswerStatus = std::map<std::uint16_t, DialogWindowContent>;

    AnswerStatusErrorHandler(std::shared_ptr<IDialogWindowUIService> dialogs, ContentByAnswerStatus contents)
        : m_dialogWindowUIService(std::move(dialogs)),
          m_dialogWindowContentByAnswerStatus(std::move(contents)) {}

    /// A status that the table does not know is logged and shown with the defaults.
    void ShowDialogWindowByAnswerStatus(
        std::uint16_t answerStatus, DomainEnum domain, LocalizationStringIds defaultHeader,
        std::uint16_t defaultErrorId,
        std::optional<LocalizationStringIds> defaultMessage = std::nullopt) const;

 private:
    const std::shared_ptr<IDialogWindowUIService> m_dialogWindowUIService;
    const ContentByAnswerStatus m_dialogWindowContentByAnswerStatus;
};

/// What features are given, so that they need to know nothing but their tables.
class AnswerStatusErrorHandlerFactory {
 public:
    explicit AnswerStatusErrorHandlerFactory(std::shared_ptr<IDialogWindowUIService> dialogs)
        : m_dialogWindowUIService(std::move(dialogs)) {}

    AnswerStatusErrorHandler Create(AnswerStatusErrorHandler::ContentByAnswerStatus contents) const {
        return AnswerStatusErrorHandler(m_dialogWindowUIService, std::move(contents));
    }

 private:
    const std::shared_ptr<IDialogWindowUIService> m_dialogWindowUIService;
};

}  // namespace zarn
