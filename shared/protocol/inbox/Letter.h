#pragma once
#include "shared/wire/records/Record.h"

// Letters that the server writes to a player. Their texts and names of pictures can hold references to
// localized texts.

namespace zarn {

struct Products;

ENUM(LetterReadStatusEnum, NOT_READ = 0, READ = 1, HIDDEN = 2)

/// Whether a letter's reward was taken; NONE for a letter without one.
ENUM(LetterConsumeStatusEnum, NONE = 0, CONSUMED = 1, NOT_CONSUMED = 2)

ENUM(LetterCategoryEnum, COMMON = 0, SERVICE = 1, IMPORTANT = 2)

/// A letter as the list shows it.
struct LetterInfo : IObject {
    RECORD_CLASS(LetterInfo)
    Text Id;
    LetterReadStatusEnum ReadStatus{};
    LetterConsumeStatusEnum ConsumeStatus{};
    DateTime CreateTime;
    DateTime ExpirationTime;
    LetterCategoryEnum Category{};
    Text Caption;
    bool IsSilent{};  // does not open by itself
};

struct LetterButtonInfo : IObject {
    RECORD_CLASS(LetterButtonInfo)
    Text Url;  // where it leads: the type of a location and its arguments, with a semicolon between them
    Text LabelName;
    Text SpriteName;
    Text BackgroundSpriteName;
};

struct Letter : IObject {
    RECORD_CLASS(Letter)
    Text Id;
    LetterReadStatusEnum ReadStatus{};
    LetterConsumeStatusEnum ConsumeStatus{};
    DateTime CreateTime;
    DateTime ExpirationTime;
    LetterCategoryEnum Category{};
    Text Caption;
    Text Description;
    Text SpriteName;
    List<Ref<LetterButtonInfo>> ButtonsInfo;
    Ref<zarn::Products> Products;  // the reward
    bool IsSilent{};               // does not open by itself
};

}  // namespace zarn
