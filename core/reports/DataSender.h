#pragma once
#include <functional>
#include <memory>
#include <string>

namespace zarn {

/// Brings items to a web service, one after the other, until each is accepted. Any thread may hand one over;
/// everything else belongs to the main thread.
template <class T>
class IDataSender {
 public:
    virtual ~IDataSender() = default;
    /// Nothing is sent while it is empty.
    virtual void SetUrl(std::string url) = 0;
    virtual void SendData(std::shared_ptr<const T> item) = 0;

    /// Called with every item that was accepted.
    std::function<void(const std::shared_ptr<const T>&)> OnEventSent;
};

}  // namespace zarn
