/*
 * Checks which addresses openOutside accepts, first with a recording opener in place of the real
 * one, then with the usual opener and small scripts that play the desktop's programs.
 */
#include "platform/links.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "core/files.h"
#include "temporary_folder.h"
#include "variable.h"

namespace velmora {
namespace {

TEST(Links, OpensAddressesAndNothingElse) {
  std::vector<std::string> opened;
  auto before = std::exchange(Links::opener, [&opened](const std::string& address) {
    opened.push_back(address);
    return true;
  });
  // The quotes, brackets and dollar sign must reach the opener unchanged.
  const std::vector<std::string> good = {"https://velmora.example/?a=$(id)&b=';",
                                         "mailto:a@b.example?subject=x", "sms:?body=x"};
  for (const auto& address : good) EXPECT_TRUE(Links::openOutside(address)) << address;
  for (auto address : {"", "file:///etc/passwd", "FILE:/x", "/etc/passwd", "--help", "-x:y",
                       "www.velmora.example", "a b:c", ":"})
    EXPECT_FALSE(Links::openOutside(address)) << address;
  EXPECT_EQ(opened, good);
  Links::opener = before;
}

// The desktop itself takes any address.
TEST(Links, ALetterNeedsAProgramThatWritesIt) {
  TemporaryFolder tools;
  const auto tool = [&](const char* name, const std::string& does) {
    const std::string path = tools / name;
    Files::write(path, "#!/bin/sh\n" + does + "\n");
    std::filesystem::permissions(path, std::filesystem::perms::owner_all);
  };
  // The folder comes first in PATH, so the scripts are found before the desktop's own programs of
  // the same name.
  const Variable path("PATH", tools.path().string() + ":" + std::getenv("PATH"));
  tool("xdg-open", "exit 0");
  for (const bool found : {false, true}) {
    // An empty answer from xdg-mime means that no program writes letters. The letter is then
    // refused although xdg-open would report success, while a web address still opens.
    tool("xdg-mime", found ? "echo letters.desktop" : "");
    for (auto letter : {"mailto:a@b.example", "sms:?body=x"})
      EXPECT_EQ(Links::openOutside(letter), found) << letter;
    EXPECT_TRUE(Links::openOutside("https://velmora.example/"));
  }
}

}  // namespace
}  // namespace velmora
