#pragma once
#include <functional>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "shared/wire/records/Kind.h"

namespace zarn::server {

class Player;

/// Requests of all classes that the main server answers, as a client with a fault, or with bad intentions,
/// might send them. Half of what is in them makes sense.
class RandomRequests : private Filler {
 public:
    /// Only of the classes that are wanted, if the test has a wish.
    explicit RandomRequests(int seed, const std::function<bool(const RecordType&)>& isWanted = nullptr);

    Ref<Message> Next();
    int Below(int bound) { return static_cast<int>(m_random() % bound); }
    /// What there is for that player now, and of the `Accounts`.
    void Learn(const Player& player);

    std::vector<int> Accounts;  // of whom requests may speak

 private:
    const auto& Any(const auto& list) { return list[Below(static_cast<int>(std::size(list)))]; }
    bool OneIn(int cases) { return Below(cases) == 0; }
    bool IsKnown() { return m_known && !OneIn(4); }
    std::int64_t Number();
    Text Words();
    Ref<HolmvikSerializable> Make(const RecordType& type);
    Ref<HolmvikSerializable> Record(const Kind& kind);
    void Fill(const Kind& kind, void* value) override;
    void FillContainer(const Kind& kind, void* container);

    std::mt19937 m_random;
    /// What there is to ask about, by the names of the fields. Without it, few requests come to anything.
    std::map<std::string_view, std::vector<std::string>> m_there;
    std::vector<Ref<HolmvikSerializable>> m_owned;      // rules that come more often than others
    int m_room = 0;                                     // how many more records the request may have
    const std::vector<std::string>* m_known = nullptr;  // for the field in the making
    std::vector<const RecordType*> m_requests;
    std::vector<Ref<HolmvikSerializable>> m_rules;
    std::map<bool (*)(const HolmvikSerializable&), std::vector<const RecordType*>> m_accepted;
};

}  // namespace zarn::server
