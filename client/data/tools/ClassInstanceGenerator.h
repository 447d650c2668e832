// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <string_view>

#include "shared/wire/records/Record.h"

/// Writes a record, a message that was received for example, as the text of a program that makes it again:
/// a factory method for each class and one call of them. Main thread only.
namespace zarn::ClassInstanceGenerator {

/// Below the working folder.
inline constexpr std::string_view ROOT_PATH = "Assets/Develop/InstanceGenerator";

/// The factory methods of all classes that this process has met, and the call. A record that is met again
/// inside itself is written as null.
std::string InstanceCode(const RecordType& type, const HolmvikSerializable& instance);

/// Writes that to a file with the name of the class and the time. Does nothing outside the editor.
void GenerateInstanceCode(const RecordType& type, const HolmvikSerializable& instance);
template <class T>
void GenerateInstanceCode(const T& instance) {
    GenerateInstanceCode(T::Record, instance);
}

}  // namespace zarn::ClassInstanceGenerator
