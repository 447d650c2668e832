#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace zarn {

/// Where an asset comes from: a file here or on a web server, or something that the application brings along
/// in its code.
struct AssetLocation {
    std::string Key;
    std::vector<std::string> Labels;
    std::string Resource;   // the name among the built-in resources, where it is one
    std::string Address;    // a web address or the path of a file, where it is one
    std::int64_t Size = 0;  // bytes; for web files
    std::string Hash;       // SHA-256 of the bytes, where it is known

    /// The address is one that only the delivery of the application knows.
    bool IsDelivered = false;

    bool IsRemote() const { return IsWebAddress(Address); }
    bool Answers(std::string_view keyOrLabel) const;

    static bool IsWebAddress(std::string_view address) {
        return address.starts_with("http://") || address.starts_with("https://");
    }
};

/// A list of assets with their keys and labels, read from an index file:
///
///     {"assets": [
///         {"key": "Maps/Ford", "labels": ["Maps"], "file": "ford.map", "size": 5120, "hash": "9f86d0..."},
///         {"key": "Intro", "delivered": "Intro.bundle"},
///         {"key": "Arrow", "resource": "TutorialArrow"}]}
///
/// Files stand beside the index file, wherever that is, or have an address of their own.
struct AssetCatalog {
    std::string Address;
    std::vector<AssetLocation> Assets;

    /// Throws FormatException. What comes from the web cannot name a file of this machine.
    static AssetCatalog Parse(std::string address, std::string_view index);
};

}  // namespace zarn
