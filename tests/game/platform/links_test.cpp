#include <gtest/gtest.h>

#include "platform/links.h"

namespace velmora {
namespace {

TEST(Links, OpensAddressesAndNothingElse) {
  std::vector<std::string> opened;
  auto before = std::exchange(Links::opener, [&opened](const std::string& address) {
    opened.push_back(address);
    return true;
  });
  const std::vector<std::string> good = {"https://velmora.example/?a=$(id)&b=';",
                                         "mailto:a@b.example?subject=x", "sms:?body=x"};
  for (const auto& address : good) EXPECT_TRUE(Links::open(address)) << address;
  for (auto address : {"", "file:///etc/passwd", "FILE:/x", "/etc/passwd", "--help", "-x:y",
                       "www.velmora.example", "a b:c", ":"})
    EXPECT_FALSE(Links::open(address)) << address;
  EXPECT_EQ(opened, good);
  Links::opener = before;
}

}  // namespace
}  // namespace velmora
