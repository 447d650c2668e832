#pragma once
#include "core/json/Json.h"

namespace zarn {
struct HolmvikSerializable;
}

namespace zarn::server {

class Catalog;

/// The record as RecordReader reads it: what differs from a new one, with names for numbers that have one.
JSON WriteRecord(const HolmvikSerializable& record, const Catalog& names);

}  // namespace zarn::server
