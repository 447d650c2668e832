/*
 * Builds small scenes by hand and checks the helpers that look up, list, change and destroy many
 * objects at once, along with the lookup of single components and the random choices. The scene
 * tests hang their objects under one root and compare the results by address, so order and repeats
 * count too. Failures that a helper swallows are checked through the entries of the test log.
 * Where something is destroyed only at the end of a frame, the test runs one before it looks. The
 * random tests need no scene and fix the seed instead.
 */
#include "core/scene/EngineUtils.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/logging/HVException.h"
#include "core/scene/ComponentLookup.h"
#include "core/testing/TestLog.h"
#include "core/values/RandomChoice.h"
#include "platform/scene/BuiltInResources.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::EngineUtils {
namespace {

using testing::ElementsAre;

// Members are built in the order they stand in, so the loop, the scenes and the log are there
// before the root is created. The root is held by reference only; the fixture does not delete it.
class EngineUtilsTest : public testing::Test {
 protected:
    static SceneObject& Child(const char* name, SceneObject& parent) {
        return SceneObject::Create(name, &parent.GetTransform());
    }

    FrameLoop m_loop;
    Scenes m_scenes;
    TestLog m_log;
    SceneObject& m_root = SceneObject::Create("Root");
};

TEST_F(EngineUtilsTest, AMissingComponentIsAddedOrReportedAsTheOptionSays) {
    struct Case {
        GetterComponentOption Option;
        bool IsAdded, IsError;
    };
    using enum GetterComponentOption;
    for (const Case& expected :
         {Case{NotNecessarily, false, false}, Case{Required, true, false},
          Case{RequiredButWithoutAdding, false, true}, Case{StrictlyRequired, true, true}}) {
        // Each case gets a new child, or a component added for one option would be found by the
        // next.
        SceneObject& object = Child("object", m_root);
        const auto result = GetComponentOnce<DetailGroup>(object, expected.Option);
        EXPECT_EQ(result.Component != nullptr, expected.IsAdded);
        // Holds for null as well: where nothing was added, the object has no component either.
        EXPECT_EQ(object.GetComponent<DetailGroup>(), result.Component);
        EXPECT_EQ(result.Error, expected.IsError ? "Component DetailGroup is not found" : "");
    }
    // The cases above added components to children only, so the root still has none. The log holds
    // this one entry because GetComponentOnce hands its errors back instead of logging them.
    EXPECT_EQ(CheckedGetComponentOnceRequired<DetailGroup>(m_root, "View"), nullptr);
    EXPECT_THAT(m_log.Entries, ElementsAre("E View::Error while getting component"));
}

TEST_F(EngineUtilsTest, OfSeveralComponentsTheFirstStays) {
    DetailGroup& first = m_root.AddComponent<DetailGroup>();
    m_root.AddComponent<DetailGroup>();
    m_root.AddComponent<DetailGroup>();
    const auto result = GetComponentOnce<DetailGroup>(m_root, GetterComponentOption::NotNecessarily);
    // The error counts all three, yet the first is kept. The other two are gone without a frame
    // being run.
    EXPECT_EQ(result.Error, "Multiple components DetailGroup (3)");
    EXPECT_THAT(m_root.GetComponents<DetailGroup>(), ElementsAre(&first));
    // By now a single component is left, so the checked lookup has nothing to log.
    EXPECT_EQ(CheckedGetComponentOnce<DetailGroup>(m_root, GetterComponentOption::Required), &first);
    EXPECT_TRUE(m_log.Entries.empty());
}

TEST_F(EngineUtilsTest, ATreeHasATextAndPaths) {
    SceneObject& child = Child("Child", m_root);
    SceneObject& leaf = Child("Leaf", child);
    child.SetActive(false);
    leaf.AddComponent<DetailGroup>().SetEnabled(false);
    // The mark shows an object's own switch: Leaf has "[X]" although its parent is off. Each level
    // indents by two spaces, and a Transform, which has no mark, is moved four more to line up
    // with the names.
    EXPECT_EQ(PrintHierarchy(m_root),
              "[X] Root\n"
              "      Transform\n"
              "  [ ] Child\n"
              "        Transform\n"
              "    [X] Leaf\n"
              "          Transform\n"
              "      [ ] DetailGroup\n");
    EXPECT_EQ(GetHierarchy(leaf), "/Root/Child/Leaf");
    EXPECT_EQ(GetHierarchy(*leaf.GetComponent<DetailGroup>()), "/Root/Child/Leaf/DetailGroup");
    // The search enters inactive objects, takes in the root itself and minds upper and lower case.
    EXPECT_EQ(FindTransform(m_root.GetTransform(), "Leaf"), &leaf.GetTransform());
    EXPECT_EQ(FindTransform(m_root.GetTransform(), "Root"), &m_root.GetTransform());
    EXPECT_EQ(FindTransform(m_root.GetTransform(), "root"), nullptr);
}

TEST_F(EngineUtilsTest, DestroyedObjectsAreLeftOutAndLogged) {
    const std::vector<Live<SceneObject>> objects{&Child("a", m_root), &Child("b", m_root),
                                                 &Child("c", m_root)};
    // Takes effect at once, so the Live reference in the middle of the list already counts as
    // absent below.
    objects[1]->DestroyNow();
    SetActive(objects, false, &m_root);
    EXPECT_FALSE(objects[0]->IsActive() || objects[2]->IsActive());
    // The one entry is for "b"; the objects before and after it are still switched off.
    EXPECT_EQ(m_log.Entries.size(), 1u);
    EXPECT_EQ(ToFormattedString(objects), "[a, null, c]");
    // "a" and "c" are inactive now and "b" is destroyed, which leaves nothing to list.
    EXPECT_TRUE(GetChildrenSceneObjects(m_root.GetTransform(), Inactive::Skip).empty());

    DestroyAllChildren(m_root.GetTransform());
    m_loop.RunFrame();
    EXPECT_EQ(m_root.GetTransform().ChildCount(), 0);
}

TEST_F(EngineUtilsTest, ComponentsOfSeveralTreesAreGathered) {
    SceneObject &tank = Child("tank", m_root), &gun = Child("gun", tank), &hidden = Child("hidden", tank);
    for (SceneObject* object : {&tank, &gun, &hidden}) object->AddComponent<DetailGroup>();
    hidden.SetActive(false);
    const std::vector<SceneObject*> trees{&gun, nullptr, &tank};
    const std::vector<DetailGroup*> groups = GetComponentsInSceneObjects<DetailGroup>(trees);
    // The tree of gun gives gun, the null is passed over, and the tree of tank gives tank and gun
    // again: repeats are kept. The inactive hidden is left out.
    EXPECT_THAT(GetSceneObjectsInComponents(groups), ElementsAre(&gun, &tank, &gun));

    std::string names;
    ForEachComponents<DetailGroup>(m_root.GetTransform(), [&](const DetailGroup& group) {
        names += group.Object().Name + " ";
        if (&group.Object() == &gun) throw InvalidOperationException("broken");
    });
    // This walk takes inactive objects too, and the exception at gun is logged without keeping
    // hidden from its turn.
    EXPECT_EQ(names, "tank gun hidden ");
    EXPECT_EQ(m_log.Entries.size(), 1u);

    names.clear();
    ForEachComponents<DetailGroup>(m_root.GetTransform(), [&](const DetailGroup& group) {
        // Runs in the first call, which is for tank. The walk has already listed gun by then, but
        // checks its Live reference before calling.
        if (names.empty()) gun.DestroyNow();
        names += group.Object().Name + " ";
    });
    EXPECT_THAT(names, testing::Not(testing::HasSubstr("gun")));
}

TEST_F(EngineUtilsTest, TemplatesComeWithTheApplication) {
    BuiltInResources resources;
    const auto registration = BuiltInResources::Template(
        "Tank", [](Transform& parent) -> SceneObject& { return SceneObject::Create("Tank", &parent); });
    SceneObject& tank = InstantiateTemplateFromResourcesUnsafe("Tank", &m_root.GetTransform());
    EXPECT_EQ(GetHierarchy(tank), "/Root/Tank");
    EXPECT_TRUE(tank.IsActive());
    // Nothing is registered under this name.
    EXPECT_THROW(InstantiateTemplateFromResourcesUnsafe("Ship", nullptr), HVException);
}

TEST(RandomChoiceTest, WeightsDecideAndTheFirstOfNoWeightsWins) {
    using Choice = ProbabilityPair<std::string>;
    Random::SetSeed(5);
    // Starts at a value that no call here would give, to show that the index is written even when
    // the list is empty.
    int index = 7;
    EXPECT_EQ(RandomProbabilityObject(std::vector<Choice>(), &index), nullptr);
    EXPECT_EQ(index, -1);
    const std::vector<Choice> none{{0, "a"}, {0, "b"}};
    EXPECT_EQ(*RandomProbabilityObject(none, &index), "a");
    EXPECT_EQ(index, 0);

    const std::vector<Choice> weighted{{1, "a"}, {3, "b"}};
    int count = 0;
    for (int i = 0; i < 4000; ++i) count += *RandomProbabilityObject(weighted) == "b";
    // "b" has 3 of 4 parts of the weight, so 4000 draws should give about 3000. The standard
    // deviation is about 27, which leaves the limit of 150 wide.
    EXPECT_NEAR(count, 3000, 150);
}

// Notes the first number after a seed, sets the same seed again and makes the calls that have
// nothing to choose. If one of them drew a number, the last line would get a later one of the
// sequence.
TEST(RandomChoiceTest, NothingIsDrawnWhereThereIsNoChoice) {
    Random::SetSeed(1);
    const int next = Random::Range(0, 1'000'000);
    Random::SetSeed(1);
    // An empty list gives the default value of its type, for int 0.
    EXPECT_EQ(RandomObject(std::vector<int>()), 0);
    EXPECT_EQ(RandomObject(std::vector{8}), 8);
    const int only = 8, *const none = nullptr;
    // Null options do not count, so one candidate is left and no draw is needed.
    EXPECT_EQ(RandomObject3(none, &only, none), &only);
    EXPECT_EQ(RandomObject2(none, none), none);
    EXPECT_EQ(Random::Range(0, 1'000'000), next);
}

TEST_F(EngineUtilsTest, ManyObjectsAreFoundAndChangedAtOnce) {
    SceneObject &shown = Child("shown", m_root), &hidden = Child("hidden", m_root);
    SceneObject& below = Child("below", shown);
    ParticleSystem &smoke = shown.AddComponent<ParticleSystem>(),
                   &fire = hidden.AddComponent<ParticleSystem>();
    hidden.SetActive(false);
    // The system on the hidden object is left out here, while AddChildrenByComponent below finds
    // both.
    EXPECT_THAT(GetComponentsInScene<ParticleSystem>(Inactive::Skip), ElementsAre(&smoke));
    EXPECT_THAT(FindRootSceneObjects(), ElementsAre(&m_root));

    std::vector<Transform*> transforms;
    const std::vector<ParticleSystem*> systems = AddChildrenByComponent<ParticleSystem>(m_root, transforms);
    EXPECT_THAT(systems, ElementsAre(&smoke, &fire));
    EXPECT_EQ(transforms, GetTransformsInComponents(systems));
    // Only the first mention goes; the second smoke stays at the end.
    EXPECT_THAT(RemoveComponent({&smoke, &fire, &smoke}, &smoke), ElementsAre(&fire, &smoke));

    SetLayer(systems, 5);
    EXPECT_EQ(hidden.Layer, 5);
    // The layer is set on the objects of the systems, not on what is below them.
    EXPECT_EQ(below.Layer, 0);
    PlayParticles({&smoke}, true);
    StopAndClearParticles(systems, true);
    EXPECT_FALSE(smoke.IsPlaying());
    SetEnabledBehaviours(systems, false);
    EXPECT_FALSE(fire.IsEnabled());
    // The null in the list is skipped. The object "below" needs no mention, as it hangs under
    // shown.
    DestroySceneObjects({&shown, nullptr, &hidden});
    m_loop.RunFrame();
    EXPECT_EQ(m_root.GetTransform().ChildCount(), 0);
}

}  // namespace
}  // namespace zarn::EngineUtils
