#include "platform/device/Application.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

/// Opens the links in the label of its object, which has to take hits. Never for what players have written.
class UILinkClickHandler final : public Component, public PointerClickHandler {
 public:
    void OnPointerClick(const PointerEvent& event) override {
        const std::string link(Live(Object().GetComponent<TextLabel>())->LinkAt(event.Position));
        if (!link.empty()) Application::Current().OpenUrl(link);
    }
};
const TemplateClass<UILinkClickHandler> kUILinkClickHandler;

}  // namespace
}  // namespace zarn
