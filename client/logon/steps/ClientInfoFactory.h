#pragma once
#include <memory>

#include "platform/values/Ref.h"

namespace zarn {
struct ClientInfo;
class PersistentLocalizationRepository;
}  // namespace zarn

namespace zarn::net {

struct NetworkInfo;

/// Describes the build, the device and the connection for a registration or a login.
class ClientInfoFactory {
 public:
    explicit ClientInfoFactory(
        std::shared_ptr<PersistentLocalizationRepository> persistentLocalizationRepository)
        : m_persistentLocalizationRepository(std::move(persistentLocalizationRepository)) {}

    Ref<ClientInfo> GetClientInfo(const NetworkInfo& networkInfo) const;

 private:
    const std::shared_ptr<PersistentLocalizationRepository> m_persistentLocalizationRepository;
};

}  // namespace zarn::net
