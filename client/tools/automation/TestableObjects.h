#pragma once
#include <string>
#include <vector>

#include "platform/scene/SceneObject.h"
#include "platform/values/Containers.h"

namespace zarn {
class DataFields;
}

namespace zarn::tools {

/// Gives its object an id by which tests find it, wherever it moves on the screen:
///
///     "Play": {"Use": "GreenButton", "TestableObjectComponent": {"ID": "ToBattle"}}
class TestableObjectComponent final : public Component {
 public:
    static constexpr const char* DEFAULT_ID = "None";

    std::string ID = DEFAULT_ID;

    void DataParts(DataFields& data);
};

/// Does the same for several objects of one template, which may share an id, and for its own:
///
///     "TestableObjectsList": {"ID": "Shop", "List": {"Buy": ["./BuyButton"], "Prices": ["./Price1",
///     "./Price2"]}}
class TestableObjectsList final : public Component {
 public:
    std::string ID = TestableObjectComponent::DEFAULT_ID;
    Map<std::string, std::vector<Live<SceneObject>>> List{Present};

    void DataParts(DataFields& data);

 protected:
    void OnCopied(const CopyMap& copies) override;
};

/// The first object with that id which can be seen; null for none.
SceneObject* FindTestableObject(std::string_view id);

/// All that can be seen, as JSON: by their ids, the paths of the objects.
std::string GetPathsDictionaryAsJson();

}  // namespace zarn::tools
