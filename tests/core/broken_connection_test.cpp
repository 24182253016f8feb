/*
 * Writing to a pipe without a reader must return EPIPE, so SIGPIPE must not kill the process.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <cerrno>

TEST(BrokenConnection, IsAnErrorAndNotTheEndOfTheProgram) {
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  close(ends[0]);
  EXPECT_EQ(write(ends[1], "x", 1), -1);
  EXPECT_EQ(errno, EPIPE);
  close(ends[1]);
}
