#include "shared/protocol/economy/DeltaFields.h"

namespace zarn {

RECORD(DeltaFieldGroup, Entities, "com.holmvik.zarn.entities.upgrade", 6009,
       {
           FIELD(1, GroupIndex),
           FIELD(2, Id),
           FIELD(3, Name),
           FIELD(4, TabIndex),
           TEXT("DeltaFieldGroup{id=<Id>, tabIndex=<TabIndex>, groupIndex=<GroupIndex>, name=<Name>}"),
       })

RECORD(DeltaFieldTemplate, Entities, "com.holmvik.zarn.entities.upgrade", 6010,
       {
           FIELD(1, FieldGroupId),
           FIELD(2, FieldName),
           FIELD(3, Hint),
           FIELD(4, Id),
           FIELD(5, Name),
           FIELD(6, TemplateName),
           FIELD(7, SpriteName),
           FIELD(8, BenefitInversion),
           FIELD(9, UnitString),
           FIELD(10, IsBad),
           FIELD(11, Description),
           TEXT("DeltaFieldTemplate{id=<Id>, fieldGroupId=<FieldGroupId>, name=<Name>, "
                "description=<Description>, hint=<Hint>, spriteName='<SpriteName>', "
                "templateName='<TemplateName>', fieldName='<FieldName>', "
                "benefitInversion=<BenefitInversion>, unitString=<UnitString>, isBad=<IsBad>}"),
       })

RECORD(DeltaFieldValue, Entities, "com.holmvik.zarn.entities.upgrade", 6011,
       {
           FIELD(1, Arguments),
           FIELD(2, Entity),
           FIELD(3, EntityWithField),
           FIELD(4, TemplateId),
           FIELD(5, Id),
           TEXT("DeltaFieldValue{id=<Id>, entity=<Entity>, templateId=<TemplateId>, "
                "entityWithField=<EntityWithField>, arguments=<Arguments>}"),
       })

RECORD(DeltaUnitFieldValue, Entities, "com.holmvik.zarn.entities.upgrade", 6020,
       {
           FIELD(1, Arguments),
           FIELD(2, Entity),
           FIELD(3, EntityWithField),
           FIELD(4, TemplateId),
           FIELD(5, Id),
           TEXT("DeltaUnitFieldValue{} <DeltaFieldValue>"),
       })

RECORD(DeltaBuildingFieldValue, Entities, "com.holmvik.zarn.entities.upgrade", 6017,
       {
           FIELD(1, Arguments),
           FIELD(2, Entity),
           FIELD(3, EntityWithField),
           FIELD(4, TemplateId),
           FIELD(5, Id),
           TEXT("DeltaBuildingFieldValue{} <DeltaFieldValue>"),
       })

RECORD(DeltaScrollFieldValue, Entities, "com.holmvik.zarn.entities.upgrade", 6019,
       {
           FIELD(1, Arguments),
           FIELD(2, Entity),
           FIELD(3, EntityWithField),
           FIELD(4, TemplateId),
           FIELD(5, Id),
           TEXT("DeltaScrollFieldValue{} <DeltaFieldValue>"),
       })

RECORD(DeltaFeatureFieldValue, Entities, "com.holmvik.zarn.entities.upgrade", 6018,
       {
           FIELD(1, Arguments),
           FIELD(2, Entity),
           FIELD(3, EntityWithField),
           FIELD(4, TemplateId),
           FIELD(5, Id),
           TEXT("DeltaFeatureFieldValue{} <DeltaFieldValue>"),
       })

RECORD(FeatureHint, Entities, "com.holmvik.zarn.entities.upgrade", 6012,
       {
           FIELD(1, Description),
           FIELD(2, Entity),
           FIELD(3, SpriteName),
           FIELD(4, SubTitle),
           FIELD(5, Title),
           FIELD(6, DeltaFieldValues),
           FIELD(7, HintType),
           FIELD(8, Id),
           TEXT("FeatureHint{entity=<Entity>, title=<Title>, subTitle=<SubTitle>, "
                "description=<Description>, spriteName='<SpriteName>', "
                "deltaFieldValues=<DeltaFieldValues>, hintType='<HintType>'}"),
       })

}  // namespace zarn
