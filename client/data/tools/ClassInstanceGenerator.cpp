/*
 * Writes C# code that rebuilds a given graph of records. One Generator walks the graph twice:
 * first to write a Create method for the classes it meets, then to write the nested calls of these
 * methods that make the instance. Both walks turn members into text through FormatValue and differ
 * in the rule they pass it for nested records. The methods gather in a list shared by the whole
 * file, and m_path keeps both walks from running in circles.
 */
#include "client/data/tools/ClassInstanceGenerator.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <vector>

#include "core/app/ApplicationUtils.h"
#include "core/logging/HVLogger.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "platform/device/Files.h"
#include "shared/wire/records/RecordAccess.h"
#include "shared/wire/records/RecordText.h"

namespace zarn::ClassInstanceGenerator {
namespace {

// Members with these names are left out of the parameters and of the calls alike, so the two keep
// matching.
constexpr std::string_view kIgnoreProp[] = {"ServerSequenceNumber", "ClientSequenceNumber", "Meta"};

// One member of a record. Value points into the record itself, so a Property must not outlive it.
struct Property {
    std::string_view Name;
    const Kind& Type;
    const void* Value;
};

struct FactoryMethod {
    const RecordType* Class;
    std::string Code;
    std::string Arguments;  // as the first record of the class would pass them
};
std::vector<FactoryMethod> factoryMethods;

// The pointer leads into the vector and may dangle after the next push_back, so use it at once.
const FactoryMethod* FindFactoryMethod(const RecordType& type) {
    const auto found = std::ranges::find(factoryMethods, &type, &FactoryMethod::Class);
    return found == factoryMethods.end() ? nullptr : &*found;
}

std::vector<Property> GetValidProperties(const RecordType& type, const HolmvikSerializable& instance) {
    std::vector<Property> properties;
    if (type.Form == Wire::Entity) {
        properties.push_back({"Id", KindOf<int>, &static_cast<const Entity&>(instance).Id});
    }
    for (const Row& row : type.Rows) {
        if (!row.IsMember() || std::ranges::count(kIgnoreProp, std::string_view(row.Name)) > 0) continue;
        properties.push_back({row.Name, *row.Type, PlaceOf(instance, row)});
    }
    return properties;
}

std::string AddOffset(int offset) { return std::string(offset * 4, ' '); }
bool IsDictionary(const Kind& type) { return type.Form == Wire::Map; }
bool IsArray(const Kind& type) { return type.Form == Wire::Array || type.Form == Wire::PrimitiveArray; }

/// The tables tell only which classes a member accepts; where those are several, their root stands for them.
std::string ReferenceTypeName(const Kind& type) {
    // A trial object of each class with the same form is offered to Accepts. One match names the
    // type; no match falls back to the root, as several do.
    std::vector<std::string_view> accepted;
    for (const RecordType* candidate : RecordType::All()) {
        if (candidate->Form == type.Form && type.Accepts(*candidate->Create()))
            accepted.push_back(candidate->Name);
    }
    if (accepted.size() == 1) return std::string(accepted.front());
    return type.Form == Wire::Entity ? "Entity" : type.Form == Wire::Message ? "Message" : "IObject";
}

std::string TypeName(const Kind& type) {
    // In the order of Wire.
    static constexpr const char* kPlain[] = {"Boolean", "SByte",  "Char",   "Int16",    "Int32", "Int64",
                                             "Single",  "Double", "String", "DateTime", "Enum"};
    // Forms with a structure come first and recurse: a map from Int32 to a list of String becomes
    // Dictionary<Int32, List<String>>. What is left is plain, and its form is the index into
    // kPlain.
    if (IsReference(type)) return ReferenceTypeName(type);
    if (IsArray(type)) return TypeName(*type.Member) + "[]";
    if (IsDictionary(type))
        return "Dictionary<" + TypeName(*type.Member) + ", " + TypeName(*type.Value) + ">";
    if (IsContainer(type)) return "List<" + TypeName(*type.Member) + ">";
    return kPlain[static_cast<int>(type.Form)];
}

std::string FormatPropTypeName(const Kind& type) {
    const std::string name = TypeName(type);
    if (IsArray(type) && name != "String[]" && name != "FunctionDescriptor[]") {
        HVLogger::Error(fmt::format("{0} : {1} : {2} : {3}", "type", name, 0, ""));
    }
    return name;
}

/// What can stand as the default of a parameter.
std::string FormatSimpleValue(const void* value, const Kind& type) {
    if (IsAbsent(type, value) || IsReference(type) || IsContainer(type) || type.Form == Wire::Date)
        return "null";
    if (type.Form == Wire::String) return '"' + ValueText(type, value) + '"';
    if (type.Form == Wire::Boolean) return As<bool>(value) ? "true" : "false";
    return ValueText(type, value);
}

/// One walk through a graph of records.
class Generator {
 public:
    // Adds the Create method of a class, with defaults and remembered arguments taken from this
    // record. Classes first met inside it land before it in the list, as its own method is
    // appended at the end.
    void GenerateFactoryMethods(const RecordType& type, const HolmvikSerializable& instance, int offset) {
        if (FindFactoryMethod(type)) return;
        std::vector<std::string> parameters, arguments;
        std::string assignments;
        // While its members are written the record is on the path, so a reference back to it
        // becomes null instead of an endless recursion.
        m_path.push_back(&instance);
        for (const Property& property : GetValidProperties(type, instance)) {
            const std::string simple = FormatSimpleValue(property.Value, property.Type);
            const bool isBlank = simple.find_first_not_of(" \t\r\n") == std::string::npos;
            // An Int32 member Level with the value 3 gives the parameter Int32 Level = 3. Where
            // the text of the value is blank there is no default, as nothing would follow the
            // equals sign.
            parameters.push_back(fmt::format("{} {}{}", FormatPropTypeName(property.Type), property.Name,
                                             isBlank ? "" : " = " + simple));
            assignments += fmt::format("        {0} = {0},\n", property.Name);
            arguments.push_back(
                FormatValue(property.Value, property.Type, offset, &Generator::GenerateMethodsWrapper));
        }
        m_path.pop_back();

        // The loop may have reached another record of the same class, which was not on the path
        // and so wrote the method already. A second one would clash with it.
        if (FindFactoryMethod(type)) {
            HVLogger::Error("Cant write type");
            return;
        }
        std::string code = fmt::format("public static {0} Create{1}({2})", type.Name, type.Name,
                                       fmt::join(parameters, ", "));
        code += fmt::format("\n{{\n    return new {}()\n    {{\n{}    }};\n}}\n", type.Name, assignments);
        factoryMethods.push_back({&type, std::move(code), fmt::to_string(fmt::join(arguments, ", "))});
    }

    std::string GenerateInstance(const RecordType& type, const HolmvikSerializable& instance, int offset) {
        // Offset 0 marks the top record, the one that is written as an assignment.
        std::string text = offset == 0 ? fmt::format("{} = ", type.Name) : "";
        text += fmt::format("Create{}(", type.Name);
        const char* separator = "\n";
        m_path.push_back(&instance);
        for (const Property& property : GetValidProperties(type, instance)) {
            // The first argument follows a bare line break and the later ones a comma and a line
            // break, so no comma is left at the end.
            text += std::exchange(separator, ",\n") + AddOffset(offset + 1);
            text += FormatValue(property.Value, property.Type, offset, &Generator::GenerateInstanceWrapper);
        }
        m_path.pop_back();
        return text + "\n" + AddOffset(offset) + ")";
    }

 private:
    using ClassRule = std::string (Generator::*)(const HolmvikSerializable&, int offset);

    std::string GenerateMethodsWrapper(const HolmvikSerializable& value, int offset) {
        const RecordType& type = value.recordType();
        GenerateFactoryMethods(type, value, offset);
        // The method exists by now, from an earlier record, a nested one or this one. The
        // arguments are those of the record that wrote it, which need not be this value.
        return fmt::format("Create{0}({1})", type.Name, FindFactoryMethod(type)->Arguments);
    }

    std::string GenerateInstanceWrapper(const HolmvikSerializable& value, int offset) {
        // The added 1 indents the nested call and also keeps it from looking like the top record.
        return GenerateInstance(value.recordType(), value, offset + 1);
    }

    std::string FormatValue(const void* value, const Kind& type, int offset, ClassRule classRule) {
        // Arrays are written as null whatever they hold.
        if (IsAbsent(type, value) || IsArray(type)) return "null";
        if (IsDictionary(type)) return GenerateDictionary(value, type, offset, classRule);
        if (IsContainer(type)) return GenerateList(value, type, offset, classRule);
        if (IsReference(type)) {
            const HolmvikSerializable* record = ReferenceAt(value);
            // Records are compared by address, and with the current path alone: one that two
            // members share is written out twice.
            return std::ranges::count(m_path, record) > 0 ? "null" : (this->*classRule)(*record, offset);
        }
        // A date is spelled out to the second here. FormatSimpleValue gives null for it, since C#
        // does not take a constructor call with arguments as the default of a parameter.
        if (type.Form != Wire::Date) return FormatSimpleValue(value, type);
        const Calendar moment(As<DateTime>(value));
        return fmt::format("new DateTime({0}, {1}, {2}, {3}, {4}, {5})", int(moment.Date.year()),
                           unsigned(moment.Date.month()), unsigned(moment.Date.day()),
                           moment.Time.hours().count(), moment.Time.minutes().count(),
                           moment.Time.seconds().count());
    }

    std::string GenerateList(const void* list, const Kind& type, int offset, ClassRule classRule) {
        return GenerateContainer(list, type, offset, [&](const std::byte* member) {
            return "{" + FormatValue(member, *type.Member, offset + 1, classRule) + "}";
        });
    }

    std::string GenerateDictionary(const void* dictionary, const Kind& type, int offset,
                                   ClassRule classRule) {
        return GenerateContainer(dictionary, type, offset, [&](const std::byte* pair) {
            // The key lies at the start of the pair and the value ValuePlace bytes after it.
            const std::string key = FormatValue(pair, *type.Member, offset + 1, classRule);
            return "{ " + key + ", " +
                   FormatValue(pair + type.ValuePlace, *type.Value, offset + 1, classRule) + " }";
        });
    }

    static std::string GenerateContainer(const void* container, const Kind& type, int offset,
                                         auto memberText) {
        std::string text = "new " + TypeName(type) + "()\n" + AddOffset(offset + 1) + "{\n";
        const ContainerOperations::View view = type.Container->Look(container);
        for (int i = 0; i < view.Count; ++i) {
            // Members is a byte address: with a Stride of 16 the third member, i = 2, starts 32
            // bytes in.
            text += AddOffset(offset + 2) + memberText(view.Members + std::size_t(i) * type.Stride) + ",\n";
        }
        return text + AddOffset(offset + 1) + "}";
    }

    std::vector<const HolmvikSerializable*> m_path;  // from the top to the record that is being written
};

}  // namespace

std::string InstanceCode(const RecordType& type, const HolmvikSerializable& instance) {
    Generator generator;
    generator.GenerateFactoryMethods(type, instance, 0);
    std::string text;
    for (const FactoryMethod& method : factoryMethods) text += method.Code;
    return text + "\n" + generator.GenerateInstance(type, instance, 0) + ";";
}

void GenerateInstanceCode(const RecordType& type, const HolmvikSerializable& instance) {
    // Outside the editor nothing happens; not even the text is built.
    if (!ApplicationUtils::IsEditor()) return;
    WriteFile(fmt::format("{}/{}_{}.txt", std::filesystem::absolute(ROOT_PATH).string(), type.Name,
                          FormatDate(TimeUtils::GetDateTime(), "yyyy-MM-dd_HH-mm-ss")),
              InstanceCode(type, instance));
}

}  // namespace zarn::ClassInstanceGenerator
