#pragma once
#include <type_traits>
#include <vector>

#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace zarn {

namespace detail {
class PartBase;
}

/// A component that shows something and names the parts it needs:
///
///     class ShopView : public View {
///         Part<TextLabel> m_title{this, "Title"};
///         Part<Image> m_icon{this, "Icon"};
///     };
///
/// A part is the nearest object of that name below the view, such as its template brings along. Parts that
/// are not there are made, with a plain look, and stand one under the other.
class View : public Component {
 public:
    TYPE_NAME("View")
    View() = default;
    /// The parts of a copy find their objects in its own tree.
    View(const View& other) : Component(other) {}

 protected:
    void OnAttached() override { FindParts(); }

 private:
    friend class detail::PartBase;
    void FindParts();
    void Arrange(const std::vector<RectTransform*>& made);

    std::vector<detail::PartBase*> m_parts;
};

namespace detail {

class PartBase {
 public:
    PartBase& operator=(const PartBase&) = delete;

 protected:
    PartBase(View* view, const char* name);
    /// The copy of a part belongs to the copy of the view, in which it has the same place.
    PartBase(const PartBase& other);
    ~PartBase() = default;

    void Find() const { GetView().FindParts(); }
    /// The nearest object below the view with that name for which `take` answers true.
    bool Search(const std::function<bool(SceneObject&)>& take) const;

    const char* m_name;

 private:
    friend class zarn::View;
    virtual bool Resolve() = 0;
    virtual void Make(SceneObject& object) = 0;
    View& GetView() const;

    std::ptrdiff_t m_placeInView;
    bool m_isFound = false;
};

}  // namespace detail

/// A part of a view: a component, a RectTransform or a SceneObject. It reads as absent once it is destroyed.
template <class T>
class Part final : public detail::PartBase {
 public:
    Part(View* view, const char* name) : PartBase(view, name) {}
    Part(const Part& other) : PartBase(other) {}

    T* Get() const {
        if (!m_object.HasReference()) Find();
        return m_object ? m_part : nullptr;
    }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* part = Get();
        if (!part) throw NullReferenceException(std::string("The part '") + m_name + "' is destroyed");
        return *part;
    }

 private:
    bool Take(SceneObject& object) {
        T* part = nullptr;
        if constexpr (std::is_same_v<T, SceneObject>) {
            part = &object;
        } else if constexpr (std::is_same_v<T, RectTransform>) {
            part = dynamic_cast<RectTransform*>(&object.GetTransform());
        } else {
            part = object.GetComponent<T>();
        }
        if (!part) return false;
        m_part = part;
        m_object = &object;
        return true;
    }
    bool Resolve() override {
        return Search([this](SceneObject& object) { return Take(object); });
    }
    void Make(SceneObject& object) override {
        if constexpr (std::derived_from<T, Component>) {
            T& component = object.AddComponent<T>();
            if constexpr (requires { component.MakePlain(); }) component.MakePlain();
        }
        Take(object);
    }

    T* m_part = nullptr;
    Live<SceneObject> m_object;
};

}  // namespace zarn
