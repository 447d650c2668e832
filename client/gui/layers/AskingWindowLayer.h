#pragma once
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/windows/DialogWindowUIService.h"

namespace zarn {

/// A window that somebody waits for. The answer is Ok when the derived class calls Accept, mostly at the
/// press of a button, and Cancel when the window closes in any other way.
template <std::derived_from<OrderedWindowAbstract> TView>
class AskingWindowLayer : public ViewWindowLayer<TView> {
    using Base = ViewWindowLayer<TView>;

 public:
    void CloseWindow() override {
        if (!std::exchange(m_isClosing, true)) Base::CloseWindow();
    }

 protected:
    using Base::Base;

    /// A window that is open makes way first. Cancelling the token closes it.
    Task<UIDialogWindowResult> AskAsync(std::shared_ptr<const IDataToGo> data, CancellationToken token) {
        const auto self = this->shared_from_this();
        const auto screens = this->Dispatcher();
        if (this->IsShown()) CloseWindow();
        co_await WaitWhile([this] { return this->IsShown(); }, token);
        m_isClosing = m_isAccepted = false;
        try {
            co_await screens->GoToAndWaitForCloseAsync({this->Location(), std::move(data)}, token);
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
    bool m_isClosing = false, m_isAccepted = false;
};

}  // namespace zarn
