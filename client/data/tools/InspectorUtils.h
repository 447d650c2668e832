// Ready, but the game does not use it yet.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/tasks/Task.h"
#include "platform/values/Ref.h"

namespace zarn {

struct BaseConfiguration;
class HVResourcesStorage;
class LocalizationStringsParser;
class RecordType;

/// Lists from which the authors of settings pick entities of the built-in rules, in place of typing their
/// ids. A "/" in a text opens a submenu.
class InspectorUtils {
 public:
    struct Item {
        std::string Text;
        int Value;

        friend bool operator==(const Item&, const Item&) = default;
    };

    /// Begins to load the rules.
    explicit InspectorUtils(HVResourcesStorage& storage);
    ~InspectorUtils();

    static std::vector<Item> GetEntityTypesList();
    static bool IsValidEntityType(int entityType) { return GetTypeByEntityType(entityType) != nullptr; }
    static const RecordType* GetTypeByEntityType(int entityType);

    /// One item that says so where the type is not valid or the rules are not there.
    std::vector<Item> GetEntityIdsList(int entityType);
    /// In the authors' language, whatever the game shows.
    std::string GetStringById(int textId);

 private:
    LocalizationStringsParser& Texts();

    Task<Ref<BaseConfiguration>> m_baseConfiguration;
    std::unique_ptr<LocalizationStringsParser> m_texts;
};

}  // namespace zarn
