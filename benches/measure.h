#pragma once
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <vector>

namespace bench {

inline double now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

inline double median(std::vector<double> all) {
  std::nth_element(all.begin(), all.begin() + all.size() / 2, all.end());
  return all[all.size() / 2];
}

struct Pair {
  double first, second;
};

// Seconds that each of the two takes, measured in turns, so that the machine's mood is the same for both.
inline Pair inTurns(int rounds, const std::function<void()>& first, const std::function<void()>& second) {
  std::vector<double> a, b;
  for (int i = 0; i < rounds; ++i) {
    const double start = now();
    first();
    const double middle = now();
    second();
    a.push_back(middle - start);
    b.push_back(now() - middle);
  }
  return {median(a), median(b)};
}

inline double cpuSeconds() {
  rusage used{};
  getrusage(RUSAGE_SELF, &used);
  auto seconds = [](timeval t) {
    return static_cast<double>(t.tv_sec) + static_cast<double>(t.tv_usec) / 1e6;
  };
  return seconds(used.ru_utime) + seconds(used.ru_stime);
}

inline double peakMegabytes() {
  rusage used{};
  getrusage(RUSAGE_SELF, &used);
  return static_cast<double>(used.ru_maxrss) / 1024;
}

inline void print(const char* name, double value, const char* unit) {
  std::printf("%-14s %.4g %s\n", name, value, unit);
}

}  // namespace bench
