#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "platform/injection/Constructor.h"
#include "platform/injection/Lifecycle.h"
#include "platform/reactive/Subscription.h"

namespace zarn {

/// The interfaces of a service, which the language cannot find out: `using Interfaces = Types<IChat,
/// IChatUnread>;`
template <class...>
struct Types {};

namespace detail {

using AnyService = std::shared_ptr<void>;

/// One service of a container: how it is made, and the instance once it is.
struct Binding {
    std::function<AnyService(Container&)> Make;
    AnyService Instance;
    bool Single = true;
    bool Eager = false;
    bool BeingMade = false;
    std::string Id;
    AnyService (*AsDisposable)(const AnyService&) = nullptr;
};

/// A type under which a binding is found, and how to get from the bound class to it.
struct Contract {
    std::shared_ptr<Binding> Service;
    AnyService (*Cast)(const AnyService&) = nullptr;
};

template <class From, class To>
AnyService CastService(const AnyService& service) {
    return std::static_pointer_cast<To>(std::static_pointer_cast<From>(service));
}

}  // namespace detail

/// What can still be said of a binding; without more, the class is made once, at its first use, by its
/// constructor.
template <class T>
class Binder {
 public:
    Binder(Container& container, std::shared_ptr<detail::Binding> binding)
        : m_container(container), m_binding(std::move(binding)) {}

    /// What is bound with its interfaces ends with the container, also when it was given.
    Binder& FromInstance(std::shared_ptr<T> instance);
    Binder& FromMethod(std::function<std::shared_ptr<T>(Container&)> make) {
        m_binding->Make = std::move(make);
        return *this;
    }
    /// Arguments for the constructor, matched by their types; the rest is injected.
    template <class... Values>
    Binder& WithArguments(Values... values);
    /// A new object for everybody who asks.
    Binder& AsTransient() {
        m_binding->Single = false;
        return *this;
    }
    /// Made when the container starts, whether somebody asks or not.
    Binder& NonLazy() {
        m_binding->Eager = true;
        return *this;
    }
    Binder& WithId(std::string id) {
        m_binding->Id = std::move(id);
        return *this;
    }

 private:
    Container& m_container;
    std::shared_ptr<detail::Binding> m_binding;
};

/// Makes services, finds their constructor arguments by type, and ends them. One container lives as long as
/// the application, each scene has a child of it. Only installers use it.
///
/// The order of the bindings is behaviour: lists of services, Initialize calls and ticks follow it.
class Container {
 public:
    explicit Container(Container* parent = nullptr);
    ~Container();
    Container(const Container&) = delete;

    Container* Parent() const { return m_parent; }

    /// Binds the class as itself.
    template <class T>
    Binder<T> Bind() {
        return BindContracts<T, T>();
    }
    /// Binds the class as one interface.
    template <class Interface, class T>
    Binder<T> Bind() {
        return BindContracts<T, Interface>();
    }
    /// Binds the class as each of its `Interfaces` and lets it take part in the life cycle.
    template <class T>
    Binder<T> BindInterfacesTo() {
        return BindInterfaces<T>(InterfacesOf<T>());
    }
    template <class T>
    Binder<T> BindInterfacesAndSelfTo() {
        Binder<T> binder = BindInterfaces<T>(InterfacesOf<T>());
        AddContract<T, T>(m_newest);
        return binder;
    }
    /// Takes out the bindings of a type, or only the one with that id. What was made goes on.
    template <class T>
    void Unbind(std::string_view id = {}) {
        Unbind(typeid(T), id);
    }

    /// The service, of this container or the nearest parent that has it. Throws when nothing is bound, and
    /// when the service turns out to need itself.
    template <class T>
    std::shared_ptr<T> Resolve(std::string_view id = {}) {
        if (auto service = TryResolve<T>(id)) return service;
        ThrowNotBound(typeid(T));
    }
    template <class T>
    std::shared_ptr<T> TryResolve(std::string_view id = {}) {
        return std::static_pointer_cast<T>(TryResolve(typeid(T), id));
    }
    /// Every service of that type, in binding order, parents first.
    template <class T>
    std::vector<std::shared_ptr<T>> ResolveAll() {
        std::vector<std::shared_ptr<T>> services;
        for (auto& service : ResolveAll(typeid(T))) services.push_back(std::static_pointer_cast<T>(service));
        return services;
    }
    template <class T>
    bool HasBinding() const {
        return HasBinding(typeid(T));
    }

    /// Makes an object that is not bound, with its constructor arguments given or injected.
    template <class T, class... Values>
    std::shared_ptr<T> Instantiate(Values... values) {
        const detail::GivenArguments given(std::move(values)...);
        return detail::Construct<T>(*this, given, std::make_index_sequence<detail::ConstructorArity<T>()>());
    }

    /// Calls the `Construct` member of an object that exists, with arguments given or injected.
    template <class T, class... Values>
    void Inject(T& object, Values... values) {
        detail::Inject(object, *this, detail::GivenArguments(std::move(values)...));
    }

    /// After the last binding: makes the eager services, then initialises the initialisable ones in binding
    /// order, and lets the tickable ones run with the frame loop.
    void Start();
    /// Ends the services in the reverse order of their making.
    void Dispose();

 private:
    template <class>
    friend class Binder;

    template <class T>
    static auto InterfacesOf() {
        if constexpr (requires { typename T::Interfaces; }) {
            return typename T::Interfaces();
        } else {
            return Types<>();
        }
    }
    template <class T, class... Interfaces>
    Binder<T> BindInterfaces(Types<Interfaces...>) {
        Binder<T> binder = BindContracts<T, Interfaces...>();
        BindLifecycle<T, IInitializable>();
        BindLifecycle<T, ITickable>();
        BindLifecycle<T, ILateTickable>();
        if constexpr (std::derived_from<T, IDisposable>)
            m_newest->AsDisposable = &detail::CastService<T, IDisposable>;
        return binder;
    }
    template <class T, class Interface>
    void BindLifecycle() {
        if constexpr (std::derived_from<T, Interface>) AddContract<T, Interface>(m_newest);
    }
    template <class T, class... Contracts>
    Binder<T> BindContracts() {
        m_newest = std::make_shared<detail::Binding>();
        if constexpr (!std::is_abstract_v<T>) {
            m_newest->Make = [](Container& container) { return container.Instantiate<T>(); };
        }
        m_bindings.push_back(m_newest);
        (AddContract<T, Contracts>(m_newest), ...);
        return Binder<T>(*this, m_newest);
    }
    template <class T, class Contract>
    void AddContract(const std::shared_ptr<detail::Binding>& binding) {
        static_assert(std::same_as<T, Contract> || std::derived_from<T, Contract>,
                      "The class does not have the interface it is bound as");
        m_contracts[typeid(Contract)].push_back({binding, &detail::CastService<T, Contract>});
    }

    detail::AnyService Get(detail::Binding& binding);
    detail::AnyService TryResolve(std::type_index type, std::string_view id);
    std::vector<detail::AnyService> ResolveAll(std::type_index type);
    bool HasBinding(std::type_index type) const;
    void Unbind(std::type_index type, std::string_view id);
    [[noreturn]] static void ThrowNotBound(std::type_index type);

    Container* m_parent;
    std::unordered_map<std::type_index, std::vector<detail::Contract>> m_contracts;
    std::vector<std::shared_ptr<detail::Binding>> m_bindings;
    std::vector<std::shared_ptr<detail::Binding>> m_made;  // in the order of their making
    std::shared_ptr<detail::Binding> m_newest;
    CompositeDisposable m_ticks;
};

template <class T>
Binder<T>& Binder<T>::FromInstance(std::shared_ptr<T> instance) {
    m_binding->Instance = std::move(instance);
    m_container.m_made.push_back(m_binding);
    return *this;
}

template <class T>
template <class... Values>
Binder<T>& Binder<T>::WithArguments(Values... values) {
    m_binding->Make = [... given = std::move(values)](Container& container) {
        return container.Instantiate<T>(given...);
    };
    return *this;
}

namespace detail {

template <class T>
struct ResolveArgument<std::shared_ptr<T>> {
    static std::shared_ptr<T> From(Container& container) { return container.Resolve<T>(); }
};
template <class T>
struct ResolveArgument<std::vector<std::shared_ptr<T>>> {
    static std::vector<std::shared_ptr<T>> From(Container& container) { return container.ResolveAll<T>(); }
};
template <class T>
struct ResolveArgument<Optional<T>> {
    static Optional<T> From(Container& container) { return container.TryResolve<T>(); }
};

}  // namespace detail
}  // namespace zarn
