#pragma once

namespace velmora::LocalDataLoader {

// Stores the content catalogues that come with the program, in place of those that are there, and their
// version with them.
void LoadAll();

}  // namespace velmora::LocalDataLoader
