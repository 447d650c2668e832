#pragma once
#include <functional>
#include <optional>
#include <string>

#include "platform/tasks/Cancellation.h"

namespace zarn {

enum class RarityEnum : int;

/// What a hint says. Blank texts are left out.
struct RichHintData {
    /// For buttons: without it they show the description alone.
    bool UseRichHint = false;
    /// Colours the header also where there is no rarity.
    bool ShowNeutralRarity = false;
    std::string TitleText, SubtitleText, DescriptionText;
    std::optional<RarityEnum> Rarity;
    /// Closes the hint early.
    zarn::CancellationToken CancellationToken;
};

using OnHintBuildDelegate = std::function<RichHintData()>;

}  // namespace zarn
