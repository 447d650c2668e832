#pragma once
#include <cmath>
#include <cstdint>
#include <cstring>
#include <limits>
#include <type_traits>

#include "platform/values/DateTime.h"
#include "platform/values/Text.h"
#include "shared/wire/serializer/ByteBuffer.h"

// How plain values stand on the wire. Everything is big-endian. A float travels as its whole part and its
// thousandths, two integers; a text as the count of its UTF-16 units and the units, or the count -1 for none.

namespace zarn {

namespace detail {

template <class T>
constexpr T BigEndian(T value) {
    return std::byteswap(value);
}

/// A whole number, or the nearest one that the type has; 0 for what is not a number.
template <class Whole, class Real>
constexpr Whole Saturate(Real value) {
    if (!(value == value)) return 0;
    if (value >= -static_cast<Real>(std::numeric_limits<Whole>::min()))
        return std::numeric_limits<Whole>::max();
    if (value <= static_cast<Real>(std::numeric_limits<Whole>::min()))
        return std::numeric_limits<Whole>::min();
    return static_cast<Whole>(value);
}

}  // namespace detail

class Output {
 public:
    explicit Output(HolmvikByteBuffer& buffer) : m_buffer(buffer) {}

    int Position() const { return m_buffer.Position(); }
    void SetPosition(int position) { m_buffer.SetPosition(position); }

    void writeBoolean(bool value) { Write<std::uint8_t>(value); }
    void writeByte(std::int8_t value) { Write(value); }
    void writeChar(char16_t value) { Write<std::uint16_t>(value); }
    void writeShort(std::int16_t value) { Write(value); }
    void writeInt(std::int32_t value) { Write(value); }
    void writeLong(std::int64_t value) { Write(value); }
    void writeFloat(float value) { WriteParts<std::int32_t>(value); }
    void writeDouble(double value) { WriteParts<std::int64_t>(value); }
    void writeString(const Text& value);
    void writeDate(DateTime value) { writeLong(value.ToUnixMilliseconds()); }

    std::uint8_t* Room(int count) { return m_buffer.Room(count); }
    void Advance(int count) { m_buffer.Advance(count); }

    /// Writes the length of what was written since `start`, where four bytes were left for it.
    void PatchLength(int start) {
        const int end = Position();
        SetPosition(start);
        writeInt(end - start);
        SetPosition(end);
    }

 private:
    template <class T>
    void Write(T value) {
        value = detail::BigEndian(value);
        std::memcpy(m_buffer.Write(sizeof(T)), &value, sizeof(T));
    }
    template <class Whole, class Real>
    void WriteParts(Real value) {
        const Whole whole = detail::Saturate<Whole>(value);
        Write(whole);
        Write(detail::Saturate<Whole>((value - static_cast<Real>(whole)) * Real(1000)));
    }

    HolmvikByteBuffer& m_buffer;
};

class Input {
 public:
    /// Longer texts are refused.
    static constexpr int MAX_STRING_SIZE = 32768;

    explicit Input(HolmvikByteBuffer& buffer) : m_buffer(buffer) {}

    int Position() const { return m_buffer.Position(); }
    void SetPosition(int position) { m_buffer.SetPosition(position); }
    int Remaining() const { return m_buffer.Remaining(); }

    bool readBoolean() { return Read<std::uint8_t>() == 1; }
    std::int8_t readByte() { return Read<std::int8_t>(); }
    char16_t readChar() { return Read<std::uint16_t>(); }
    std::int16_t readShort() { return Read<std::int16_t>(); }
    std::int32_t readInt() { return Read<std::int32_t>(); }
    std::int64_t readLong() { return Read<std::int64_t>(); }
    float readFloat() { return ReadParts<std::int32_t, float>(); }
    double readDouble() { return ReadParts<std::int64_t, double>(); }
    Text readString();
    DateTime readDate() { return DateTime::FromUnixMilliseconds(readLong()); }

 private:
    template <class T>
    T Read() {
        T value;
        std::memcpy(&value, m_buffer.Read(sizeof(T)), sizeof(T));
        return detail::BigEndian(value);
    }
    template <class Whole, class Real>
    Real ReadParts() {
        const Real whole = static_cast<Real>(Read<Whole>());
        return static_cast<Real>(Read<Whole>()) / Real(1000) + whole;
    }

    HolmvikByteBuffer& m_buffer;
};

}  // namespace zarn
