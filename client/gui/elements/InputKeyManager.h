#pragma once
#include <vector>

#include "core/scene/Singletons.h"
#include "platform/reactive/Event.h"

namespace zarn {

/// Gives the back key to the newest callback alone: `AddCallback({this, &ShopView::Close})`.
class InputKeyManager final : public SceneComponentSceneSingleton<InputKeyManager> {
 public:
    /// One that is there already moves to the top.
    void AddCallback(Handler<> callback);
    /// Below all others.
    void Insert(Handler<> callback) { m_callbacks.insert(m_callbacks.begin(), std::move(callback)); }
    void RemoveCallback(const Handler<>& callback);
    /// The callback stays until it is removed, or its object has ended.
    void Invoke();

 protected:
    void OnUpdate() override;

 private:
    std::vector<Handler<>> m_callbacks;
};

}  // namespace zarn
