#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ConnectibleType;

/// So many pieces of one kind.
struct ConnectibleStock {
  Ref<ConnectibleType> template_;
  int num = 0;

  template <class Visitor>
  void VisitFields(Visitor& visitor) {
    visitor("template", template_);
    visitor("num", num);
  }
  static constexpr const char* kStructName = "ConnectibleStock";
};

}  // namespace gearlock
