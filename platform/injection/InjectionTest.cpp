/*
 * Checks the container's life cycle, lookup and injection, and then the memory pool. Most checks
 * compare a shared log with an expected sequence, so they fix the order of events as well as the
 * events themselves. The container tests bind that log as a service, which lets constructors
 * receive it by injection like any other argument. The pool tests work without a container and
 * drive the pool through its hooks.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/injection/Container.h"
#include "platform/injection/MemoryPool.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Log = std::vector<std::string>;

struct INamed {
    virtual ~INamed() = default;
    virtual std::string Name() const = 0;
};

/// Notes its life; `Number` tells several of them apart.
template <int Number>
struct Service : INamed, IInitializable, IDisposable {
    using Interfaces = Types<INamed>;
    // Noting this in the constructor shows the moment of making, apart from the later call of
    // Initialize.
    explicit Service(std::shared_ptr<Log> log) : Notes(std::move(log)) { Note("made"); }
    std::string Name() const override { return std::to_string(Number); }
    void Initialize() override { Note("initialized"); }
    void Dispose() override { Note("disposed"); }
    void Note(const char* what) { Notes->push_back(std::to_string(Number) + " " + what); }
    std::shared_ptr<Log> Notes;
};

class ContainerTest : public testing::Test {
 protected:
    // Bound as itself, without interfaces, the log takes no part in the life cycle and adds no
    // entries of its own.
    ContainerTest() { m_container.Bind<Log>().FromInstance(m_log); }

    // Members are destroyed in reverse order, so the container goes first and can still take its
    // ticks out of the loop and write to the log.
    FrameLoop m_loop;
    std::shared_ptr<Log> m_log = std::make_shared<Log>();
    Container m_container;
};

TEST_F(ContainerTest, ServicesStartInBindingOrderAndEndInTheReverseOrderOfTheirMaking) {
    m_container.BindInterfacesAndSelfTo<Service<1>>();
    // NonLazy puts 2 ahead of 1 in the making, although it is bound second; Initialize still
    // follows the binding order. Service 3 is bound only as itself and nobody asks for it, so it
    // never appears.
    m_container.BindInterfacesTo<Service<2>>().NonLazy();
    m_container.Bind<Service<3>>();
    EXPECT_THAT(*m_log, IsEmpty()) << "a service is made when it is first needed";
    m_container.Start();
    EXPECT_THAT(*m_log, ElementsAre("2 made", "1 made", "1 initialized", "2 initialized"));
    m_log->clear();
    m_container.Dispose();
    // The first call emptied the list of made services, so the second adds no entries.
    m_container.Dispose();
    EXPECT_THAT(*m_log, ElementsAre("1 disposed", "2 disposed"));
}

TEST_F(ContainerTest, AServiceThatFailsToStartKeepsNoOtherFromIt) {
    struct Broken : IInitializable {
        void Initialize() override { throw InvalidOperationException("It has no data yet"); }
    };
    m_container.BindInterfacesTo<Broken>();
    m_container.BindInterfacesTo<Service<1>>();
    std::string failure;
    // The hook is kept outside the container, so the earlier one is put back before the checks.
    const FailureHook before =
        SetFailureHook([&](const std::exception_ptr&, std::string_view context) { failure = context; });
    m_container.Start();
    SetFailureHook(before);
    EXPECT_THAT(*m_log, ElementsAre("1 made", "1 initialized"));
    EXPECT_EQ(failure, "A service failed to start");
}

TEST_F(ContainerTest, ConstructorsGetGivenArgumentsServicesListsAndWhatMayBeMissing) {
    struct Window {
        Window(int width, std::shared_ptr<Log> log, std::vector<std::shared_ptr<INamed>> named,
               Optional<Service<3>> missing, std::string title)
            : Text(fmt::format("{} {} {} {}", title, width, named.size(), missing ? "there" : "missing")) {
            for (const auto& one : named) Text += " " + one->Name();
            log->push_back("window");
        }
        std::string Text;
    };
    m_container.BindInterfacesTo<Service<2>>();
    m_container.BindInterfacesTo<Service<1>>();
    // Given values are matched by type, so the title may come before the width. It must be a
    // std::string: a plain literal would be stored as a const char* and not be found. The list
    // holds 2 before 1 because that is the binding order.
    EXPECT_EQ(m_container.Instantiate<Window>(std::string("title"), 5)->Text, "title 5 2 missing 2 1");
    EXPECT_THROW(m_container.Instantiate<Window>(5), InvalidOperationException) << "no title is given";

    m_container.Bind<Window>().WithArguments(7, std::string("bound")).AsTransient();
    EXPECT_EQ(m_container.Resolve<Window>()->Text, "bound 7 2 missing 2 1");
    // A transient binding stores no instance, so each call runs the constructor again with copies
    // of the given arguments.
    EXPECT_NE(m_container.Resolve<Window>(), m_container.Resolve<Window>());
}

TEST_F(ContainerTest, APlainStructOfServicesIsFilledMemberByMember) {
    struct Window {
        // A plain struct has no constructor to match, so its members are counted and each is
        // looked up like an argument. The given values reach into it as well, which is how 5
        // becomes Width.
        struct Needs {
            std::shared_ptr<Log> Notes;
            std::vector<std::shared_ptr<INamed>> Named;
            Optional<Service<3>> Missing;
            int Width;
        };
        Window(const Needs& needs, std::string title) : m(needs), Title(std::move(title)) {}
        const Needs m;
        const std::string Title;
    };
    m_container.BindInterfacesTo<Service<2>>();
    const auto window = m_container.Instantiate<Window>(std::string("title"), 5);
    EXPECT_EQ(window->m.Notes, m_log);
    EXPECT_EQ(window->m.Named.size(), 1u);
    EXPECT_FALSE(window->m.Missing);
    EXPECT_EQ(window->m.Width, 5);
    EXPECT_EQ(window->Title, "title");
}

TEST_F(ContainerTest, AChildFindsWhatItsParentHas) {
    m_container.BindInterfacesAndSelfTo<Service<1>>();
    Container child(&m_container);
    child.BindInterfacesAndSelfTo<Service<2>>();
    // The parent keeps the instance in its own binding, so both containers hand out the same
    // object.
    EXPECT_EQ(child.Resolve<Service<1>>(), m_container.Resolve<Service<1>>());
    EXPECT_EQ(child.Resolve<INamed>()->Name(), "2") << "its own come first";
    // A single lookup stops at the child's own service, while a list joins the parent's and the
    // child's.
    EXPECT_EQ(child.ResolveAll<INamed>().size(), 2u);
    EXPECT_FALSE(m_container.HasBinding<Service<2>>());
    EXPECT_EQ(m_container.TryResolve<Service<2>>(), nullptr);
    // Each container binds itself, so the child's own binding hides that of its parent.
    EXPECT_EQ(child.Resolve<Container>().get(), &child);
    child.Dispose();
    EXPECT_THAT(*m_log, ElementsAre("1 made", "2 made", "2 disposed")) << "the parent's go on";
}

TEST_F(ContainerTest, AServiceThatNeedsItselfIsAFailure) {
    struct Egg;
    struct Hen {
        explicit Hen(std::shared_ptr<Egg>) {}
    };
    struct Egg {
        explicit Egg(std::shared_ptr<Hen>) {}
    };
    m_container.Bind<Hen>();
    m_container.Bind<Egg>();
    // Hen is marked as being made, asks for Egg, and Egg asks for Hen again, which throws. Both
    // marks are cleared on the way out, so the second call takes the same path.
    EXPECT_THROW(m_container.Resolve<Hen>(), InvalidOperationException);
    EXPECT_THROW(m_container.Resolve<Hen>(), InvalidOperationException) << "and stays one";
}

TEST_F(ContainerTest, OneOfSeveralBindingsCanBeTakenOut) {
    // The id is compared at lookup, so it can be set after the instance is given.
    m_container.Bind<std::string>().FromInstance(std::make_shared<std::string>("a")).WithId("first");
    m_container.Bind<std::string>().FromInstance(std::make_shared<std::string>("b")).WithId("second");
    EXPECT_EQ(*m_container.Resolve<std::string>("second"), "b");
    m_container.Unbind<std::string>("first");
    // A list takes no notice of ids, so the remaining string is counted although it is bound as
    // "second".
    EXPECT_EQ(m_container.ResolveAll<std::string>().size(), 1u);
}

TEST_F(ContainerTest, AGivenServiceEndsWithTheContainerWhenItIsBoundWithItsInterfaces) {
    m_container.BindInterfacesTo<Service<1>>().FromInstance(std::make_shared<Service<1>>(m_log));
    // Binding a class only as itself does not record how to dispose of it. The container lets go
    // of this service without calling Dispose, hence no "2 disposed".
    m_container.Bind<Service<2>>().FromInstance(std::make_shared<Service<2>>(m_log));
    m_container.Dispose();
    EXPECT_THAT(*m_log, ElementsAre("1 made", "2 made", "1 disposed"));
}

TEST_F(ContainerTest, AnExistingObjectGetsItsServicesThroughConstruct) {
    struct Settings {
        // The log comes from the container and the level from the given 5, by the same rules as
        // for a constructor.
        void Construct(std::shared_ptr<Log> log, int level) {
            log->push_back("level " + std::to_string(level));
        }
    } settings;
    m_container.Inject(settings, 5);
    EXPECT_THAT(*m_log, ElementsAre("level 5"));
}

TEST_F(ContainerTest, TickableServicesRunWithTheFrames) {
    struct Clock : ITickable, ILateTickable {
        explicit Clock(std::shared_ptr<Log> log) : Notes(std::move(log)) {}
        void Tick() override { Notes->push_back("tick"); }
        void LateTick() override { Notes->push_back("late"); }
        std::shared_ptr<Log> Notes;
    };
    // Clock names no Interfaces, yet its life cycle types are found by inheritance. Both contracts
    // share one binding, so one object gets both calls.
    m_container.BindInterfacesTo<Clock>();
    m_container.Start();
    m_loop.RunFrame();
    m_container.Dispose();
    m_loop.RunFrame();
    EXPECT_THAT(*m_log, ElementsAre("tick", "late"));
}

TEST(MemoryPoolTest, UsesThingsAgainAndKeepsNoMoreThanItsMaximum) {
    struct Pool : MemoryPool<int, int> {
        void OnCreated(int&) override { Notes.push_back("created"); }
        void OnSpawned(int& item) override { Notes.push_back("spawned " + std::to_string(item)); }
        void Reinitialize(int& item, int value) override { item = value; }
        void OnDespawned(int&) override { Notes.push_back("despawned"); }
        void OnDestroyed(int&) override { Notes.push_back("destroyed"); }
        Log Notes;
    } pool;
    EXPECT_THROW(pool.Spawn(1), InvalidOperationException);
    // One thing is made in advance, and at most one idle thing is kept.
    pool.SetUp([] { return std::make_shared<int>(0); }, 1, 1);
    int& first = pool.Spawn(5);
    int& second = pool.Spawn(6);
    EXPECT_EQ(first, 5);
    // The first Spawn takes the thing made in advance, the second has to make another. OnSpawned
    // runs before Reinitialize, so it sees 0 and not yet 5 or 6.
    EXPECT_THAT(std::exchange(pool.Notes, {}), ElementsAre("created", "spawned 0", "created", "spawned 0"));
    pool.Despawn(&first);
    // The first thing already fills the one idle place, so this one is despawned and then
    // destroyed.
    pool.Despawn(&second);
    pool.Despawn(nullptr);
    EXPECT_THROW(pool.Despawn(&first), InvalidOperationException);
    EXPECT_THAT(std::exchange(pool.Notes, {}), ElementsAre("despawned", "despawned", "destroyed"));
    EXPECT_EQ(&pool.Spawn(7), &first);
    pool.Dispose();
    // The thing still holds its old 5 when OnSpawned runs. Dispose also destroys things that are
    // out, without despawning them.
    EXPECT_THAT(pool.Notes, ElementsAre("spawned 5", "destroyed"));
}

TEST(MemoryPoolTest, CanBeFilledInAdvanceAndEmptied) {
    static constexpr int kEnded = -1;
    struct Pool : MemoryPool<int> {
        bool IsUsable(const int& item) const override { return item != kEnded; }
    } pool;
    pool.SetUp([] { return std::make_shared<int>(0); }, 1, 4);
    int& kept = pool.Spawn();
    // Marks a thing that is out as ended by somebody else; it stays among the active ones until
    // DropIdle.
    pool.Spawn() = kEnded;
    // Prepare only adds: 3 fills the pool to three, 2 changes nothing, and 9 is cut to the maximum
    // of 4.
    for (const auto& [wanted, idle] : {std::pair(3, 3), {2, 3}, {9, 4}}) {
        pool.Prepare(wanted);
        EXPECT_EQ(pool.IdleCount(), idle);
    }
    pool.DropIdle();
    EXPECT_EQ(pool.IdleCount(), 0);
    // DropIdle forgot only the ended thing. This one is still usable and counted as out, so giving
    // it back does not throw.
    pool.Despawn(&kept);
}

}  // namespace
}  // namespace zarn
