#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <typeinfo>

#include "client/app/config/remote/CustomParamObjectBase.h"

namespace zarn {

/// One remote parameter. Its getters convert nothing: asked for another kind than it has, it throws
/// HVException, and 5 is not of the kind of 5.0. Any thread may read it.
class ClientRemoteParamItem {
 public:
    /// From {"id": 1, "name": "A", "data": 5}. Throws where the id is no number or the name is missing.
    explicit ClientRemoteParamItem(const JSON& paramDataObject);
    ~ClientRemoteParamItem();

    const int Id;
    const std::string Name;

    /// For bool, std::uint8_t, int, std::int64_t, float, double and Text.
    template <class T>
    T GetValue() const;

    // These give none where the value is null.

    template <class T>
    std::optional<std::vector<T>> GetValueList() const;
    template <class T>
    std::optional<std::map<std::string, T>> GetValueDictionaryWithType() const;
    const JSON* GetValueDictionary() const;
    /// Parsed once and then shared; null also where the class refuses the value.
    template <std::derived_from<CustomParamObjectBase> T>
    std::shared_ptr<const T> GetValueObject() const {
        return std::static_pointer_cast<const T>(
            ParsedObject(typeid(T), [] -> Object { return std::make_shared<T>(); }));
    }

 private:
    using Object = std::shared_ptr<CustomParamObjectBase>;

    Object ParsedObject(const std::type_info& type, Object (*make)()) const;
    /// `value` is the data or a part of it.
    template <class T>
    T Read(const JSON& value) const;
    [[noreturn]] void Fail(std::string_view method, const std::exception& inner,
                           std::exception_ptr cause) const;
    [[noreturn]] void Fail(std::string_view method, std::string reason) const;

    const std::unique_ptr<const JSON> m_data;
    mutable std::mutex m_cacheLock;
    mutable Object m_parsedDataClassCache;
};

}  // namespace zarn
