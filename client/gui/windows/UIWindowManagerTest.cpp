/*
 * Runs the same expectations against two window managers, chosen by the bool parameter. Windows
 * write each hook they receive into a shared list of notes, and the tests compare that list with
 * the expected order, taking it empty between steps. One test uses a real universal window
 * instead, to check how it follows its manager.
 */
#include "client/gui/windows/UIWindowManager.h"

#include "client/gui/testing/TestScreen.h"
#include "client/gui/windows/UniversalWindow.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using Depth = GUIManagedWindowDepth;

struct NotingWindow final : UIManagedWindowBehaviour {
    WindowTraits Traits() const override { return Given; }
    void OnWindowShow(const WindowHandlePtr&) override { Note("show"); }
    void OnWindowActivate(const WindowHandlePtr& handle) override {
        UIManagedWindowBehaviour::OnWindowActivate(handle);
        Note("activate");
        // Runs after the note is taken, so whatever the callback shows is noted behind this
        // activation.
        if (Activated) Activated(handle);
    }
    void OnWindowDeactivate(const WindowHandlePtr& handle) override {
        UIManagedWindowBehaviour::OnWindowDeactivate(handle);
        Note("deactivate");
    }
    void OnWindowClose(const WindowHandlePtr& handle) override {
        UIManagedWindowBehaviour::OnWindowClose(handle);
        Note("close");
    }
    void OnWindowCancel(const WindowHandlePtr&) override { Note("cancel"); }
    void Note(const char* what) const { Notes->push_back(Object().Name + " " + what); }

    WindowTraits Given;
    std::function<void(const WindowHandlePtr&)> Activated;
    std::vector<std::string>* Notes = nullptr;
};

/// Both kinds of manager: the one of scenes with layers, and the one of scenes without.
class WindowManagersTest : public GuiTest, public testing::WithParamInterface<bool> {
 protected:
    WindowManagersTest() {
        Start();
        Manager = GetParam() ? &Get<IUIWindowManager>()
                             : &SceneObject::Create("Manager").AddComponent<UIWindowManager>();
    }
    // Closing calls the hooks, which still write into Notes. In the destructor's body that member
    // is alive.
    ~WindowManagersTest() override { Manager->CloseAll(); }

    NotingWindow& Window(std::string name, WindowTraits traits = {.DeactivateOtherWindows = true}) {
        SceneObject& object = MakeFrom(R"({"Use": "Overlay"})");
        object.Name = std::move(name);
        auto& window = object.AddComponent<NotingWindow>();
        window.Given = std::move(traits);
        window.Notes = &Notes;
        return window;
    }
    std::vector<std::string> TakeNotes() { return std::exchange(Notes, {}); }

    IUIWindowManager* Manager;
    std::vector<std::string> Notes;
};

// Bool() gives false and true: false adds a UIWindowManager to a new object, true takes the
// manager that the container provides.
INSTANTIATE_TEST_SUITE_P(WithLayers, WindowManagersTest, testing::Bool());

TEST_P(WindowManagersTest, AUniversalWindowIsOpenOnceAlsoWhereItWaits) {
    auto& window = MakeFrom(R"({"Use": "Overlay"})").AddComponent<UIMainAbstractUniversalWindow>();
    // The deleter does nothing, as the shared pointer must not destroy a manager that belongs to
    // the scene or the container.
    window.Construct(std::shared_ptr<IUIWindowManager>(Manager, [](auto*) {}));
    const WindowHandlePtr above = Manager->WindowShow(Window("above"), Depth::ImportantWindow);
    window.ShowWindow();
    window.ShowWindow();
    EXPECT_TRUE(window.IsOpen());
    // One for "above" and one for the universal window, whose second ShowWindow was only logged.
    EXPECT_EQ(Manager->Windows().size(), 2);
    window.Close();
    EXPECT_FALSE(window.IsOpen());
    // The window was closed while waiting, so it had no close hook and still holds its old handle.
    // It counts as closed because the manager no longer lists that handle.
    EXPECT_THROW(window.Close(), InvalidOperationException);

    window.ShowWindow();
    Manager->WindowClose(above);
    EXPECT_EQ(Manager->ActiveWindow()->Window.Get(), &window);
    // The back key reaches OnWindowCancel, which calls Close.
    PressBack();
    EXPECT_FALSE(window.IsOpen());
}

TEST_P(WindowManagersTest, TheTopWindowIsActiveAndHasTheBackKey) {
    NotingWindow &a = Window("a"), &b = Window("b");
    Manager->WindowShow(a, Depth::CommonWindow);
    const WindowHandlePtr handle = Manager->WindowShow(b, Depth::CommonWindow);
    // The former top is deactivated before the new window is shown, so the two are not active
    // together.
    EXPECT_THAT(TakeNotes(), ElementsAre("a show", "a activate", "a deactivate", "b show", "b activate"));
    EXPECT_GT(b.Canvas().SortOrder, a.Canvas().SortOrder);

    // NotingWindow merely notes the cancel and stays open, hence the explicit WindowClose after
    // it.
    PressBack();
    Manager->WindowClose(handle);
    PressBack();
    // "a" is activated again without a second "a show", since its handle was Deactivated and not
    // None.
    EXPECT_THAT(TakeNotes(), ElementsAre("b cancel", "b deactivate", "b close", "a activate", "a cancel"));
}

TEST_P(WindowManagersTest, ALowerWindowWaitsUnseen) {
    const WindowHandlePtr error =
        Manager->WindowShow(Window("error", {.Depth = Depth::NetworkOrError}), Depth::NetworkOrError);
    // Drops the show and activate notes of "error", so that the next check sees just what "shop"
    // causes.
    TakeNotes();
    Manager->WindowShow(Window("shop"), Depth::CommonWindow);
    EXPECT_THAT(TakeNotes(), testing::IsEmpty());
    Manager->WindowClose(error);
    // Both hooks of the closing window are done before the waiting one gets its very first show.
    EXPECT_THAT(TakeNotes(), ElementsAre("error deactivate", "error close", "shop show", "shop activate"));
}

TEST_P(WindowManagersTest, OfManyDiscardableWindowsTheLowestAndTheTwoHighestStay) {
    for (const char* name : {"a", "b", "c", "d", "e"}) {
        Manager->WindowShow(Window(name, {.CanBeDiscarded = true, .DeactivateOtherWindows = true}),
                            Depth::CommonWindow);
    }
    std::string left;
    for (const WindowHandlePtr& handle : Manager->Windows()) left += handle->Window->Object().Name;
    // UIWindowManager discards after each show: "d" makes four and drops "b", then "e" drops "c",
    // which leaves a, d and e.
    EXPECT_EQ(left, "ade");
}

TEST_P(WindowManagersTest, WindowsThatKeepShowingOneAnotherAreStopped) {
    int stops = 0;
    const Subscription stopping = Manager->OnEndlessCycle.Subscribe([&stops] { ++stops; });
    std::function<void(const WindowHandlePtr&)> showTwoMore;
    // Captures showTwoMore by reference, because it is filled further down, before the first call.
    const auto show = [&] {
        NotingWindow& next = Window("next");
        next.Activated = showTwoMore;
        Manager->WindowShow(next, Depth::CommonWindow);
    };
    // Each activation shows two more windows of equal depth, which land on top and are activated
    // in turn, so without a limit this would never return.
    showTwoMore = [&](const WindowHandlePtr&) {
        show();
        show();
    };
    show();
    // However many nested calls are cut off, the event and the error come once.
    EXPECT_EQ(stops, 1);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
}

}  // namespace
}  // namespace zarn
