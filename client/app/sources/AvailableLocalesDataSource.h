#pragma once
#include "client/app/sources/AsyncDataSource.h"

namespace zarn {

struct HolmvikLocale;

/// The languages that the server offers.
class IAvailableLocalesDataSource {
 public:
    virtual ~IAvailableLocalesDataSource() = default;

    virtual const IAsyncDataSource& LocalesSource() const = 0;
    virtual List<Ref<HolmvikLocale>> Locales() const = 0;
};

}  // namespace zarn
