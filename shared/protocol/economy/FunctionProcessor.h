#pragma once
#include "core/logging/HVException.h"
#include "shared/protocol/economy/FunctionDescriptor.h"

namespace zarn {

/// A field could not be changed. The record is as it was.
class FunctionProcessorException : public HVException {
 public:
    TYPE_NAME("Holmvik.Zarn.ZarnCommon.UpgradesSystem.FunctionProcessing.FunctionProcessorException")

    FunctionProcessorException(const std::string& message, ParamsPairList parameters,
                               Ref<zarn::FunctionDescriptor> descriptor, std::exception_ptr inner = nullptr)
        : HVException(message, std::move(parameters), std::move(inner)),
          FunctionDescriptor(std::move(descriptor)) {}

    const Ref<zarn::FunctionDescriptor> FunctionDescriptor;  // absent when a field was copied
};

/// Carries out what upgrades and equipment say: it changes the fields of rule records by their names.
struct FunctionProcessor {
    /// Percentages are taken of the field of `entitySource`; without one, of the changed record's own.
    void ApplyFunction(Entity& entityToChange, const Ref<FunctionDescriptor>& functionDescriptor,
                       const Entity* entitySource = nullptr) const;
    /// Both are the same entity, as two records.
    void CopyField(const Entity& entityFrom, Entity& entityTo, std::string_view fieldName) const;
};

}  // namespace zarn
