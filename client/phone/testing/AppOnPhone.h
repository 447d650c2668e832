/*
 * Lets a test run the client as if on an Android phone. The constructor sets the runtime platform
 * before InstallPhone adds its bindings, and the destructor sets it again without an argument,
 * because this state is static and would outlast the object. Client events go to a shared recorder
 * that the test can read.
 */
#pragma once
#include "client/app/shell/ApplicationEventDispatcher.h"
#include "client/app/testing/SentEvents.h"
#include "client/data/testing/TestAppWithData.h"
#include "client/phone/PhoneInstaller.h"
#include "core/app/ApplicationUtils.h"
#include "core/logging/PackagesLogger.h"

namespace zarn {

/// For tests: a client that takes the simulated phone for a real one.
struct AppOnPhone : TestAppWithData {
    struct AllEvents : SentEvents {
        void SendStartEvent(ClientEventName name, ParamsPairList parameters) override {
            SendCommonEvent(name, std::move(parameters));
        }
        void SendBillingEvent(ClientEventBillingName name, std::string_view, std::string_view,
                              ParamsPairList) override {
            Lines.push_back(EnumText(name));
        }
    };

    AppOnPhone() {
        ApplicationUtils::ClassInitiate(RuntimePlatform::Android);
        Services.Bind<HVPackagesLoggerAdapter>().FromInstance(std::make_shared<HVPackagesLoggerAdapter>());
        Services.Bind<IClientEventsService>().FromInstance(Events);
        Services.BindInterfacesAndSelfTo<ApplicationEventDispatcher>();
        InstallPhone(Services);
    }
    ~AppOnPhone() { ApplicationUtils::ClassInitiate(); }

    void Pass(Seconds time) {
        // Whole frames are run, so the last may overshoot: 0.25 seconds take three frames, and
        // zero takes none.
        for (constexpr Seconds kFrame{0.1}; time > Seconds(0); time -= kFrame) Platform.Loop.RunFrame(kFrame);
    }

    const std::shared_ptr<AllEvents> Events = std::make_shared<AllEvents>();
    SimulatedPhone& Phone = Platform.Phone;
};

}  // namespace zarn
