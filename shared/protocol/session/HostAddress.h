/*
 * A host and a port that travel together as a record; the port starts at 0.
 */
#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {

struct HostAddress : IObject {
    RECORD_CLASS(HostAddress)
    Text Host;
    int Port{};

    HostAddress() = default;
    HostAddress(Text host, int port) : Host(std::move(host)), Port(port) {}
};

}  // namespace zarn
