#pragma once
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <string>

/// The file of a drawing that is one colour all over. A drawing is read anew for each painting, and
/// tests run side by side: so each process has files of its own, and writes each once.
inline std::string PlainDrawingFile(const std::string& color, int width, int height) {
  static struct Files : std::set<std::string> {
    ~Files() {
      for (const std::string& file : *this) std::filesystem::remove(file);
    }
  } written;
  const std::string file = fmt::format("{}plain-{}-{}-{}x{}.svg", testing::TempDir(), getpid(), color, width, height);
  if (written.insert(file).second)
    std::ofstream(file) << fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{1}">)"
                                       R"(<rect width="{0}" height="{1}" fill="{2}"/></svg>)",
                                       width, height, color);
  return file;
}
