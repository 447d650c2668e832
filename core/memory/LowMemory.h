#pragma once
#include <memory>
#include <vector>

#include "platform/device/Application.h"
#include "platform/injection/Constructor.h"
#include "platform/injection/Lifecycle.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/SharedEvent.h"

namespace zarn {

/// Tells everybody that the device runs out of memory, as long as a main scene has one of these.
class PersistentLowMemoryHandler : public IInitializable, public IDisposable, public EventListener {
 public:
    static SharedEvent<>& LowMemoryEvent();
    /// Raises the event. A subscriber that fails keeps it from those after it, and is logged.
    void SimulateLowMemory();

    void Initialize() override;
    void Dispose() override;
};

/// How much memory a device needs so that features may prepare themselves ahead of their use.
class IMinimumMemoryThreshold {
 public:
    virtual ~IMinimumMemoryThreshold() = default;
    virtual int MinimumMemoryThreshold() const = 0;  // MB
};

/// The settings asset that says so.
class MinimumMemoryThresholdSo : public IMinimumMemoryThreshold {
 public:
    explicit MinimumMemoryThresholdSo(int minimumMemoryThreshold = 2048)
        : m_minimumMemoryThreshold(minimumMemoryThreshold) {}
    int MinimumMemoryThreshold() const override { return m_minimumMemoryThreshold; }

 private:
    const int m_minimumMemoryThreshold;
};

class MemoryAnalyzeRepository {
 public:
    /// Without a threshold no device is short of memory.
    explicit MemoryAnalyzeRepository(Optional<IMinimumMemoryThreshold> minimumMemoryThreshold)
        : IsLowMemory(minimumMemoryThreshold &&
                      MemorySize < minimumMemoryThreshold->MinimumMemoryThreshold()) {}

    const int MemorySize = Application::Current().Device.SystemMemorySize;  // MB
    const bool IsLowMemory;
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
