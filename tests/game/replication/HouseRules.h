#pragma once
#include <map>

#include "tests/support/TestSession.h"

namespace gearlock {

/// What holds on the floor of a battle, whatever its crew does, and on every device. What is on its way may break a
/// rule for a moment.
class HouseRules {
 public:
  /// Four times a second. The first device is the host's.
  void Check(TestSession& room, int devices);
  /// All that has been wrong for three seconds or longer. Empty if nothing was.
  std::string Broken() const;

 private:
  std::map<std::string, int> _lasting;  // checks in a row
  std::map<std::string, int> _broken;   // the longest
};

}  // namespace gearlock
