#pragma once
#include <gtest/gtest.h>

#include <random>

// For tests that feed damaged input: the same in every run, unless --gtest_random_seed asks for others.
inline std::mt19937 randomNumbers() { return std::mt19937(GTEST_FLAG_GET(random_seed)); }
