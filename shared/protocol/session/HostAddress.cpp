/*
 * Registers the address for the wire, with a text like HostAddress{host='localhost', port=80}.
 */
#include "shared/protocol/session/HostAddress.h"

namespace zarn {

RECORD(HostAddress, CommonCore, "com.holmvik.zarn.entities", 5004,
       {
           FIELD(1, Host),
           FIELD(2, Port),
           TEXT("HostAddress{host='<Host>', port=<Port>}"),
       })

}  // namespace zarn
