/*
 * Fills a dictionary by walking the rows of its record type, so the lists need not be named here.
 */
#include "server/content/Dictionaries.h"

#include "shared/wire/records/RecordAccess.h"

namespace zarn::server {

void FillDictionary(HolmvikSerializable& dictionary, const std::vector<Ref<Entity>>& entities) {
    for (const Row& row : dictionary.recordType().Rows) {
        if (!row.IsMember()) continue;
        const Kind& list = *row.Type;
        std::vector<Ref<Entity>> members;
        std::ranges::copy_if(entities, std::back_inserter(members),
                             [&](const Ref<Entity>& entity) { return list.Member->Accepts(*entity); });
        std::byte* place =
            list.Container->Make(PlaceOf(dictionary, row), static_cast<int>(members.size())).Members;
        // Each write moves the place on by Stride bytes: with a Stride of 8, three members go to
        // offsets 0, 8 and 16.
        for (const Ref<Entity>& member : members)
            SetReference(std::exchange(place, place + list.Stride), member);
    }
}

}  // namespace zarn::server
