#pragma once
#include "client/gui/elements/UI.h"
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/texts/Localizators.h"

namespace zarn {

/// The usual window. It loads its view, shows it, moves it in and out, and closes at the view's "Close"
/// button, at a tap on the blur and at the back key. A derived class gives its traits and fills the view; see
/// the README.
template <std::derived_from<OrderedWindowAbstract> TView>
class ViewWindowLayer : public WindowUILayer,
                        public IAsyncPreparable,
                        public IAnimatableWindow,
                        public ILocalizable {
 public:
    using Interfaces = Types<ILocalizable>;
    using ViewType = TView;
    /// What a derived class takes as its first argument and hands on.
    struct Needs {
        std::shared_ptr<ViewLoader<TView>> Loader;
        std::shared_ptr<UILayerStorage> Storage;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    TView& WindowView() override { return m_loader->GetOrLoadWindow(); }
    Task<> PrepareAsync(CancellationToken token) override { co_await m_loader->GetAsync(std::move(token)); }
    void Localize() override {
        if (IsShown()) WriteTexts(WindowView());
    }

 protected:
    /// With `CanBeCancelled` off, only the button closes it.
    ViewWindowLayer(const Needs& needs, WindowTraits traits)
        : WindowUILayer(needs.Storage, needs.Screens, std::move(traits)), m_loader(needs.Loader) {
        if (m_traits.CanBeCancelled && !m_traits.OnClickOnBlur)
            m_traits.OnClickOnBlur = [this] { CloseWindow(); };
    }

    /// Before the view is shown; a window with nothing to show may close itself.
    virtual void OnOpening(TView&) {}
    /// The texts that the template does not have: after OnOpening, and whenever the language changes.
    virtual void WriteTexts(TView&) {}
    virtual void OnClosing(TView&) {}

    void OnEscOrBackPressed() override {
        if (m_traits.CanBeCancelled) CloseWindow();
    }

 private:
    void SetSortingOrder(int order) final { WindowView().SetSortingOrder(order); }
    void OpenInternal() final {
        TView& view = WindowView();
        if (view.CloseButton)
            WhileOpen += view.CloseButton->OnSinglePressEvent.Subscribe([this] { CloseWindow(); });
        OnOpening(view);
        if (!IsShown()) return;  // it has closed itself
        WriteTexts(view);
        view.Show();
    }
    void CloseInternal() final {
        WindowView().Hide();
        OnClosing(WindowView());
    }

    const std::shared_ptr<ViewLoader<TView>> m_loader;
};

/// Makes a window a place of the scene, with its view from that template.
template <class Layer>
void BindWindow(Container& container, std::string templatePath, Transform& parent = UI::Root()) {
    BindViewLoader<typename Layer::ViewType>(container, std::move(templatePath), parent);
    container.BindInterfacesAndSelfTo<Layer>().NonLazy();
}

}  // namespace zarn
