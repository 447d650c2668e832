/*
 * Makes services on demand, keeps the single ones, runs them with the frame loop and ends them. A
 * lookup goes from a type to its contracts, from a contract to its binding and through Get to the
 * instance, which the contract casts to the type asked for. Get enters finished single services in
 * m_made, and Dispose walks that list backwards. Start belongs after the bindings, because it
 * reads them as they are at that moment.
 */
#include "platform/injection/Container.h"

#include <algorithm>

#include "platform/diagnostics/Demangled.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"

namespace zarn {

// The pointer has an empty owner, so the binding neither deletes the container nor keeps it alive.
Container::Container(Container* parent) : m_parent(parent) {
    // Whoever wants to make objects with injection asks for the container itself.
    Bind<Container>().FromInstance(std::shared_ptr<Container>(std::shared_ptr<void>(), this));
}

Container::~Container() { Dispose(); }

detail::AnyService Container::Get(detail::Binding& binding) {
    if (binding.Instance) return binding.Instance;
    if (!binding.Make) throw InvalidOperationException("An abstract class is bound without a way to make it");
    // The flag is still set by a call further up the stack: the constructor arguments led back
    // here, and going on would recurse without end.
    if (binding.BeingMade) throw InvalidOperationException("A service needs itself to be made");

    binding.BeingMade = true;
    detail::AnyService service;
    try {
        service = binding.Make(*this);
    } catch (...) {
        // Without this reset, a service whose making failed once would be taken for one that needs
        // itself at the next request.
        binding.BeingMade = false;
        throw;
    }
    binding.BeingMade = false;
    if (binding.Single) {
        binding.Instance = service;
        const auto self = std::ranges::find(m_bindings, &binding, &std::shared_ptr<detail::Binding>::get);
        // The single services it needed were entered before it, so Dispose ends them after it.
        if (self != m_bindings.end()) m_made.push_back(*self);
    }
    return service;
}

detail::AnyService Container::TryResolve(std::type_index type, std::string_view id) {
    const auto found = m_contracts.find(type);
    if (found != m_contracts.end()) {
        for (const detail::Contract& contract : found->second) {
            // An empty id matches only bindings that have none.
            if (contract.Service->Id == id) return contract.Cast(Get(*contract.Service));
        }
    }
    // The parent makes its services with itself, so their arguments cannot come from a child.
    return m_parent ? m_parent->TryResolve(type, id) : nullptr;
}

std::vector<detail::AnyService> Container::ResolveAll(std::type_index type) {
    std::vector<detail::AnyService> services;
    if (m_parent) services = m_parent->ResolveAll(type);
    const auto found = m_contracts.find(type);
    if (found == m_contracts.end()) return services;
    const std::vector<detail::Contract> contracts = found->second;  // making a service may bind another
    for (const detail::Contract& contract : contracts)
        services.push_back(contract.Cast(Get(*contract.Service)));
    return services;
}

bool Container::HasBinding(std::type_index type) const {
    const auto found = m_contracts.find(type);
    // Unbind can leave an empty list behind, so finding the key is not enough.
    return (found != m_contracts.end() && !found->second.empty()) || (m_parent && m_parent->HasBinding(type));
}

void Container::Unbind(std::type_index type, std::string_view id) {
    // The binding stays in m_bindings: Start still makes an eager one, and Dispose still ends one
    // that was made.
    std::erase_if(m_contracts[type],
                  [&](const detail::Contract& contract) { return id.empty() || contract.Service->Id == id; });
}

void Container::ThrowNotBound(std::type_index type) {
    throw InvalidOperationException("Nothing is bound as " + Demangled(type.name()));
}

void Container::Start() {
    const auto bindings = m_bindings;  // making a service may bind another
    for (const auto& binding : bindings) {
        if (binding->Eager) Get(*binding);
    }
    // Reads the contracts of this container alone; with the parent's included, each child would
    // initialise those services again.
    const auto ownServices = [this]<class T>(std::type_identity<T>) {
        std::vector<std::shared_ptr<T>> services;
        for (const detail::Contract& contract : std::vector(m_contracts[typeid(T)])) {
            services.push_back(std::static_pointer_cast<T>(contract.Cast(Get(*contract.Service))));
        }
        return services;
    };
    for (const auto& service : ownServices(std::type_identity<IInitializable>()))
        Guarded("A service failed to start", [&] { service->Initialize(); });
    for (auto& service : ownServices(std::type_identity<ITickable>())) {
        m_ticks += FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Tickables,
                                            [service] { service->Tick(); });
    }
    for (auto& service : ownServices(std::type_identity<ILateTickable>())) {
        m_ticks += FrameLoop::Current().Add(FramePoint::LateUpdate, FrameOrder::Tickables,
                                            [service] { service->LateTick(); });
    }
}

void Container::Dispose() {
    // Ticks stop first, so that no frame reaches a service that has ended.
    m_ticks.Clear();
    while (!m_made.empty()) {
        const std::shared_ptr<detail::Binding> binding = std::move(m_made.back());
        m_made.pop_back();
        if (binding->AsDisposable && binding->Instance) {
            const auto disposable =
                std::static_pointer_cast<IDisposable>(binding->AsDisposable(binding->Instance));
            Guarded("A service failed to end", [&] { disposable->Dispose(); });
        }
        binding->Instance = nullptr;
    }
    m_contracts.clear();
    m_bindings.clear();
}

}  // namespace zarn
