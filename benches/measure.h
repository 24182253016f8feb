#pragma once
#include <sys/resource.h>
#include <time.h>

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

// What this thread has had of the processor. On a machine that others use too, the time on the wall is mostly
// theirs.
inline double ownSeconds() {
  timespec used{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) / 1e9;
}

// How many times as long the first takes, measured in turns, so that the machine's mood is the same for both.
inline double ratio(int rounds, const std::function<void()>& first, const std::function<void()>& second,
                    double (*clock)() = ownSeconds) {
  std::vector<double> ratios;
  for (int i = 0; i < rounds; ++i) {
    const double start = clock();
    first();
    const double middle = clock();
    second();
    ratios.push_back((middle - start) / (clock() - middle));
  }
  return median(ratios);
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
