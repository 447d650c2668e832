#pragma once
#include "platform/values/Exception.h"

namespace zarn {

/// What the shared code raises, on the client as on the servers.
EXCEPTION(HolmvikException, Exception);
/// The one failure of the wire format: damaged data, or something that cannot be written.
EXCEPTION(HolmvikRunTimeException, Exception);
EXCEPTION(LogicalHolmvikRunTimeException, HolmvikRunTimeException);
EXCEPTION(IdentityConstraintViolation, HolmvikRunTimeException);

/// A rule table has no element with that id.
class ElementNotFound : public HolmvikException {
 public:
    TYPE_NAME("ElementNotFound")
    explicit ElementNotFound(int id)
        : HolmvikException("No element type found for an id " + std::to_string(id)), m_id(id) {}
    ElementNotFound(int id, std::string_view entityClass)
        : HolmvikException("No element type found for an id " + std::to_string(id) + " of an entity " +
                           std::string(entityClass)),
          m_id(id) {}

    int Id() const { return m_id; }

 private:
    int m_id;
};

class ElementNotFoundRuntime : public LogicalHolmvikRunTimeException {
 public:
    TYPE_NAME("ElementNotFoundRuntime")
    explicit ElementNotFoundRuntime(int id)
        : LogicalHolmvikRunTimeException("No element type found for an id " + std::to_string(id)), m_id(id) {}

    int Id() const { return m_id; }

 private:
    int m_id;
};

}  // namespace zarn
