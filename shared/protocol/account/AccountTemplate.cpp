#include "shared/protocol/account/AccountTemplate.h"

#include "shared/protocol/economy/Upgrade.h"

namespace zarn {

RECORD(TemplateProfile, Entities, "com.holmvik.zarn.entities", 23,
       {
           FIELD(2, Upgrades),
           TEXT("TemplateProfile{, upl=<Upgrades>} <Entity>"),
       })

RECORD(Template, Entities, "com.holmvik.zarn.entities", 24,
       {
           FIELD(1, Confederation),
           FIELD(3, Resistance),
           TEXT("Template{f1=<Confederation>, f2=<Resistance>} <Entity>"),
       })

}  // namespace zarn
