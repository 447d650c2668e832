/*
 * Turns a text of parameters into a list of shared items, puts it in place of the old list as a
 * whole and then tells the listeners. The server's text and the one saved by the last run both go
 * through ParseParams, which writes only the server's back to the preferences. One lock guards the
 * list and the map of listeners; it is held for a lookup or the swap, not while a listener runs.
 */
#include "client/app/config/remote/ClientRemoteParams.h"

#include "core/json/Json.h"
#include "core/logging/DebugUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/device/Preferences.h"

namespace zarn {
namespace {

using Item = ClientRemoteParams::Item;

auto FindByName(auto& items, std::string_view name) {
    return std::ranges::find_if(items, [name](const Item& item) { return item->Name == name; });
}

// The later of two equal names wins but takes the place of the earlier: A=1, B, A=2 leaves A=2, B.
void AddOrReplace(std::vector<Item>& items, Item item, bool isFromSavedData) {
    const auto earlier = FindByName(items, item->Name);
    if (earlier == items.end()) return items.push_back(std::move(item));
    static constexpr std::string_view kTwice =
        "ClientRemoteParams::ParseParams() Received param with the same name!";
    if (!isFromSavedData) HVLogger::Error(fmt::format("{} Name: {}", kTwice, item->Name), kTwice);
    *earlier = std::move(item);
}

/// An element that is no parameter is logged and left out.
std::vector<Item> ReadItems(std::string_view text, bool isFromSavedData) {
    // Not const, because operator[] puts a null into a null document or under a missing key; that
    // null is no array and so gives no items.
    JSON document = JsonUtils::Deserialize(text);
    const JSON& list = document["parameter_list"];
    std::vector<Item> items;
    if (!list.is_array()) return items;
    for (const JSON& element : list) {
        HVSafeInvoke(
            [&] { AddOrReplace(items, std::make_shared<ClientRemoteParamItem>(element), isFromSavedData); });
    }
    return items;
}

}  // namespace

void ClientRemoteParams::Initialize() {
    ParseParams(Preferences::Current().GetText(ClientRemoteParamsSavedData), true);
}

void ClientRemoteParams::SetParams(std::string_view jsonStrData) {
    DebugUtils::AssertMainThread();
    ParseParams(jsonStrData, false);
}

void ClientRemoteParams::ParseParams(std::string_view jsonStrData, bool isFromSavedData) {
    if (jsonStrData.empty()) return;
    const std::vector<Item> items = ReadItems(jsonStrData, isFromSavedData);
    // A server's text that yields no items also clears the saved one, so the next run does not
    // bring old parameters back.
    if (!isFromSavedData && items.empty()) {
        Preferences::Current().Delete(ClientRemoteParamsSavedData);
    } else if (!isFromSavedData) {
        Preferences::Current().SetText(ClientRemoteParamsSavedData, std::string(jsonStrData));
    }

    std::unique_lock lock(m_lock);
    const std::vector<Item> before = std::exchange(m_params, items);
    // The mutex is not recursive: a listener that calls GetParameter would block if the lock were
    // still held.
    lock.unlock();

    for (const Item& old : before) {
        if (FindByName(items, old->Name) == items.end()) InvokeSubscribed(old->Name, nullptr);
    }
    for (const Item& item : items) InvokeSubscribed(item->Name, item);
}

// A name gets its entry on first use. The reference stays good after the lock ends, since a
// std::map does not move its entries and none is erased here.
auto ClientRemoteParams::ListenersOf(const std::string& name) -> Listeners& {
    const std::lock_guard lock(m_lock);
    return m_listenersByParamName[name];
}

void ClientRemoteParams::InvokeSubscribed(const std::string& name, const Item& item) {
    HVSafeInvoke([&] { ListenersOf(name).Raise(name, item); });
}

Subscription ClientRemoteParams::Subscribe(const Name& name, OnParameterChangedDelegate listener,
                                           bool isInvokeAfterSubscribe) {
    // Subscribing comes before reading, so a change in between is not missed, though it may be
    // heard twice.
    Subscription subscription = ListenersOf(name).Subscribe(listener);
    if (isInvokeAfterSubscribe) HVSafeInvoke([&] { listener(name, GetParameter(name)); });
    return subscription;
}

Item ClientRemoteParams::GetParameter(const Name& name) const {
    const std::lock_guard lock(m_lock);
    const auto found = FindByName(m_params, name);
    return found == m_params.end() ? nullptr : *found;
}

std::shared_ptr<const JSON> ClientRemoteParams::GetValueDictionary(const Name& name) const {
    const Item item = GetParameter(name);
    // The pointer shares ownership of the item, so the JSON stays valid after the list has been
    // replaced.
    return item ? std::shared_ptr<const JSON>(item, item->GetValueDictionary()) : nullptr;
}

}  // namespace zarn
