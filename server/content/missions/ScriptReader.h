#pragma once
#include <map>
#include <span>

#include "server/content/BattleBuilder.h"
#include "server/content/missions/Places.h"
#include "server/content/reading/RecordReader.h"

namespace zarn::server {

/// What the scripts of several missions use.
struct Routines {
    using ByName = std::map<std::string, Source, std::less<>>;

    /// The routines of a file or a mission, and the groups that they name.
    void Add(const Source& table);

    ByName Steps;
    ByName Groups;
};

/// Turns the steps of a mission into the flat list of commands that a battle runs: it repeats steps for
/// several sides, puts routines in, numbers labels, and moves the blocks that jumps call behind the end of
/// the script. content/README.md describes the steps.
class ScriptReader {
 public:
    ScriptReader(const Content& content, const Routines& routines, const Places& places,
                 const std::vector<SideSetup>& sides);

    List<Ref<GAICommand>> Read(const Source& steps);
    /// What the script editor has saved: a command for each step, with the blocks where they stand.
    List<Ref<GAICommand>> ReadPlain(const Source& steps);
    /// A command without a script around it: it cannot "Run" steps of its own, or share a label with others.
    Ref<GAICommand> ReadAlone(const Source& step);

 private:
    using Commands = List<Ref<GAICommand>>;
    struct Context;
    struct Argument;
    struct Price {
        int Gold, Lumber;
    };

    void ReadSteps(const Source& steps, const Context& context, Commands& commands);
    void ReadStep(const Source& step, const Context& context, Commands& commands);
    void ReadForLeagues(const Source& step, const Context& context, Commands& commands);
    void ReadForSides(const Source& step, const Context& context, Commands& commands);
    void ReadList(const Source& step, const Context& context, Commands& commands);
    void ReadRoutine(const Source& step, const Context& context, Commands& commands);
    void ReadPayment(const Source& step, const Context& context, Commands& commands);
    void ReadConditions(const Source& step, const Context& context, Commands& commands);
    void ReadChoice(const Source& step, const Context& context, Commands& commands);
    void ReadLot(const Source& step, const Context& context, Commands& commands);
    void ReadNewCounters(const Source& step, const Context& context, Commands& commands);
    void ReadSums(const Source& step, const Context& context, Commands& commands);
    void ReadSingle(const Source& step, const Context& context, Commands& commands);

    void ReadConditions(std::span<const Source> conditions, const Source& steps, const Context& context,
                        Commands& commands);
    /// The counter that is asked. What is none yet is counted first.
    JSON ReadCounter(const Source& counted, const Context& context, Commands& commands);
    /// Numbers, and the blocks of the steps that go with them.
    JSON ReadCases(const Source& cases, const Context& context);
    int ReadNumber(const Source& written, const Context& context);
    Ref<GAICommand> ReadCommand(const Source& step, const Context& context);

    /// The value with arguments, labels, places and blocks replaced by what they stand for.
    JSON Resolve(const Source& value, const Context& context);
    JSON ResolveMembers(const Source& object, const Context& context);
    JSON GroupOf(const Source& named, const Context& context) const;
    int ReadBlock(const Source& steps, const Context& context);
    int AddBlock(const Commands& commands, int sideId);
    Price PriceOf(const Source& what, const Context& context);
    bool IsAmong(int sideId, const Source& sides, const Context& context) const;
    int AllianceOf(int sideId) const;

    const Content& m_content;
    const Routines& m_routines;
    const Places& m_places;
    const std::vector<SideSetup>& m_sides;
    RecordReader m_reader;
    Commands m_blocks;
    int m_blockCount = 0;
    std::map<std::pair<int, std::string>, int> m_labels;  // by side and name
};

}  // namespace zarn::server
