#pragma once
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

/// A limit that a benchmark must keep. Most are ratios within one run, because machines differ.
struct Bar {
  /// `measured` and `against` name benchmarks, or counters that they report. Without `against` the value itself counts.
  Bar(std::string what, std::string measured, std::string against, double atMost)
      : what(std::move(what)), measured(std::move(measured)), against(std::move(against)), atMost(atMost) {
    All().push_back(this);
  }
  static std::vector<const Bar*>& All() {
    static std::vector<const Bar*> all;
    return all;
  }

  std::string what, measured, against;
  double atMost;
};
