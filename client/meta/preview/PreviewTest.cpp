/*
 * Reads a small collection from JSON and checks which config an entity gets. Id 1 stands in two
 * kinds, and twice among the units, so a search that mixed kinds or took a later entry would fail
 * here.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "client/meta/preview/PreviewTemplateCollection.h"
#include "platform/scene/DataFields.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::preview {
namespace {

template <class Kind>
Ref<Kind> WithId(int id) {
    const auto entity = New<Kind>();
    entity->Id = id;
    return entity;
}

TEST(PreviewTest, AnEntityHasTheFirstConfigOfItsOwnKindWithItsId) {
    PreviewTemplateCollection previews;
    DataFields::Convert(DataFields::Json::parse(R"({
        "Units": [{"Name": "Soldiers", "EmptySpotScale": 2, "Entities": [
            {"EntityID": 1, "ModelTemplate": "Footman"}, {"EntityID": 1, "ModelTemplate": "Twin"}]}],
        "Scrolls": [{"Entities": [{"EntityID": 1, "ModelTexture": "Fire"}]}]})"),
                        previews);
    using Model = ArmyTemplateEntityPreviewConfig;
    using Texture = ArmyTextureEntityPreviewConfig;
    // The entity only has to live through the call: the reference returned points into previews.
    const Model& footman = previews.GetConfig<Model>(WithId<UnitType>(1).get());
    EXPECT_EQ(footman.ModelTemplate, "Footman");
    EXPECT_EQ(footman.Group, "Soldiers");
    EXPECT_EQ(footman.EmptySpotScale, 2) << "it is the group's";
    EXPECT_EQ(previews.GetConfig<Texture>(WithId<ScrollType>(1).get()).ModelTexture, "Fire");
    // The scroll has an entry, but it holds a texture and no model, so the cast fails rather than
    // the search.
    EXPECT_THROW(previews.GetConfig<Model>(WithId<ScrollType>(1).get()), std::bad_cast);
    // No buildings were read, and the unit and scroll with the same id must not stand in.
    EXPECT_THROW(previews.GetConfig(WithId<BuildingType>(1).get()), NullReferenceException);
    EXPECT_THROW(previews.GetConfig(nullptr), NullReferenceException);
}

}  // namespace
}  // namespace zarn::preview
