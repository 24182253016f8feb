#pragma once
#include <string>

namespace velmora::Utils {

// Where players of this language get help: a page, or a mail to write.
void OpenSupportLink();
// Where there is no program for it the player reads the address.
void WriteToSupport(const std::string& subject);

}  // namespace velmora::Utils
