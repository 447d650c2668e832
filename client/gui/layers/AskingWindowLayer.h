#pragma once
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/windows/DialogWindowUIService.h"

namespace zarn {

/// A window that shows some data, and that somebody waits for. The answer is Ok when the derived class calls
/// Accept, mostly at the press of a button, and Cancel when the window closes in any other way.
template <std::derived_from<OrderedWindowAbstract> TView, class TData>
class AskingWindowLayer : public ViewWindowLayer<TView> {
    using Base = ViewWindowLayer<TView>;

 public:
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        m_question = std::dynamic_pointer_cast<const Question>(data);
    }
    void CloseWindow() override {
        if (!std::exchange(m_isClosing, true)) Base::CloseWindow();
    }

 protected:
    using Base::Base;

    /// Before the view is shown.
    virtual void OnAsking(TView& view, const TData& data) = 0;
    virtual void OnAnswered(TView&) {}

    /// A window that is open makes way first. Cancelling the token closes it.
    Task<UIDialogWindowResult> AskAsync(TData data, CancellationToken token) {
        const auto self = this->shared_from_this();
        const auto screens = this->Dispatcher();
        if (this->IsShown()) CloseWindow();
        co_await WaitWhile([this] { return this->IsShown(); }, token);
        m_isClosing = m_isAccepted = false;
        try {
            const auto question = std::make_shared<Question>(std::move(data));
            co_await screens->GoToAndWaitForCloseAsync({this->Location(), question}, token);
        } catch (const OperationCanceledException&) {
            if (!token.IsCancellationRequested()) throw;
            CloseWindow();
        }
        co_return m_isAccepted ? UIDialogWindowResult::Ok : UIDialogWindowResult::Cancel;
    }
    void Accept() {
        m_isAccepted = true;
        CloseWindow();
    }

 private:
    struct Question : IDataToGo {
        explicit Question(TData data) : Data(std::move(data)) {}
        const TData Data;
    };

    void OnOpening(TView& view) final {
        if (!m_question) return CloseWindow();  // somebody went there without a question
        OnAsking(view, m_question->Data);
    }
    void OnClosing(TView& view) final {
        OnAnswered(view);
        m_question = nullptr;
    }

    std::shared_ptr<const Question> m_question;
    bool m_isClosing = false, m_isAccepted = false;
};

}  // namespace zarn
