#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdlib>
#include <new>

#include "shared/wire/records/RecordGraph.h"
#include "shared/wire/serializer/SerializerManager.h"
#include "shared/wire/testing/SampleRecords.h"

namespace {

std::size_t g_taken = 0, g_mostTaken = 0;

}  // namespace

void* operator new(std::size_t size) {
    void* const memory = std::malloc(size);
    if (!memory) throw std::bad_alloc();
    g_taken += malloc_usable_size(memory);
    g_mostTaken = std::max(g_mostTaken, g_taken);
    return memory;
}
void operator delete(void* memory) noexcept {
    g_taken -= malloc_usable_size(memory);
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept { operator delete(memory); }

namespace zarn {
namespace {

/// As wide as the largest records of a battle: 170 fields.
struct Wide : Entity {
    RECORD_CLASS(Wide)
    int N[100]{};
    std::int16_t S[30]{};
    std::int8_t B[30]{};
    bool F[6]{};
    Ref<Wide> Next;
    List<int> Path;
    Array<std::int16_t> Cells;
    Text Name;
};

#define TEN(Macro, Since, Name, Start)                                                               \
    Macro(Since, Name[Start]), Macro(Since, Name[Start + 1]), Macro(Since, Name[Start + 2]),         \
        Macro(Since, Name[Start + 3]), Macro(Since, Name[Start + 4]), Macro(Since, Name[Start + 5]), \
        Macro(Since, Name[Start + 6]), Macro(Since, Name[Start + 7]), Macro(Since, Name[Start + 8]), \
        Macro(Since, Name[Start + 9])
#define PLACE(SinceVersion, Member)                                                                        \
    Row {                                                                                                  \
        .What = Row::Use::Field, .Since = SinceVersion, .Offset = offsetof(Self, Member), .Name = #Member, \
        .Type = &KindOf<std::remove_reference_t<decltype(std::declval<Self>().Member)>>                    \
    }

RECORD(Wide, Utils, "com.holmvik.zarn.test", 990010,
       {
           TEN(PLACE, 1, N, 0),  TEN(PLACE, 1, N, 10), TEN(PLACE, 1, N, 20), TEN(PLACE, 1, N, 30),
           TEN(PLACE, 1, N, 40), TEN(PLACE, 1, N, 50), TEN(PLACE, 1, N, 60), TEN(PLACE, 1, N, 70),
           TEN(PLACE, 1, N, 80), TEN(PLACE, 1, N, 90), TEN(PLACE, 1, S, 0),  TEN(PLACE, 1, S, 10),
           TEN(PLACE, 1, S, 20), TEN(PLACE, 1, B, 0),  TEN(PLACE, 1, B, 10), TEN(PLACE, 1, B, 20),
           PLACE(1, F[0]),       PLACE(1, F[1]),       PLACE(1, F[2]),       PLACE(1, F[3]),
           PLACE(1, F[4]),       PLACE(1, F[5]),       FIELD(1, Next),       FIELD(1, Path),
           FIELD(1, Cells),      FIELD(1, Name),
       })

/// Writes 2,000 records of 170 fields and reads them back.
void WriteAndRead(benchmark::State& state) {
    const std::size_t before = g_taken;
    std::vector<Ref<Wide>> records;
    for (int i = 0; i < 2000; ++i) {
        Ref<Wide>& record = records.emplace_back(New<Wide>());
        record->Id = i;
        record->Next = records[i / 2];
        record->Path = {1, 2, 3, 4};
        record->Cells = {5, 6};
        record->Name = "footman";
        for (int n = 0; n < 100; ++n) record->N[n] = i * n;
    }
    const std::size_t sizeOfRecords = g_taken - before;
    g_mostTaken = g_taken;
    std::size_t bytes = 0;
    for (auto _ : state) {
        HolmvikByteBuffer buffer;
        SerializationContext writing, reading;
        Output output(buffer);
        SerializerManager writer(writing);
        for (const Ref<Wide>& record : records) writer.writeEntity(output, record.get());
        bytes = buffer.size();  // which do not come from operator new
        buffer.SetPosition(0);
        Input input(buffer);
        SerializerManager reader(reading);
        std::vector<Ref<HolmvikSerializable>> read;
        for (std::size_t i = 0; i < records.size(); ++i) read.push_back(reader.readEntity(input));
        state.PauseTiming();
        for (const Ref<HolmvikSerializable>& record : read) ClearReferences(*record);
        state.ResumeTiming();
    }
    // What writing and reading take at most, the records that are read included, in sizes of the records.
    state.counters["memory"] =
        static_cast<double>(g_mostTaken - before - sizeOfRecords + bytes) / sizeOfRecords;
    for (const Ref<Wide>& record : records) ClearReferences(*record);
}
BENCHMARK(WriteAndRead)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn
