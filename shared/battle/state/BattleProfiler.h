#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace zarn::inline battle {

struct Battle;

struct BattleProfilerInfo {
    std::string FuncName;
    int Count{};              // how often the section was completed
    std::int64_t CurrTime{};  // when it was last begun
    std::int64_t TotalTime{};
};

/// Adds up the time that named sections of the rules take. Whoever runs the battle brings the clock.
class BattleProfiler {
 public:
    virtual ~BattleProfiler() = default;

    /// Sections of different names may nest; one that is begun twice counts from the second time.
    virtual void beginMethod(std::string_view name);
    /// Throws for a section that was never begun.
    virtual void endMethod(std::string_view name);
    /// A line for each section, in the order of their first use.
    virtual std::string Statistics() const;
    const std::vector<BattleProfilerInfo>& Infos() const { return m_infos; }

 protected:
    virtual std::int64_t currTime() = 0;

 private:
    BattleProfilerInfo* Find(std::string_view name);

    std::vector<BattleProfilerInfo> m_infos;
};

/// A section that lasts as long as this object: `const ProfilerScope section(battle, "fog");`. A battle
/// without a profiler measures nothing.
class ProfilerScope {
 public:
    ProfilerScope(const Battle& battle, std::string_view name);
    ~ProfilerScope();
    ProfilerScope(const ProfilerScope&) = delete;
    ProfilerScope& operator=(const ProfilerScope&) = delete;

 private:
    BattleProfiler* m_profiler;
    std::string_view m_name;
};

}  // namespace zarn::inline battle
