#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Saved texts pass through here on their way to the store and back. Saves are plain JSON: nothing is changed.
class StringCipher {
 public:
  static std::string Encrypt(std::string plainText) { return plainText; }
  static std::string Decrypt(std::string cipherText) { return cipherText; }
};

}  // namespace gearlock
