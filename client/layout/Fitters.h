#pragma once
#include <string>
#include <vector>

#include "client/layout/ManualLayout.h"

// Layouts that size one element.
namespace zarn {

/// Scales the element so that it fills its parent.
class ManualScaleFitter final : public AbstractManualLayout {
 public:
    bool SaveAspect = false;

    void Recalculate() override;
    void DataParts(DataFields& data);
};

/// Makes the element as large as its text: that of its own label, or else of the first one inside it. It
/// stops at MaxWidth and MaxHeight.
class ManualTextFitter final : public AbstractManualLayout {
 public:
    /// Which sides follow the text.
    NESTED_ENUM(WrapMode, Vertical, Horizontal, Both)
    /// An element nearby, by its name, for which there must be room as well while it is switched on.
    struct ExtraWrappingContent {
        std::string Name;
        float ExtraPadding = 0;

        void DataParts(DataFields& data);
    };

    WrapMode Wrap = WrapMode::Vertical;
    float MinWidth = 5, MinHeight = 5;
    std::vector<ExtraWrappingContent> Extras;
    Vector2 Paddings{0};
    bool RecalculatesSubLayouts = false;

    void Recalculate() override;
    void DataParts(DataFields& data);

 private:
    Vector2 SizeOfExtras() const;
};

/// Makes the element as wide as its text, within limits.
class ManualTextHorizontalFitter final : public AbstractManualLayout {
 public:
    float MinWidth = 5;
    bool UseMaxWidth = false;
    float MaxTextWidth = 100;

    void Recalculate() override;
    void DataParts(DataFields& data);
};

}  // namespace zarn
