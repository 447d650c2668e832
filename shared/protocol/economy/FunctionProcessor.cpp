#include "shared/protocol/economy/FunctionProcessor.h"

#include "core/collections/DictionaryUtils.h"
#include "core/logging/HVAsserter.h"
#include "core/parameters/ParamNames.h"
#include "shared/utils/ParamNames.h"
#include "shared/wire/records/FieldNumbers.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn {
namespace {

using Function = int (*)(int old, int base, int value);

const Map<Text, Function>& Functions() {
    static const Map<Text, Function> functions{
        {FunctionNames::Add, [](int old, int, int value) { return old + value; }},
        {FunctionNames::Perc, [](int old, int base, int value) { return old + base * value / 100; }},
        {FunctionNames::Set, [](int, int, int value) { return value; }},
    };
    return functions;
}

[[noreturn]] void Fail(std::string_view problem, ParamsPairList parameters, const Entity& entity,
                       const Ref<FunctionDescriptor>& descriptor, std::exception_ptr inner = nullptr) {
    parameters.Add(CEParamNameS::EntityTypeName, entity.recordType().FullName);
    if (descriptor) {
        parameters.Add(CEParamNameS::Class, descriptor->ClassName);
        parameters.Add(CEParamNameS::FunctionName, descriptor->FunctionName);
    }
    throw FunctionProcessorException(fmt::format("FunctionProcessor.ApplyFunction::{}", problem),
                                     std::move(parameters), descriptor, std::move(inner));
}

const Row& FieldOf(const Entity& entity, std::string_view name, const Ref<FunctionDescriptor>& descriptor) {
    const Row* field = FindField(entity.recordType(), name);
    if (!field) Fail("Unknown field", {{CEParamNameS::FieldName, name}}, entity, descriptor);
    return *field;
}

int NumberOf(const Entity& entity, const Row& field, const Ref<FunctionDescriptor>& descriptor) {
    try {
        return FieldNumber(*field.Type, PlaceOf(entity, field));
    } catch (const Exception&) {
        Fail("Invalid field type", {{CEParamNameS::FieldName, field.Name}}, entity, descriptor,
             std::current_exception());
    }
}

}  // namespace

void FunctionProcessor::ApplyFunction(Entity& entityToChange,
                                      const Ref<FunctionDescriptor>& functionDescriptor,
                                      const Entity* entitySource) const {
    const Entity& source = entitySource ? *entitySource : entityToChange;
    if (&source.recordType() != &entityToChange.recordType()) {
        Fail("entityToChange and entitySource should have the same type!",
             {{CEParamNameS::Entity, entityToChange.ToString()}}, entityToChange, functionDescriptor);
    }
    const Row& field = FieldOf(entityToChange, functionDescriptor->FieldName, functionDescriptor);
    const int base = NumberOf(source, field, functionDescriptor);
    const int old = NumberOf(entityToChange, field, functionDescriptor);
    const Function function = GetValueEx(Functions(), functionDescriptor->FunctionName);
    try {
        SetFieldNumber(*field.Type, PlaceOf(entityToChange, field),
                       function(old, base, functionDescriptor->Value));
    } catch (const Exception&) {
        Fail("Exception while changing type of property value", {{CEParamNameS::FieldName, field.Name}},
             entityToChange, functionDescriptor, std::current_exception());
    }
}

void FunctionProcessor::CopyField(const Entity& entityFrom, Entity& entityTo,
                                  std::string_view fieldName) const {
    HVAsserter::Assert(entityFrom.Id == entityTo.Id && entityFrom.EntityType() == entityTo.EntityType());
    const Ref<FunctionDescriptor> descriptor = New<FunctionDescriptor>();
    descriptor->FunctionName = FunctionNames::Set;
    descriptor->FieldName = fieldName;
    descriptor->EntityId = entityFrom.Id;
    descriptor->EntityType = entityFrom.EntityType();
    descriptor->Value = NumberOf(entityFrom, FieldOf(entityFrom, fieldName, nullptr), nullptr);
    ApplyFunction(entityTo, descriptor);
}

}  // namespace zarn
