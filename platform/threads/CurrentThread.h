#pragma once
#include <string>

namespace zarn::CurrentThread {

/// Gives the calling thread a name for logs, reports and debuggers.
void SetName(const std::string& name);
/// "NotSpecified" for a thread without a name.
const std::string& Name();
/// The name, "@" and the system's number of the thread in hexadecimal: "Loader@1A".
std::string FullName();

}  // namespace zarn::CurrentThread
