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
/// are not there are made, with a plain look, and stand one under the other; not so an OptionalPart.
class View : public Component {
 public:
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
    virtual bool IsNeeded() const { return true; }
    View& GetView() const;

    std::ptrdiff_t m_placeInView;
    bool m_isFound = false;
};

}  // namespace detail

/// The object itself, its rectangle or its component of that class; null where it has none.
template <class T>
T* PartOf(SceneObject& object) {
    if constexpr (std::is_same_v<T, SceneObject>) {
        return &object;
    } else if constexpr (std::is_same_v<T, RectTransform>) {
        return dynamic_cast<RectTransform*>(&object.GetTransform());
    } else {
        return object.GetComponent<T>();
    }
}

/// A part of a view: a component, a RectTransform or a SceneObject. It reads as absent once it is destroyed.
template <class T>
class Part : public detail::PartBase {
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
        if (!part)
            throw NullReferenceException(std::string("The part '") + m_name + "' is absent or destroyed");
        return *part;
    }

 private:
    bool Take(SceneObject& object) {
        T* part = PartOf<T>(object);
        if (!part) return false;
        m_part = part;
        m_object = &object;
        return true;
    }
    bool Resolve() override {
        return Search([this](SceneObject& object) { return Take(object); });
    }
    void Make(SceneObject& object) override {
        if constexpr (std::derived_from<T, Component> && !std::is_abstract_v<T>) {
            T& component = object.AddComponent<T>();
            if constexpr (requires { component.MakePlain(); }) component.MakePlain();
        }
        Take(object);
    }

    T* m_part = nullptr;
    Live<SceneObject> m_object;
};

/// A part that a template may leave out; it then reads as absent.
template <class T>
class OptionalPart final : public Part<T> {
 public:
    using Part<T>::Part;

 private:
    bool IsNeeded() const override { return false; }
};

/// All parts below the view that have the name, or the name and a number ("Star1", "Star2"), in the order of
/// the tree. They are looked for at each call.
template <class T>
std::vector<T*> PartsNamed(const Component& view, std::string_view name) {
    std::vector<T*> parts;
    view.Object().ForEachObject(Inactive::Include, [&](SceneObject& object) {
        const std::string& own = object.Name;
        if (!own.starts_with(name) || own.find_first_not_of("0123456789", name.size()) != own.npos) return;
        if (T* part = PartOf<T>(object)) parts.push_back(part);
    });
    return parts;
}

}  // namespace zarn
