/*
 * Collects faults and the places where objects were read, and turns the faults into sorted lines
 * without repeats. The static calls reach the report through a pointer of their own thread and do
 * nothing when it is null. Nested Reading objects stack file names, and the innermost names the
 * place.
 */
#include "engine/object/ContentReport.h"

#include <algorithm>
#include <tuple>

namespace engine {

namespace {
thread_local ContentReport* current = nullptr;
}

// One at a time on a thread: a second would push the first aside, and its end leaves none.
ContentReport::ContentReport() { current = this; }
ContentReport::~ContentReport() { current = nullptr; }
ContentReport* ContentReport::Current() { return current; }

ContentReport::Reading::Reading(const std::string& file) {
  if (current) current->_files.push_back(file);
}
ContentReport::Reading::~Reading() {
  // Must meet the report that the constructor met, so that it takes off its own file name.
  if (current) current->_files.pop_back();
}

void ContentReport::NoteOrigin(Object& object, int line) {
  if (!current) return;
  // Noting an object again makes the newer place count.
  current->_originOf[&object] = current->_origins.size();
  current->_origins.push_back({&object, {current->_files.back(), line}});
}

void ContentReport::NoteBuiltUpon(const Object& templateRoot) {
  if (current) current->_builtUpon.insert(&templateRoot);
}

const ContentReport::Place* ContentReport::FindPlace(const Object& object) const {
  const auto found = _originOf.find(&object);
  if (found == _originOf.end()) return nullptr;
  const Origin& origin = _origins[found->second];
  return origin.object ? &origin.place : nullptr;  // a dead one's address may have been taken by another
}

void ContentReport::Add(const Place& place, const std::string& fault) { _faults.emplace_back(place, fault); }

std::vector<std::string> ContentReport::Faults() const {
  auto faults = _faults;
  std::ranges::sort(faults, {}, [](const auto& one) { return std::tie(one.first.file, one.first.line, one.second); });
  std::vector<std::string> lines;
  for (const auto& [place, fault] : faults)
    lines.push_back(fmt::format("{}:{}: {}", place.file, std::max(1, place.line), fault));
  lines.erase(std::unique(lines.begin(), lines.end()), lines.end());
  return lines;
}

}  // namespace engine
