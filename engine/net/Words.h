#pragma once
#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/object/Ref.h"
#include "engine/object/Struct.h"

namespace engine {

class Object;
struct Vector2;
struct Vector3;
struct Vector4;
struct Vector2Int;
struct Vector3Int;
struct Quaternion;
struct Color;
struct Color32;
struct Rect;

/// What a peer sent makes no sense.
struct MessageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Finds what references between peers name: objects and components that are, or lie in, spawned network objects.
class NetworkReferences {
 public:
  virtual ~NetworkReferences() = default;
  virtual void Write(class WordWriter& writer, Object* target) = 0;
  virtual Ref<Object> Read(class WordReader& reader) = 0;
};

/// Values as 32-bit words, the form in which calls and replicated members are measured, compared and sent.
class WordWriter {
 public:
  explicit WordWriter(NetworkReferences* references = nullptr) : references(references) {}

  void Word(uint32_t word) { words.push_back(word); }
  /// Their number, then the bytes, filled up to whole words.
  void Bytes(std::span<const uint8_t> bytes);
  void Text(std::string_view text) { Bytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()}); }

  std::vector<uint32_t> words;
  NetworkReferences* references;
};

/// Trusts nothing. Throws a MessageError when the words end early or can't be what is asked for.
class WordReader {
 public:
  explicit WordReader(std::span<const uint32_t> words, NetworkReferences* references = nullptr, bool isStranger = false)
      : references(references), isStranger(isStranger), _left(words) {}

  uint32_t Word();
  /// How many entries follow; each takes a word at least.
  int Count();
  std::vector<uint8_t> Bytes();
  /// Fails when it isn't valid UTF-8.
  std::string Text();
  bool IsAtEnd() const { return _left.empty(); }

  NetworkReferences* references;
  /// Numbers from other players must be finite, or one peer could upset the physics of all.
  const bool isStranger;

 private:
  std::span<const uint32_t> _left;
};

float CheckedFloat(uint32_t bits, bool mustBeFinite);
[[noreturn]] void ThrowBadValue(const char* what);

template <class T>
concept WordStruct = requires { T::kStructName; };
template <class T>
concept FloatGroup = std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4> ||
                     std::is_same_v<T, Quaternion> || std::is_same_v<T, Color> || std::is_same_v<T, Rect>;
template <class T>
concept IntGroup = std::is_same_v<T, Vector2Int> || std::is_same_v<T, Vector3Int> || std::is_same_v<T, Color32>;
template <class T>
concept OwnWords = requires(const T& value, T& target, WordWriter& writer, WordReader& reader) {
  value.WriteWords(writer);
  target.ReadWords(reader);
};

template <class T>
void WriteWords(WordWriter& writer, const T& value) {
  if constexpr (OwnWords<T>) {
    value.WriteWords(writer);
  } else if constexpr (std::is_same_v<T, float>) {
    writer.Word(std::bit_cast<uint32_t>(value));
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    writer.Word(static_cast<uint32_t>(value));
    if constexpr (sizeof(T) == 8) writer.Word(static_cast<uint32_t>(static_cast<uint64_t>(value) >> 32));
  } else if constexpr (FloatGroup<T> || IntGroup<T>) {
    auto words = std::bit_cast<std::array<uint32_t, sizeof(T) / 4>>(value);
    for (uint32_t word : words) writer.Word(word);
  } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
    writer.Text(value);
  } else {
    static_assert(WordStruct<T>, "this type can't travel between peers");
    auto visit = [&](const char*, auto& member) { WriteWords(writer, member); };
    const_cast<T&>(value).VisitFields(visit);
  }
}

template <class T>
void ReadWords(WordReader& reader, T& value) {
  if constexpr (OwnWords<T>) {
    value.ReadWords(reader);
  } else if constexpr (std::is_same_v<T, float>) {
    value = CheckedFloat(reader.Word(), reader.isStranger);
  } else if constexpr (std::is_same_v<T, bool>) {
    value = reader.Word() != 0;
  } else if constexpr (std::is_enum_v<T>) {
    value = static_cast<T>(reader.Word());
    if constexpr (requires { EngineEnumNames(value); })
      if (EngineEnumNames(value).NameOf(static_cast<long long>(value)).empty())
        ThrowBadValue("an unknown enumeration value");
  } else if constexpr (std::is_integral_v<T>) {
    uint64_t bits = reader.Word();
    if constexpr (sizeof(T) == 8) bits |= static_cast<uint64_t>(reader.Word()) << 32;
    value = static_cast<T>(bits);
  } else if constexpr (FloatGroup<T> || IntGroup<T>) {
    std::array<uint32_t, sizeof(T) / 4> words;
    for (uint32_t& word : words) {
      word = reader.Word();
      if constexpr (FloatGroup<T>) CheckedFloat(word, reader.isStranger);
    }
    value = std::bit_cast<T>(words);
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = reader.Text();
  } else {
    static_assert(WordStruct<T>, "this type can't travel between peers");
    auto visit = [&](const char*, auto& member) { ReadWords(reader, member); };
    value.VisitFields(visit);
  }
}

/// Turns the value into the type that the other side reads.
template <class T>
void WriteAs(WordWriter& writer, const T& value) {
  WriteWords(writer, value);
}

template <class T>
  requires(sizeof(T) == 1 && std::is_integral_v<T> && !std::is_same_v<T, bool>)
void WriteWords(WordWriter& writer, const std::vector<T>& value) {
  writer.Bytes({reinterpret_cast<const uint8_t*>(value.data()), value.size()});
}
inline void ReadWords(WordReader& reader, std::vector<uint8_t>& value) { value = reader.Bytes(); }

template <class T>
void WriteWords(WordWriter& writer, const List<T>& value) {
  if constexpr (sizeof(T) == 1 && std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    WriteWords(writer, std::vector<T>(value.begin(), value.end()));
  } else {
    writer.Word(static_cast<uint32_t>(value.Count()));
    for (int i = 0; i < value.Count(); i++) WriteAs<T>(writer, value[i]);
  }
}
template <class T>
void ReadWords(WordReader& reader, List<T>& value) {
  value.Clear();
  if constexpr (sizeof(T) == 1 && std::is_integral_v<T> && !std::is_same_v<T, bool>) {
    for (uint8_t byte : reader.Bytes()) value.Add(static_cast<T>(byte));
  } else {
    for (int left = reader.Count(); left > 0; left--) {
      T item{};
      ReadWords(reader, item);
      value.Add(std::move(item));
    }
  }
}

template <class T, size_t N>
void WriteWords(WordWriter& writer, const std::array<T, N>& value) {
  for (const T& item : value) WriteWords(writer, item);
}
template <class T, size_t N>
void ReadWords(WordReader& reader, std::array<T, N>& value) {
  for (T& item : value) ReadWords(reader, item);
}

template <class K, class V>
void WriteWords(WordWriter& writer, const Map<K, V>& value) {
  writer.Word(static_cast<uint32_t>(value.Count()));
  for (const auto& entry : value) {
    WriteWords(writer, entry.key);
    WriteWords(writer, entry.value);
  }
}
template <class K, class V>
void ReadWords(WordReader& reader, Map<K, V>& value) {
  value.Clear();
  for (int left = reader.Count(); left > 0; left--) {
    K key{};
    V item{};
    ReadWords(reader, key);
    ReadWords(reader, item);
    value.Set(key, std::move(item));
  }
}

template <class T>
void WriteWords(WordWriter& writer, const Ref<T>& value) {
  if (writer.references == nullptr) ThrowBadValue("a reference outside of a session");
  writer.references->Write(writer, dynamic_cast<Object*>(value.Get()));
}
template <class T>
void ReadWords(WordReader& reader, Ref<T>& value) {
  if (reader.references == nullptr) ThrowBadValue("a reference outside of a session");
  value = reader.references->Read(reader).template As<T>();
}

/// A text of at most N characters. What is longer is cut, with a word in the log.
template <int N>
class NetworkText {
 public:
  NetworkText() = default;
  NetworkText(std::string_view text) : _text(Cut(text, N)) {}
  NetworkText(const std::string& text) : NetworkText(std::string_view(text)) {}
  NetworkText(const char* text) : NetworkText(std::string_view(text)) {}

  const std::string& Text() const { return _text; }
  operator const std::string&() const { return _text; }
  bool IsEmpty() const { return _text.empty(); }
  friend bool operator==(const NetworkText& a, const NetworkText& b) { return a._text == b._text; }
  friend bool operator==(const NetworkText& a, std::string_view b) { return a._text == b; }

  void WriteWords(WordWriter& writer) const { writer.Text(_text); }
  void ReadWords(WordReader& reader) { _text = Cut(reader.Text(), N); }

 private:
  static std::string Cut(std::string_view text, int characters);
  std::string _text;
};

std::string CutToCharacters(std::string_view text, int characters);
template <int N>
std::string NetworkText<N>::Cut(std::string_view text, int characters) {
  return CutToCharacters(text, characters);
}

}  // namespace engine
