#pragma once
#include <span>

#include "server/database.h"

namespace velmora::server {

// Makes the tables that are missing, and adds to the others the columns that they have gained. One that is
// unique or part of a key has to be moved instead.
void addTables(Database& database, std::span<const char* const> statements);

// Moves what a database of an earlier version keeps elsewhere; of one that is up to date it changes nothing.
void takeOver(Database& database);

}  // namespace velmora::server
