#pragma once
#include <string>

#include "platform/values/Enum.h"

namespace zarn {

ENUM(ConnectivityType, Unknown, Mobile, Mobile2G, Mobile3G, Mobile4G, WiFi, Ethernet)

ENUM(ConnectivityMobileType, NA, _1xRTT, CDMA, EDGE, EHRPD, EVDO_0, EVDO_A, EVDO_B, GPRS, GSM, HSDPA, HSPA,
     HSPAP, HSUPA, IDEN, IWLAN, LTE, TD_SCDMA, UMTS)

/// How the device is connected, for reports of the connection.
struct ConnectivityInfo {
    std::string AccessPointName;
    zarn::ConnectivityType ConnectivityType = ConnectivityType::Unknown;
    zarn::ConnectivityMobileType ConnectivityMobileType = ConnectivityMobileType::NA;
};

namespace HVConnectivityInfo {

/// A failure is logged; what is not known stays unknown.
ConnectivityInfo GetConnectivityInfo();

/// The kind of mobile network by its number in the phone's system.
ConnectivityMobileType ConvertMobileTypeFromAndroid(int subtype);
/// The generation that the kind belongs to.
ConnectivityType GetConnectivityTypeFromMobile(ConnectivityMobileType type);

}  // namespace HVConnectivityInfo
}  // namespace zarn
