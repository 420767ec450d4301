#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Changes nothing, and must not: ordinary saves are plain JSON that never passes through here.
class StringCipher {
 public:
  static std::string Encrypt(std::string plainText) { return plainText; }
  static std::string Decrypt(std::string cipherText) { return cipherText; }
};

}  // namespace gearlock
