#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// What is wrong with one component, asset or record. The check of the content adds file, line and class.
class ContentFaults {
 public:
  void Add(std::string fault) { _faults.push_back(std::move(fault)); }
  /// A fault unless the name is empty or something of that kind (see NameKind) has it.
  void ExpectName(std::string_view kind, std::string_view name);
  void ExpectText(std::string_view id) { ExpectName("text", id); }
  void ExpectSound(std::string_view id) { ExpectName("sound", id); }

  const std::vector<std::string>& All() const { return _faults; }

 private:
  std::vector<std::string> _faults;
};

/// A static one says how to tell whether a name of its kind exists.
struct NameKind {
  NameKind(std::string_view kind, bool (*exists)(std::string_view name)) : kind(kind), exists(exists), next(first) {
    first = this;
  }
  std::string_view kind;
  bool (*exists)(std::string_view name);
  NameKind* next;
  static inline NameKind* first = nullptr;
};

}  // namespace engine
