/*
 * Writes localized texts into labels and dropdowns, and aligns labels by language. The template
 * shorthand attaches a LocalizatorRichText to a label and stores the text id in it; Localize later
 * turns that id into text, updates the layouts and, if asked, checks that it fits. OnCreated only
 * logs a missing control, so Localize tests for it again.
 */
#include "client/texts/Localizators.h"

#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/ParamNames.h"
#include "client/texts/PersistentLocalizationRepository.h"
#include "core/parameters/ParamNames.h"
#include "core/scene/EngineUtils.h"
#include "platform/scene/FindNearest.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/controls/Dropdown.h"

namespace zarn {
namespace {

ParamsPairList PathOf(const auto& place) {
    return {{CEParamNameS::SceneObjectPath, EngineUtils::GetHierarchy(place)}};
}

/// The object's own label, or its caption.
TextLabel& LabelOf(SceneObject& object) {
    const auto hasLabel = [](SceneObject& inner) { return inner.GetComponent<TextLabel>() != nullptr; };
    // The object's own label wins; otherwise the search goes out from its transform. Finding none
    // throws, so callers can use the reference without a test.
    SceneObject* found = hasLabel(object) ? &object : FindNearest(object.GetTransform(), hasLabel);
    if (!found) throw FormatException("There is no label for the text");
    return *found->GetComponent<TextLabel>();
}

const TemplateShorthand kText([](SceneObject& object, DataFields& data) {
    if (const auto id = data.Get<LocalizationStringIds>("Text")) {
        SceneObject& label = LabelOf(object).Object();
        // An existing localizator is reused, so that two of them do not end up writing to one
        // label. It sits on the label's object, which may differ from the template's, because
        // Localize looks for the label on its own object.
        auto* localizator = label.GetComponent<LocalizatorRichText>();
        (localizator ? *localizator : label.AddComponent<LocalizatorRichText>()).LocalizationStringId = *id;
    }
    if (const auto text = data.Get<std::string>("RawText")) LabelOf(object).SetText(*text);
    if (const auto size = data.Get<float>("FontSize")) LabelOf(object).FontSize = *size;
    if (const auto align = data.Get<TextAlign>("Align")) LabelOf(object).Align = *align;
});

const TemplateClass<LocalizatorRichText> kLocalizatorRichText;
const TemplateClass<LocalizatorRichDropdown> kLocalizatorRichDropdown;
const TemplateClass<CustomizerRichLocalizableText> kCustomizerRichLocalizableText;

}  // namespace

void LocalizatorRichText::DataParts(DataFields& data) {
    data("LocalizationStringId", LocalizationStringId);
    data("LocalizationStringIdFormat", LocalizationStringIdFormat);
    data("NeedToRecalculateLayoutAfterLocalization", NeedToRecalculateLayoutAfterLocalization);
    data("DisableBoundsCheck", DisableBoundsCheck);
}

void LocalizatorRichText::OnCreated() {
    if (Object().GetComponent<TextLabel>()) return;
    HVLogger::Error("LocalizatorRichText::Could not get the text component", PathOf(Object()));
}

void LocalizatorRichText::Localize() {
    TextLabel* label = Object().GetComponent<TextLabel>();
    // Without a localization the label keeps what it shows, such as the RawText of its template.
    if (!label || !Localization::Exists()) return;

    std::string text = Localized(LocalizationStringId);
    if (text.empty()) {
        ParamsPairList parameters = PathOf(*this);
        parameters.Add(CEParamNameI::StringId, static_cast<int>(LocalizationStringId));
        HVLogger::Error("LocalizatorRichText::Could not get the string", parameters);
    }
    label->SetText(LocalizationStringIdFormat ? Localized(*LocalizationStringIdFormat, text) : text);
    if (NeedToRecalculateLayoutAfterLocalization) RecalculateLayoutsAround(Object());
    // Comes after the layouts, so that the text is measured against the element's new size; with
    // the default flag it does not run.
    if (!DisableBoundsCheck) RichTextBoundariesChecker::CheckBoundaries(*label, LocalizationStringId);
}

void LocalizatorRichDropdown::DataParts(DataFields& data) { data("OptionsStrings", OptionsStrings); }

void LocalizatorRichDropdown::OnCreated() {
    if (Object().GetComponent<Dropdown>()) return;
    HVLogger::Error("LocalizatorRichDropdown::The dropdown component is missing", PathOf(Object()));
}

void LocalizatorRichDropdown::Localize() {
    Dropdown* dropdown = Object().GetComponent<Dropdown>();
    if (!dropdown) return;
    std::vector<std::string> options = dropdown->Options();
    // Ids and options pair up by position and the shorter list sets the limit: with 3 options and
    // 2 ids the third option keeps its text.
    for (std::size_t i = 0; i < std::min(options.size(), OptionsStrings.size()); ++i) {
        options[i] = Localized(OptionsStrings[i]);
    }
    dropdown->SetOptions(std::move(options));
}

void RichTextBoundariesChecker::CheckBoundaries(const TextLabel& text, LocalizationStringIds stringId) {
    // Both width and height must fit, and an exact fit passes: a text of 120 by 20 in an element
    // of 100 by 30 is logged for its width.
    if (glm::all(glm::lessThanEqual(text.Layout().Size(), RectOf(text).Size()))) return;
    const SystemLanguage language = PersistentLocalizationRepository::GetLastCachedLanguage();
    HVLogger::Error("RichTextBoundariesChecker::The text is out of bounds",
                    {{CEParamNameI::StringId, static_cast<int>(stringId)},
                     {CEParamNameS::SceneObjectPath, EngineUtils::GetHierarchy(text)},
                     {CEParamNameS::Locale, language},
                     {CEParamNameS::GameLanguage, language}});
}

void CustomizerRichLocalizableText::DataParts(DataFields& data) { data("Alignments", Alignments); }

void CustomizerRichLocalizableText::SetAlignmentByLanguage(SystemLanguage language) {
    TextLabel& label = LabelOf(Object());
    // Taken once, before the first override. If the label starts left-aligned and one language
    // maps to right, a later switch to an unlisted language gives left back rather than leaving
    // right.
    if (!m_defaultAlignment) m_defaultAlignment = label.Align;
    label.Align = Alignments.GetOr(language, *m_defaultAlignment);
}

}  // namespace zarn
