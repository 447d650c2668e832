// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/app/resources/builtin/HVResourceDescription.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "shared/protocol/shop/Sales.h"

// What a tool needs to show an offer without a server: the sales that an offer can hold, and a list of
// offers, each from the game's resources or made up.

namespace zarn {

struct SalePresetsOfferData {
    int Id = 0;  // of the preset
    int Duration = 0;
};

struct OfferJsonEntry {
    int Id = 0;
    std::string Key;
    bool IsOn = false;
    std::string ClientOfferId;  // how the offer looks
    std::vector<SalePresetsOfferData> SalePresetOfferData;
};

struct OfferJson {
    std::vector<OfferJsonEntry> List;
};

namespace OfferJsonParser {

/// Throws for what is no such list.
OfferJson Parse(std::string_view text);

}  // namespace OfferJsonParser

class ISalePresetsProvider {
 public:
    virtual ~ISalePresetsProvider() = default;
    virtual Task<List<Ref<SalePreset>>> GetSalePresetsAsync(CancellationToken token) const = 0;
};

class HVSalePresetsProvider final : public ISalePresetsProvider {
 public:
    explicit HVSalePresetsProvider(HVResourceDescriptionWrapper resource) : m_resource(std::move(resource)) {}
    Task<List<Ref<SalePreset>>> GetSalePresetsAsync(CancellationToken token) const override;

 private:
    const HVResourceDescriptionWrapper m_resource;
};

/// Sells the first three goods of the shop, or as many as there are.
class MockSalePresetsProvider final : public ISalePresetsProvider {
 public:
    explicit MockSalePresetsProvider(std::shared_ptr<ShopDictionaryDataSource> shop)
        : m_shop(std::move(shop)) {}
    Task<List<Ref<SalePreset>>> GetSalePresetsAsync(CancellationToken token) const override;

 private:
    const std::shared_ptr<ShopDictionaryDataSource> m_shop;
};

class IOfferJsonProvider {
 public:
    virtual ~IOfferJsonProvider() = default;
    virtual Task<OfferJson> GetOfferJsonAsync(CancellationToken token) const = 0;
};

class HVOfferJsonProvider final : public IOfferJsonProvider {
 public:
    explicit HVOfferJsonProvider(HVResourceDescriptionWrapper resource) : m_resource(std::move(resource)) {}
    Task<OfferJson> GetOfferJsonAsync(CancellationToken token) const override;

 private:
    const HVResourceDescriptionWrapper m_resource;
};

class LocalOfferJsonProvider final : public IOfferJsonProvider {
 public:
    explicit LocalOfferJsonProvider(std::string text) : m_text(std::move(text)) {}
    Task<OfferJson> GetOfferJsonAsync(CancellationToken) const override {
        co_return OfferJsonParser::Parse(m_text);
    }

 private:
    const std::string m_text;
};

}  // namespace zarn
