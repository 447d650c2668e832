#pragma once
#include <memory>
#include <vector>

#include "platform/device/Application.h"
#include "platform/injection/Lifecycle.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/SharedEvent.h"

namespace zarn {

/// Tells everybody that the device runs out of memory, as long as a main scene has one of these.
class PersistentLowMemoryHandler : public IInitializable, public IDisposable, public EventListener {
 public:
    static SharedEvent<>& LowMemoryEvent();
    /// Raises the event. A subscriber that fails keeps it from those after it, and is logged.
    void RaiseLowMemory();

    void Initialize() override;
    void Dispose() override;
};

class MemoryAnalyzeRepository {
 public:
    /// With less, features do not prepare themselves ahead of their use.
    static constexpr int kMinimumMemory = 2048;  // MB

    const int MemorySize = Application::Current().Device.SystemMemorySize;  // MB
    const bool IsLowMemory = MemorySize < kMinimumMemory;
};

// What features of the main scene do about memory.

class IMemoryPrepareable {
 public:
    virtual ~IMemoryPrepareable() = default;
    virtual void Prepare() = 0;
};
class IMemoryPreCleanable {
 public:
    virtual ~IMemoryPreCleanable() = default;
    virtual void PreFreeMemory() = 0;
};
class IMemoryCleanable {
 public:
    virtual ~IMemoryCleanable() = default;
    virtual void FreeMemory() = 0;
};

/// Lets the features prepare themselves where there is memory for it, and free some when it runs out.
class MemoryAnalyzeController : public IInitializable, public IDisposable {
 public:
    MemoryAnalyzeController(std::vector<std::shared_ptr<IMemoryPreCleanable>> preCleanables,
                            std::vector<std::shared_ptr<IMemoryCleanable>> cleanables,
                            std::vector<std::shared_ptr<IMemoryPrepareable>> prepareables,
                            std::shared_ptr<MemoryAnalyzeRepository> memoryAnalyzeRepository)
        : m_preCleanables(std::move(preCleanables)),
          m_cleanables(std::move(cleanables)),
          m_prepareables(std::move(prepareables)),
          m_memoryAnalyzeRepository(std::move(memoryAnalyzeRepository)) {}

    void Initialize() override;
    void Dispose() override { m_lowMemory.Dispose(); }

 private:
    void OnLowMemory();

    const std::vector<std::shared_ptr<IMemoryPreCleanable>> m_preCleanables;
    const std::vector<std::shared_ptr<IMemoryCleanable>> m_cleanables;
    const std::vector<std::shared_ptr<IMemoryPrepareable>> m_prepareables;
    const std::shared_ptr<MemoryAnalyzeRepository> m_memoryAnalyzeRepository;
    Subscription m_lowMemory;
};

}  // namespace zarn
