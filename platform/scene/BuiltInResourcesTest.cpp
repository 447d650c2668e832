#include "platform/scene/BuiltInResources.h"

#include <gtest/gtest.h>

#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

struct Settings {
    int Value = 7;
};

class Counted : public Component {
 public:
    static inline int Created = 0;

 protected:
    void OnCreated() override { ++Created; }
};

class ResourcesTest : public testing::Test {
 protected:
    FrameLoop m_loop;
    Scenes m_scenes;
    BuiltInResources m_resources;
};

TEST_F(ResourcesTest, AssetsAreMadeOnceAndHaveAClass) {
    const auto registration =
        BuiltInResources::Asset("Settings", [] { return std::make_shared<Settings>(); });
    const std::shared_ptr<Settings> settings = m_resources.Load<Settings>("Settings");
    ASSERT_TRUE(settings);
    EXPECT_EQ(m_resources.Load<Settings>("Settings"), settings);
    EXPECT_FALSE(m_resources.Load<std::string>("Settings"));
    EXPECT_FALSE(m_resources.Load<Settings>("Other"));
    EXPECT_FALSE(m_resources.LoadTemplate("Settings"));
    m_resources.Unload("Settings");
    EXPECT_NE(m_resources.Load<Settings>("Settings"), settings);
    EXPECT_THROW((void)BuiltInResources::Asset("Settings", [] { return std::make_shared<Settings>(); }),
                 ArgumentException);
}

TEST_F(ResourcesTest, TemplatesSleepUntilTheyAreCopied) {
    const auto registration = BuiltInResources::Template("Row", [](Transform& parent) -> SceneObject& {
        SceneObject& row = SceneObject::Create("Row", &parent);
        row.AddComponent<Counted>();
        return row;
    });
    Counted::Created = 0;
    SceneObject* row = m_resources.LoadTemplate("Row");
    ASSERT_TRUE(row);
    EXPECT_EQ(m_resources.LoadTemplate("Row"), row);
    EXPECT_EQ(Counted::Created, 0);
    EXPECT_TRUE(SceneObject::Copy(*row).IsActive());
    EXPECT_EQ(Counted::Created, 1);
}

}  // namespace
}  // namespace zarn
