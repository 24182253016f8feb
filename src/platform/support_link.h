#pragma once

namespace velmora::Utils {

// Where players of this language get help: a page, or a mail to write.
void OpenSupportLink();

}  // namespace velmora::Utils
