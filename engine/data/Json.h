#pragma once
#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

struct JsonError : std::runtime_error {
  explicit JsonError(const std::string& message, int line = 0) : std::runtime_error(message), line(line) {}
  int line;
};

/// A JSON tree that keeps the order of its members and knows where each value stood.
class Json {
 public:
  enum class Kind : uint8_t { Null, Bool, Int, Float, Text, Array, Object };
  using Member = std::pair<std::string, Json>;

  Json() = default;
  Json(bool value) : _value(value) {}
  Json(int value) : _value(int64_t{value}) {}
  Json(int64_t value) : _value(value) {}
  template <std::integral T>
  Json(T value) : _value(static_cast<int64_t>(value)) {}
  Json(double value) : _value(value) {}
  Json(float value) : _value(double{value}), _isSingle(true) {}
  Json(std::string value) : _value(std::move(value)) {}
  Json(std::string_view value) : _value(std::string(value)) {}
  Json(const char* value) : _value(std::string(value)) {}
  Json(const void*) = delete;  // would count as a bool
  static Json MakeArray();
  static Json MakeObject();

  Kind kind() const { return static_cast<Kind>(_value.index()); }
  /// 0 when made by hand.
  int line() const { return _line; }

  bool IsNull() const { return kind() == Kind::Null; }
  bool IsBool() const { return kind() == Kind::Bool; }
  bool IsNumber() const { return kind() == Kind::Int || kind() == Kind::Float; }
  bool IsText() const { return kind() == Kind::Text; }
  bool IsArray() const { return kind() == Kind::Array; }
  bool IsObject() const { return kind() == Kind::Object; }

  // These throw a JsonError that names the line when the value is of another kind.
  bool AsBool() const;
  int64_t AsInt() const;    // a number written without fraction or exponent
  double AsNumber() const;  // any number
  const std::string& AsText() const;
  const std::vector<Json>& Items() const;
  std::vector<Json>& Items();
  const std::vector<Member>& Members() const;
  std::vector<Member>& Members();

  /// Null when this is no object or has no such member.
  const Json* Find(std::string_view name) const;
  Json* Find(std::string_view name);

  /// Both return the value in its place. A null becomes an object or array first.
  Json& Set(std::string_view name, Json value);
  Json& Add(Json value);

  /// Throws a JsonError "file:line: message". Allows comments from // to the end of the line.
  static Json Parse(std::string_view text, const std::string& file = {});
  static std::optional<Json> TryParse(std::string_view text);
  static Json ParseFile(const std::string& file);

  /// Throws a JsonError that names the line of this value.
  [[noreturn]] void Fail(const std::string& message) const;

  /// Floats read back exactly and always have a fraction.
  std::string Write(bool indented = false) const;

 private:
  friend class JsonParser;
  [[noreturn]] void Expected(const char* what) const;

  std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<Json>, std::vector<Member>> _value;
  int _line = 0;
  bool _isSingle = false;  // made from a float: needs fewer digits
};

}  // namespace engine
