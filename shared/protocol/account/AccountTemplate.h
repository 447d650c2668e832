#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct UpgradeLevel;

struct TemplateProfile : Entity {
    RECORD_CLASS(TemplateProfile)
    List<Ref<UpgradeLevel>> Upgrades;
};

/// What an account made from it starts with.
struct Template : Entity {
    RECORD_CLASS(Template)
    Ref<TemplateProfile> Confederation;
    Ref<TemplateProfile> Resistance;
};

}  // namespace zarn
