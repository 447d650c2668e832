#pragma once
#include <optional>
#include <vector>

#include "client/texts/TextOrId.h"
#include "platform/scene/Component.h"

// Components that write the fixed texts of templates, each time they are enabled.
namespace zarn {

class DataFields;
class TextLabel;
enum class SystemLanguage : int;
enum class TextAlign : int;

/// What writes its texts anew when the language changes: a component, or a service that is bound as this.
class ILocalizable {
 public:
    virtual ~ILocalizable() = default;
    virtual void Localize() = 0;
};

class LocalizatorAbstract : public Component, public ILocalizable {
 protected:
    void OnEnabled() override { Localize(); }
};

/// For the label on its object. Templates mostly get it by saying `"Text": "CANCEL"`.
class LocalizatorRichText final : public LocalizatorAbstract {
 public:
    LocalizationStringIds LocalizationStringId = kNoTextId;
    /// A text that the first one is put into.
    std::optional<LocalizationStringIds> LocalizationStringIdFormat;
    /// Whether the layouts on and around the label follow the new text.
    bool NeedToRecalculateLayoutAfterLocalization = true;
    bool DisableBoundsCheck = true;

    void Localize() override;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
};

/// For the options of the dropdown on its object.
class LocalizatorRichDropdown final : public LocalizatorAbstract {
 public:
    std::vector<LocalizationStringIds> OptionsStrings;

    void Localize() override;
    void DataParts(DataFields& data);

 protected:
    void OnCreated() override;
};

namespace RichTextBoundariesChecker {

/// Logs a text that is larger than its element.
void CheckBoundaries(const TextLabel& text, LocalizationStringIds stringId);

}  // namespace RichTextBoundariesChecker

/// Aligns the label on its object otherwise in some languages.
class CustomizerRichLocalizableText final : public Component {
 public:
    Map<SystemLanguage, TextAlign> Alignments;

    void SetAlignmentByLanguage(SystemLanguage language);
    void DataParts(DataFields& data);

 private:
    std::optional<TextAlign> m_defaultAlignment;
};

}  // namespace zarn
