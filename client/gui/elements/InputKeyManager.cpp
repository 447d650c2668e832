/*
 * Keeps callbacks in a list whose end is the top, and calls the top one when Escape goes down.
 */
#include "client/gui/elements/InputKeyManager.h"

#include "core/tasks/SafeInvoke.h"
#include "platform/input/UserInput.h"
#include "platform/scene/TemplateFile.h"

namespace zarn {
namespace {

const TemplateClass<InputKeyManager> kInputKeyManager;

}  // namespace

void InputKeyManager::AddCallback(Handler<> callback) {
    RemoveCallback(callback);
    m_callbacks.push_back(std::move(callback));
}

void InputKeyManager::RemoveCallback(const Handler<>& callback) {
    const auto found = std::ranges::find(m_callbacks, callback);
    if (found != m_callbacks.end()) m_callbacks.erase(found);
}

void InputKeyManager::Invoke() {
    // An ended callback left on top would take the key from those below it.
    std::erase_if(m_callbacks, std::mem_fn(&Handler<>::HasEnded));
    // Runs a copy, so the callback may remove itself or add others while it runs.
    if (!m_callbacks.empty()) HVSafeInvoke([callback = m_callbacks.back()] { callback(); });
}

void InputKeyManager::OnUpdate() {
    if (UserInput::Current().WentDown(Key::Escape)) Invoke();
}

}  // namespace zarn
