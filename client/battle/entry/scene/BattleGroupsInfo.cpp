#include "client/battle/entry/scene/BattleGroupsInfo.h"

#include "client/app/config/ClientPrefs.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "core/text/ConvertUtils.h"
#include "platform/values/Utf16.h"

namespace zarn::view {
namespace {

template <class Number>
void Append(std::string& bytes, std::int64_t value) {
    for (int shift = 8 * (sizeof(Number) - 1); shift >= 0; shift -= 8)
        bytes += static_cast<char>(value >> shift);
}

template <class Number>
Number Take(std::string_view& bytes) {
    if (bytes.size() < sizeof(Number)) throw FormatException("The groups end too early");
    std::uint32_t value = 0;
    for (const unsigned char byte : bytes.substr(0, sizeof(Number))) value = value << 8 | byte;
    bytes.remove_prefix(sizeof(Number));
    return static_cast<Number>(value);
}

Text TakeText(std::string_view& bytes) {
    const int length = Take<std::int32_t>(bytes);
    if (length < 0) return {};
    std::u16string units;
    while (std::ssize(units) < length) units += Take<char16_t>(bytes);
    return FromUtf16(units);
}

void Store() {
    BattleGroupsInfo info;
    info.InitializeFromBattle();
    ClientPrefs& prefs = ClientPrefs::Instance();
    info.IsEmpty() ? prefs.DeleteKey(PrefKeysS::BattleGroupsInfo)
                   : prefs.SetKey(PrefKeysS::BattleGroupsInfo, info.SerializeToString());
    prefs.Save();
}

}  // namespace

BattleGroupsInfo::BattleGroupsInfo(std::string_view stored) {
    try {
        const std::string decoded = ConvertUtils::FromBase64String(stored);
        std::string_view bytes = decoded;
        for (std::vector<int>& group : Groups) {
            for (int left = Take<std::int16_t>(bytes); left > 0; --left)
                group.push_back(Take<std::int32_t>(bytes));
        }
        BattleId = TakeText(bytes);
        Tick = Take<std::int32_t>(bytes);
    } catch (const std::exception&) {
        HVLogger::Warning("Can not load BattleGroupsInfo from string");
        *this = {};
    }
}

void BattleGroupsInfo::InitializeFromBattle() {
    for (int number = 1; std::vector<int> & group : Groups)
        group = ClientBattleContext::Views().UnitsOfGroup(number++);
    BattleId = ClientBattleContext::Session.BattleId;
    Tick = ClientBattleContext::CurrentTick();
}

std::string BattleGroupsInfo::SerializeToString() const {
    std::string bytes;
    for (const std::vector<int>& group : Groups) {
        Append<std::int16_t>(bytes, group.size());
        for (const int id : group) Append<std::int32_t>(bytes, id);
    }
    const std::u16string id = ToUtf16(BattleId.Str());
    Append<std::int32_t>(bytes, BattleId ? std::ssize(id) : -1);
    for (const char16_t unit : id) Append<char16_t>(bytes, unit);
    Append<std::int32_t>(bytes, Tick);
    return ConvertUtils::ToBase64String(bytes);
}

bool BattleGroupsInfo::IsEmpty() const { return std::ranges::all_of(Groups, &std::vector<int>::empty); }

Subscription BattleGroupsInfoSerializer::Subscribe() {
    return ClientBattleContext::Views().GroupsChanged.Subscribe(&Store);
}

BattleGroupsInfo BattleGroupsInfoSerializer::GetGroupsInfo() {
    const std::string stored = ClientPrefs::Instance().GetKey(PrefKeysS::BattleGroupsInfo);
    return stored.empty() ? BattleGroupsInfo() : BattleGroupsInfo(stored);
}

}  // namespace zarn::view
