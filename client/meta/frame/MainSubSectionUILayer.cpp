#include "client/meta/frame/MainSubSectionUILayer.h"

#include "client/gui/elements/InputKeyManager.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn::frame {

using enum MainSubSectionViewElements;

Task<> MainSubSectionUILayer::PrepareAsync(CancellationToken token) {
    try {
        co_await PrepareInternalAsync(std::move(token));
    } catch (const std::exception&) {
        HVLogger::Exception(fmt::format("Failed to prepare view of type {0}", ShortTypeName()),
                            std::current_exception());
    }
}

void MainSubSectionUILayer::GoToMainScreen() const {
    std::shared_ptr(Frame->Screens)->GoTo({LocationType::MainScreen});
}

void MainSubSectionUILayer::PrepareLayerToOpenInternal() {
    if (InputKeyManager* const keys = InputKeyManager::Instance())
        keys->AddCallback({this, &MainSubSectionUILayer::Back});
    PrepareTopBar();
    Frame->Background->Show();
    Frame->Background->SetBackgroundByScreen(m_viewSettings.ScreenBackground,
                                             Frame->Factions->SelectedFaction().Value());
}

void MainSubSectionUILayer::PrepareLayerToCloseInternal() {
    if (InputKeyManager* const keys = InputKeyManager::Instance())
        keys->RemoveCallback({this, &MainSubSectionUILayer::Back});
    Frame->Background->Hide();
}

void MainSubSectionUILayer::PrepareTopBar() {
    UIMainDefaultTopBar& bar = *Frame->TopBar;
    if (!Shows(TopBar)) return bar.Hide();
    bar.Show();
    for (const MainSubSectionViewElements element : {BackButton, FactionSelector})
        bar.SetMainSubSectionViewElementsEnabled(element, Shows(element));
    WhileOpen += bar.BackButton->OnSinglePressEvent.Subscribe([this] { HVSafeInvoke([this] { Back(); }); });
}

bool MainSubSectionUILayer::Shows(MainSubSectionViewElements elements) const {
    return (std::to_underlying(m_viewSettings.ViewElements) & std::to_underlying(elements)) ==
           std::to_underlying(elements);
}

}  // namespace zarn::frame
