#include <csignal>

// Writing into a broken connection is an error of the one who writes, not the end of the program. Libraries
// don't all see to that. A handler, since what is ignored would be so in the programs started from here, too.
[[maybe_unused]] static const auto former = std::signal(SIGPIPE, [](int) {});
