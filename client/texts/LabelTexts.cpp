#include "client/texts/LabelTexts.h"

#include "client/layout/ManualLayout.h"
#include "client/texts/Localizators.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

/// Stands beside the label.
class LabelWriter final : public Component, public ILocalizable {
 public:
    void Follow(std::function<std::string()> text) {
        m_text = std::move(text);
        Write();
    }
    void Localize() override {
        if (!m_text || Label().GetText() != m_written) return;  // it says something else by now
        Write();
        RecalculateLayoutsAround(Object());
    }

 private:
    void Write() { Label().SetText(m_written = m_text()); }
    TextLabel& Label() const { return *Live(Object().GetComponent<TextLabel>()); }

    NotCopied<std::function<std::string()>> m_text;
    std::string m_written;
};

}  // namespace

void SetLocalizedText(const TextLabel& label, std::function<std::string()> text) {
    SceneObject& object = label.Object();
    // The template's text would come back with the next window.
    if (auto* const fixed = object.GetComponent<LocalizatorRichText>()) object.RemoveComponent(*fixed);
    auto* const writer = object.GetComponent<LabelWriter>();
    (writer ? *writer : object.AddComponent<LabelWriter>()).Follow(std::move(text));
}

void SetLocalizedText(const TextLabel& label, Text text) {
    SetLocalizedText(
        label, [text = std::move(text)] { return Localization::Instance().ParseLocalizationString(text); });
}

}  // namespace zarn
