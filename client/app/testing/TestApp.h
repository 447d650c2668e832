#pragma once
#include <thread>

#include "client/app/HVSystemInfo.h"
#include "client/app/config/ConfigInstaller.h"
#include "core/logging/DebugUtils.h"
#include "platform/Platform.h"
#include "platform/testing/TestFolder.h"

namespace zarn {

/// For tests: a platform in an empty folder, with the configuration, the preferences, the context and the
/// system information of a client that has just been installed. The test binds and starts what else it needs.
struct TestApp {
    explicit TestApp(FrameLoop::RealTime realTime = FrameLoop::RealTime::Steady)
        : Platform("test", Folder.Path, realTime) {
        DebugUtils::SetMainThread(std::this_thread::get_id());
        InstallConfiguration(Services);
        Services.Bind<HVSystemInfo>().FromInstance(std::make_shared<HVSystemInfo>());
    }

    template <class T>
    T& Get() {
        return *Services.Resolve<T>();
    }

    TestFolder Folder;
    Subscription MainThread{[] { DebugUtils::SetMainThread({}); }};
    zarn::Platform Platform;
    Container& Services = Platform.Containers.Root();
};

}  // namespace zarn
