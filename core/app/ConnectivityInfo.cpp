#include "core/app/ConnectivityInfo.h"

#include <array>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/device/NetworkInfo.h"

namespace zarn::HVConnectivityInfo {

ConnectivityMobileType ConvertMobileTypeFromAndroid(int subtype) {
    using enum ConnectivityMobileType;
    static constexpr std::array kTypes{NA,     GPRS,  EDGE,  UMTS,     CDMA, EVDO_0, EVDO_A,
                                       _1xRTT, HSDPA, HSUPA, HSPA,     IDEN, EVDO_B, LTE,
                                       EHRPD,  HSPAP, GSM,   TD_SCDMA, IWLAN};
    const auto index = static_cast<std::size_t>(subtype);
    return index < kTypes.size() ? kTypes[index] : NA;
}

ConnectivityType GetConnectivityTypeFromMobile(ConnectivityMobileType type) {
    using enum ConnectivityMobileType;
    switch (type) {
        case NA:
            return ConnectivityType::Mobile;
        case _1xRTT:
        case CDMA:
        case EDGE:
        case GPRS:
        case GSM:
        case IDEN:
            return ConnectivityType::Mobile2G;
        case EHRPD:
        case EVDO_0:
        case EVDO_A:
        case EVDO_B:
        case HSDPA:
        case HSPA:
        case HSPAP:
        case HSUPA:
        case TD_SCDMA:
        case UMTS:
            return ConnectivityType::Mobile3G;
        case IWLAN:
        case LTE:
            return ConnectivityType::Mobile4G;
    }
    HVLogger::Error("Invalid value ConnectivityMobileType", {{CEParamNameI::Value, static_cast<int>(type)}});
    return ConnectivityType::Mobile;
}

ConnectivityInfo GetConnectivityInfo() {
    ConnectivityInfo info;
    try {
        const std::optional<ActiveNetwork> network = NetworkInfo::Active();
        if (!network) {
            HVLogger::Info("Active network info return null.");
            return info;
        }
        info.AccessPointName = network->ExtraInfo;
        switch (network->Type) {
            case ActiveNetwork::Wifi:
                info.ConnectivityType = ConnectivityType::WiFi;
                break;
            case ActiveNetwork::Ethernet:
                info.ConnectivityType = ConnectivityType::Ethernet;
                break;
            case ActiveNetwork::Mobile:
                info.ConnectivityMobileType = ConvertMobileTypeFromAndroid(network->Subtype);
                info.ConnectivityType = GetConnectivityTypeFromMobile(info.ConnectivityMobileType);
                break;
        }
    } catch (...) {
        HVLogger::Exception(std::current_exception());
    }
    return info;
}

}  // namespace zarn::HVConnectivityInfo
