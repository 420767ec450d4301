#pragma once
#include <functional>

#include "game/core/Core.h"

namespace gearlock {

class StringsVariable;

/// What a run's last two drafts of one kind have offered.
class LatelyOffered {
 public:
  using Draw = std::function<List<std::string>(int count, const List<std::string>& options)>;

  explicit LatelyOffered(Ref<StringsVariable> ids) : _ids(std::move(ids)) {}

  void Add(const std::string& id);
  /// Draws these only when there is too little else.
  List<std::string> DrawLast(int count, const List<std::string>& options, const Draw& draw) const;

 private:
  Ref<StringsVariable> _ids;
};

}  // namespace gearlock
