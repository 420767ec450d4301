#pragma once
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/data/Json.h"
#include "engine/object/Object.h"
#include "engine/object/Ref.h"

namespace engine {

/// While one exists, whatever reads content tells it of each fault and reads on, and says where things stood.
class ContentReport {
 public:
  struct Place {
    std::string file;
    int line = 0;
  };
  struct Origin {
    Ref<Object> object;
    Place place;
  };
  /// The file that is being read, as long as it lives.
  class Reading {
   public:
    explicit Reading(const std::string& file);
    ~Reading();
    Reading(const Reading&) = delete;
  };

  ContentReport();
  ~ContentReport();
  ContentReport(const ContentReport&) = delete;
  /// Null outside a check.
  static ContentReport* Current();

  /// Outside a check a fault ends the reading, as an error.
  template <class Function>
  static void GoOnAfterFault(Function&& read) {
    try {
      read();
    } catch (const JsonError& error) {
      if (!Current()) throw;
      Current()->Add({Current()->_files.back(), error.line}, error.what());
    }
  }
  static void NoteOrigin(Object& object, int line);
  static void NoteBuiltUpon(const Object& templateRoot);

  void Add(const Place& place, const std::string& fault);
  /// Ordered by file and line.
  std::vector<std::string> Faults() const;
  /// In the order of reading.
  const std::vector<Origin>& Origins() const { return _origins; }
  const Place* FindPlace(const Object& object) const;
  bool IsBuiltUpon(const Object& templateRoot) const { return _builtUpon.contains(&templateRoot); }

 private:
  std::vector<std::string> _files{""};
  std::vector<std::pair<Place, std::string>> _faults;
  std::vector<Origin> _origins;
  std::unordered_map<const Object*, size_t> _originOf;
  std::unordered_set<const Object*> _builtUpon;
};

}  // namespace engine
