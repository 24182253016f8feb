#pragma once
#include "server/database.h"

namespace velmora::server {

// New tables and columns come by themselves. This moves what a database of an earlier version keeps
// elsewhere; of one that is up to date it changes nothing.
void takeOver(Database& database);

}  // namespace velmora::server
