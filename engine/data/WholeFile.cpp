#include "engine/data/WholeFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

/// Every start reads a thousand files: a stream for each would take longer than their text.
std::optional<std::string> ReadWholeFile(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return std::nullopt;
  struct stat about {};
  fstat(file, &about);
  std::string bytes(static_cast<size_t>(about.st_size) + 1, '\0');  // pipes tell no size
  size_t length = 0;
  for (ssize_t more; (more = read(file, bytes.data() + length, bytes.size() - length)) > 0;) {
    length += static_cast<size_t>(more);
    if (length == bytes.size()) bytes.resize(2 * length);
  }
  close(file);
  bytes.resize(length);
  return bytes;
}

}  // namespace engine
