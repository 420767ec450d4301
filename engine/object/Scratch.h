#pragma once
#include <utility>
#include <vector>

namespace engine {

/// A list that is needed for a moment, again and again: its memory waits for the next one of its kind.
template <class T>
class Scratch : public std::vector<T> {
 public:
  Scratch() {
    if (Spare().empty()) return;
    this->swap(Spare().back());
    Spare().pop_back();
  }
  template <class Range>
  explicit Scratch(const Range& items) : Scratch() {
    this->assign(items.begin(), items.end());
  }
  Scratch(Scratch&& other) noexcept : std::vector<T>(std::move(other)) {}
  Scratch& operator=(Scratch&&) = delete;
  ~Scratch() {
    if (this->capacity() == 0) return;
    this->clear();
    Spare().push_back(std::move(*this));
  }

 private:
  static std::vector<std::vector<T>>& Spare() {
    thread_local std::vector<std::vector<T>> spare;
    return spare;
  }
};

}  // namespace engine
