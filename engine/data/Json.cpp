/*
 * Holds JSON values, parses them from text and writes them back. The parser descends through the
 * text once: Value looks at the next character and hands over to the reader of that kind, while
 * position, line and depth are shared by all of them. A parsed value keeps the line on which it
 * began, so Fail can still name it when a caller later asks for the wrong kind. Writing walks the
 * finished tree with the same function for each level.
 */
#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/data/Text.h"
#include "engine/data/WholeFile.h"

namespace engine {

Json Json::MakeArray() {
  Json json;
  json._value.emplace<std::vector<Json>>();
  return json;
}

Json Json::MakeObject() {
  Json json;
  json._value.emplace<std::vector<Member>>();
  return json;
}

void Json::Expected(const char* what) const {
  // The order must match the alternatives of _value, whose index picks the word.
  static constexpr const char* Found[] = {"null", "true or false", "a whole number", "a number with a fraction",
                                          "text", "an array",      "an object"};
  Fail(std::string("expected ") + what + ", found " + Found[_value.index()]);
}

void Json::Fail(const std::string& message) const {
  // A value without a line, such as one built in code, gets the message alone.
  throw JsonError((_line > 0 ? "line " + std::to_string(_line) + ": " : "") + message, _line);
}

bool Json::AsBool() const {
  if (const bool* value = std::get_if<bool>(&_value)) return *value;
  Expected("true or false");
}

int64_t Json::AsInt() const {
  if (const int64_t* value = std::get_if<int64_t>(&_value)) return *value;
  Expected("a whole number");
}

double Json::AsNumber() const {
  if (const double* value = std::get_if<double>(&_value)) return *value;
  // A whole number serves wherever a number is wanted, but not the other way round: AsInt refuses
  // 2.0.
  if (const int64_t* value = std::get_if<int64_t>(&_value)) return static_cast<double>(*value);
  Expected("a number");
}

const std::string& Json::AsText() const {
  if (const std::string* value = std::get_if<std::string>(&_value)) return *value;
  Expected("text");
}

const std::vector<Json>& Json::Items() const {
  if (const auto* items = std::get_if<std::vector<Json>>(&_value)) return *items;
  Expected("an array");
}
// Casting const away is allowed because this overload runs only on a Json that isn't const itself.
std::vector<Json>& Json::Items() { return const_cast<std::vector<Json>&>(std::as_const(*this).Items()); }

const std::vector<Json::Member>& Json::Members() const {
  if (const auto* members = std::get_if<std::vector<Member>>(&_value)) return *members;
  Expected("an object");
}
std::vector<Json::Member>& Json::Members() { return const_cast<std::vector<Member>&>(std::as_const(*this).Members()); }

const Json* Json::Find(std::string_view name) const {
  // Anything but an object has no members and gives null instead of an error, so callers can look
  // for optional members without asking for the kind first.
  if (const auto* members = std::get_if<std::vector<Member>>(&_value))
    for (const Member& member : *members)
      if (member.first == name) return &member.second;
  return nullptr;
}
Json* Json::Find(std::string_view name) { return const_cast<Json*>(std::as_const(*this).Find(name)); }

Json& Json::Set(std::string_view name, Json value) {
  // Null becomes an object at its first member. Other kinds find nothing and then fail in
  // Members().
  if (IsNull()) _value.emplace<std::vector<Member>>();
  if (Json* present = Find(name)) return *present = std::move(value);
  // The reference holds only until the next member is added, which can move them all.
  return Members().emplace_back(std::string(name), std::move(value)).second;
}

Json& Json::Add(Json value) {
  // Null becomes an array at its first item; any other kind but an array fails in Items().
  if (IsNull()) _value.emplace<std::vector<Json>>();
  return Items().emplace_back(std::move(value));
}

// Reading. Text may come from peers or damaged files.

class JsonParser {
 public:
  // Keeps a reference to the name of the file, which must outlive the parser. Parse makes and uses
  // the parser in one expression.
  JsonParser(std::string_view text, const std::string& file) : _text(text), _file(file) {}

  Json Document() {
    // Skips the byte order mark that some editors put before UTF-8.
    if (_text.starts_with("\xEF\xBB\xBF")) _at = 3;
    Json value = Value();
    SkipSpace();
    if (_at < _text.size()) Fail("unexpected text after the end");
    return value;
  }

 private:
  // Value, Array and Object call each other, so nesting in the text uses up the stack. The limit
  // turns an overflow into an error.
  static constexpr int MaxDepth = 200;

  [[noreturn]] void Fail(const std::string& message) const { Fail(message, _line); }
  [[noreturn]] void Fail(const std::string& message, int line) const {
    throw JsonError((_file.empty() ? "line " : _file + ":") + std::to_string(line) + ": " + message, line);
  }

  // The zero at the end matches no sign that the callers look for, so they need no test of their
  // own for the end.
  char Peek() const { return _at < _text.size() ? _text[_at] : '\0'; }

  void SkipSpace() {
    for (; _at < _text.size(); ++_at) {
      const char c = _text[_at];
      if (c == '\n')
        ++_line;
      else if (c == '/' && _text.substr(_at, 2) == "//")
        _at = std::min(_text.find('\n', _at), _text.size()) - 1;
      else if (c != ' ' && c != '\t' && c != '\r')
        return;
    }
  }

  bool Take(char c) {
    // The space stays skipped even when the sign is another one.
    SkipSpace();
    if (Peek() != c) return false;
    ++_at;
    return true;
  }

  bool TakeWord(std::string_view word) {
    if (_text.substr(_at, word.size()) != word) return false;
    _at += word.size();
    return true;
  }

  Json Value() {
    SkipSpace();
    Json json;
    // Noted after the space and before the content, so a long array carries the line of its
    // bracket.
    json._line = _line;
    const char c = Peek();
    if (c == '{')
      Object(json);
    else if (c == '[')
      Array(json);
    else if (c == '"')
      json._value = Text();
    else if (c == '-' || (c >= '0' && c <= '9'))
      Number(json);
    else if (TakeWord("true"))
      json._value = true;
    else if (TakeWord("false"))
      json._value = false;
    else if (!TakeWord("null"))
      Fail(_at < _text.size() ? "expected a value" : "the text ends too early");
    return json;
  }

  void Enter() {
    ++_at;
    if (++_depth > MaxDepth) Fail("nested too deeply");
  }

  void Array(Json& json) {
    Enter();
    auto& items = json._value.emplace<std::vector<Json>>();
    if (!Take(']')) {
      // A value must follow each comma, so "[1,]" fails.
      do items.push_back(Value());
      while (Take(','));
      if (!Take(']')) Fail("expected , or ]");
    }
    --_depth;
  }

  void Object(Json& json) {
    Enter();
    auto& members = json._value.emplace<std::vector<Json::Member>>();
    if (!Take('}')) {
      do {
        SkipSpace();
        // Also refuses a comma before the closing brace.
        if (Peek() != '"') Fail("expected the name of a member in quotes");
        std::string name = Text();
        if (!Take(':')) Fail("expected : after \"" + name + "\"");
        members.emplace_back(std::move(name), Value());
      } while (Take(','));
      if (!Take('}')) Fail("expected , or }");
    }
    RefuseDuplicates(members);
    --_depth;
  }

  void RefuseDuplicates(const std::vector<Json::Member>& members) const {
    const auto fail = [&](const Json::Member& second) {
      // Names the line of the second value, as the parser itself already stands at the end of the
      // object.
      Fail("\"" + second.first + "\" stands here twice", second.second.line());
    };
    // Up to 16 members take at most 120 comparisons and no memory. Larger objects are sorted
    // instead, so that the time doesn't grow with the square of their size.
    if (members.size() <= 16) {
      for (size_t i = 1; i < members.size(); ++i)
        for (size_t j = 0; j < i; ++j)
          if (members[i].first == members[j].first) fail(members[i]);
      return;
    }
    std::vector<const Json::Member*> sorted;
    sorted.reserve(members.size());
    for (const Json::Member& member : members) sorted.push_back(&member);
    std::sort(sorted.begin(), sorted.end(), [](const Json::Member* a, const Json::Member* b) {
      const int order = a->first.compare(b->first);
      // Equal names are ordered by address, which is their order in the text, so the later one is
      // reported.
      return order != 0 ? order < 0 : a < b;
    });
    for (size_t i = 1; i < sorted.size(); ++i)
      if (sorted[i]->first == sorted[i - 1]->first) fail(*sorted[i]);
  }

  void Digits() {
    if (Peek() < '0' || Peek() > '9') Fail("expected a digit");
    while (Peek() >= '0' && Peek() <= '9') ++_at;
  }

  void Number(Json& json) {
    const size_t start = _at;
    if (Peek() == '-') ++_at;
    const size_t first = _at;
    Digits();
    // `first` lies behind the minus, so "-01" is refused like "01", while "0" and "0.5" pass.
    if (_text[first] == '0' && _at > first + 1) Fail("a number can't start with 0");
    bool isInt = true;
    if (Peek() == '.') {
      isInt = false;
      ++_at;
      Digits();
    }
    if (Peek() == 'e' || Peek() == 'E') {
      isInt = false;
      ++_at;
      if (Peek() == '+' || Peek() == '-') ++_at;
      Digits();
    }
    const char *begin = _text.data() + start, *end = _text.data() + _at;
    int64_t whole = 0;
    // A whole number too large for 64 bits is not an error: it goes on to become a double, with
    // the precision of one.
    if (isInt && std::from_chars(begin, end, whole).ec == std::errc()) {
      json._value = whole;
      return;
    }
    json._value = ParseDouble({begin, end});
  }

  unsigned HexDigits() {
    unsigned value = 0;
    const char* begin = _text.data() + _at;
    // The length is tested first, as from_chars would read past the end. It also accepts a minus,
    // so "-123" would pass for four digits without the last test.
    if (_text.size() - _at < 4 || std::from_chars(begin, begin + 4, value, 16).ptr != begin + 4 || *begin == '-')
      Fail("expected four hexadecimal digits after \\u");
    _at += 4;
    return value;
  }

  void Escape(std::string& text) {
    const char c = Peek();
    ++_at;
    switch (c) {
      case '"':
      case '\\':
      case '/':
        text += c;
        break;
      case 'b':
        text += '\b';
        break;
      case 'f':
        text += '\f';
        break;
      case 'n':
        text += '\n';
        break;
      case 'r':
        text += '\r';
        break;
      case 't':
        text += '\t';
        break;
      case 'u': {
        char32_t character = HexDigits();
        // Characters above FFFF are written as two escapes. D83D and DE00 give 10000 + F400 + 200
        // = 1F600, all in hexadecimal.
        if (character >= 0xD800 && character <= 0xDBFF && TakeWord("\\u")) {
          const unsigned low = HexDigits();
          if (low < 0xDC00 || low > 0xDFFF) Fail("half a character after \\u");
          character = 0x10000 + ((character - 0xD800) << 10) + (low - 0xDC00);
        } else if (character >= 0xD800 && character <= 0xDFFF) {
          // Reached by a first half with no escape behind it and by a second half on its own.
          Fail("half a character after \\u");
        }
        AppendUtf8(text, character);
        break;
      }
      default:
        Fail("unknown escape in text");
    }
  }

  std::string Text() {
    ++_at;
    std::string text;
    size_t plain = _at;  // start of what is copied as it stands
    while (true) {
      if (_at >= _text.size()) Fail("text without closing quote");
      const char c = _text[_at];
      if (c == '"' || c == '\\') {
        // Plain stretches are copied in one piece, up to the next quote or backslash. After an
        // escape a new stretch begins.
        text.append(_text, plain, _at - plain);
        ++_at;
        if (c == '"') return text;
        Escape(text);
        plain = _at;
      } else if (static_cast<unsigned char>(c) < 0x20) {
        // As no line break gets through here, _line needs no counting within text.
        Fail("line break or control character in text");
      } else if (static_cast<unsigned char>(c) < 0x80) {
        ++_at;
      } else if (const size_t length = Utf8Length(_text, _at)) {
        _at += length;
      } else {
        Fail("text is not valid UTF-8");
      }
    }
  }

  std::string_view _text;
  const std::string& _file;
  size_t _at = 0;
  int _line = 1;
  int _depth = 0;
};

Json Json::Parse(std::string_view text, const std::string& file) { return JsonParser(text, file).Document(); }

Json Json::ParseFile(const std::string& file) {
  const std::optional<std::string> text = ReadWholeFile(file);
  if (!text) throw JsonError(file + ": can't be read");
  return Parse(*text, file);
}

std::optional<Json> Json::TryParse(std::string_view text) {
  try {
    // Only faults in the text become an empty answer; other exceptions pass through.
    return Parse(text);
  } catch (const JsonError&) {
    return std::nullopt;
  }
}

namespace {

void WriteText(std::string& out, std::string_view text) {
  out += '"';
  for (size_t i = 0; i < text.size();) {
    const char c = text[i];
    const size_t length = Utf8Length(text, i);
    // Text set in code needn't be valid UTF-8, unlike text that was parsed.
    if (length == 0)
      out += "\xEF\xBF\xBD";  // a cut character must not make the whole document unreadable
    else if (c == '"')
      out += "\\\"";
    else if (c == '\\')
      out += "\\\\";
    else if (c == '\n')
      out += "\\n";
    else if (c == '\r')
      out += "\\r";
    else if (c == '\t')
      out += "\\t";
    else if (static_cast<unsigned char>(c) < 0x20)
      (out += c < 0x10 ? "\\u000" : "\\u001") += "0123456789abcdef"[c % 16];
    else
      out.append(text, i, length);
    // A bad byte has the length 0 but must still be stepped over, or the loop would never end.
    // Each one gets a replacement character of its own.
    i += std::max<size_t>(length, 1);
  }
  out += '"';
}

void WriteFloat(std::string& out, double value, bool isSingle) {
  // JSON has no sign for this, so it comes back as 0. A single is written through the float
  // overload, because as a double 0.1f would show as 0.10000000149.
  if (std::isnan(value))
    out += "0.0";
  else if (std::isinf(value))
    out += value < 0 ? "-1.0e+999" : "1.0e+999";  // reads back as infinity
  else
    out += isSingle ? ExactText(static_cast<float>(value)) : ExactText(value);
}

/// `indent` is negative when everything goes on one line.
template <typename List, typename Writer>
void WriteList(std::string& out, const List& list, char open, char close, int indent, Writer writeElement) {
  out += open;
  // A negative indent is handed down unchanged, so nested lists stay on the one line too.
  const int inner = indent < 0 ? indent : indent + 2;
  const auto newLine = [&](int spaces) {
    if (spaces < 0) return;
    out += '\n';
    out.append(static_cast<size_t>(spaces), ' ');
  };
  bool isFirst = true;
  for (const auto& element : list) {
    if (!isFirst) out += ',';
    isFirst = false;
    newLine(inner);
    writeElement(element, inner);
  }
  // An empty list gets no line break and stays "[]" or "{}".
  if (!isFirst) newLine(indent);
  out += close;
}

}  // namespace

std::string Json::Write(bool indented) const {
  std::string out;
  // A lambda can't call itself by name, so it is handed itself as `self`. The return type must be
  // spelled out, since it is used before it could be deduced.
  const auto write = [&out](const auto& self, const Json& json, int indent) -> void {
    switch (json.kind()) {
      case Kind::Null:
        out += "null";
        break;
      case Kind::Bool:
        out += json.AsBool() ? "true" : "false";
        break;
      case Kind::Int:
        out += std::to_string(json.AsInt());
        break;
      case Kind::Float:
        WriteFloat(out, json.AsNumber(), json._isSingle);
        break;
      case Kind::Text:
        WriteText(out, json.AsText());
        break;
      case Kind::Array:
        WriteList(out, json.Items(), '[', ']', indent, [&](const Json& item, int inner) { self(self, item, inner); });
        break;
      case Kind::Object:
        WriteList(out, json.Members(), '{', '}', indent, [&](const Member& member, int inner) {
          WriteText(out, member.first);
          out += inner < 0 ? ":" : ": ";
          self(self, member.second, inner);
        });
        break;
    }
  };
  write(write, *this, indented ? 0 : -1);
  return out;
}

}  // namespace engine
