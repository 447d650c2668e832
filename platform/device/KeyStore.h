#pragma once
#include <optional>
#include <string>
#include <string_view>

/// Protects credentials that are kept on the device. The key is made at random when it is first needed, and
/// stands in a file of the application's data folder that only its owner can read.
namespace zarn::KeyStore {

/// A text that only this installation can read. Throws IOException where the key cannot be kept, or is there
/// and cannot be read.
std::string Protect(std::string_view secret);
/// Whether the text has the form that Protect gives.
bool IsProtected(std::string_view text);
/// None where the text was changed, or protected with another key. Throws IOException where the key is there
/// and cannot be read.
std::optional<std::string> Unprotect(std::string_view text);

}  // namespace zarn::KeyStore
