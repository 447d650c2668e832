/*
 * Builds one placeholder template on the first call and returns that same object on later ones;
 * the static reference keeps it alive, so what is returned does not dangle.
 */
#include "client/data/army/stats/ClientDeltaFieldsInvalidData.h"

#include "client/texts/LocalizationStringIds.h"

namespace zarn {

const DeltaFieldTemplate& ClientDeltaFieldsInvalidData::InvalidTemplate() {
    static const Ref<DeltaFieldTemplate> invalid = [] {
        const Ref<DeltaFieldTemplate> made = New<DeltaFieldTemplate>();
        made->Id = made->Name = made->Hint = -1;
        made->TemplateName = "delta_field_unknown";
        made->SpriteName = "";
        made->UnitString = static_cast<int>(LocalizationStringIds::UNITS_0);
        return made;
    }();
    return *invalid;
}

}  // namespace zarn
