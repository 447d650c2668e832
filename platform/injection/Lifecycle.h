#pragma once

namespace zarn {

// What a service can take part in. The container finds out by itself which of these a bound class has; they
// are honoured for classes that are bound with their interfaces.

/// Initialised once, in binding order, when everything of its scope is bound.
class IInitializable {
 public:
    virtual ~IInitializable() = default;
    virtual void Initialize() = 0;
};

/// Ended with its scope.
class IDisposable {
 public:
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;
};

/// Called in the update of every frame.
class ITickable {
 public:
    virtual ~ITickable() = default;
    virtual void Tick() = 0;
};

/// Called in the late update of every frame.
class ILateTickable {
 public:
    virtual ~ILateTickable() = default;
    virtual void LateTick() = 0;
};

}  // namespace zarn
