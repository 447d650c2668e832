#include "shared/protocol/economy/DiffConverter.h"

#include "core/collections/DictionaryUtils.h"
#include "shared/protocol/economy/FunctionDescriptor.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/utils/ParamNames.h"

namespace zarn {
namespace {

void Change(FieldDifferences& differences, const FunctionDescriptor& descriptor) {
    const bool isAddition = descriptor.FunctionName == FunctionNames::Add;
    if (!isAddition && descriptor.FunctionName != FunctionNames::Set) {
        throw DiffConverterException("Invalid function name",
                                     {{CEParamNameS::FunctionName, descriptor.FunctionName}});
    }
    const EntityField field{descriptor.EntityType, descriptor.EntityId, descriptor.FieldName};
    const int before = isAddition ? differences.GetOr(field, 0) : 0;
    differences.Set(field, before + descriptor.Value);
}

}  // namespace

FieldDifferences DiffConverter::Convert(const Array<Ref<FunctionDescriptor>>& functionDescriptors) {
    FieldDifferences differences{Present};
    for (const Ref<FunctionDescriptor>& descriptor : functionDescriptors) Change(differences, *descriptor);
    return differences;
}

FieldDifferences DiffConverter::Convert(std::span<const Ref<UpgradeLevel>> upgradeLevels) {
    FieldDifferences differences{Present};
    for (const Ref<UpgradeLevel>& level : upgradeLevels) {
        for (const Ref<FunctionDescriptor>& descriptor : level->Actions) Change(differences, *descriptor);
    }
    return differences;
}

FieldDifferences DiffConverter::Convert(const EquipmentLevelType& item, int wearerId) {
    return Convert(GetValueEx(item.ActionsByTypeId, wearerId)->Actions);
}

}  // namespace zarn
