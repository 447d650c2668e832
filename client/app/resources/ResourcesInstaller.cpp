/*
 * Binds the resource manager to a factory that also stores the new instance in ClientContext;
 * NonLazy has it made without a first request.
 */
#include "client/app/resources/ResourcesInstaller.h"

#include "client/app/config/ClientContext.h"
#include "client/app/resources/ResourceManager.h"

namespace zarn {

void InstallResources(Container& services) {
    services.BindInterfacesAndSelfTo<ResourceManager>()
        .FromMethod([](Container& from) {
            return ClientContext::ResourceManager = from.Instantiate<ResourceManager>();
        })
        .NonLazy();
}

}  // namespace zarn
