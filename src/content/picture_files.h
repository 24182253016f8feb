#pragma once
#include <string>
#include <string_view>

// Where downloaded pictures are kept, and how they go again. Addresses come from the server, so this is the
// one place that turns them into paths: an address that would lead out of the picture's own folder has none.
namespace velmora::Utils {

// The data folder followed by host and path of the address; empty when it has no place there. A "/" at the
// end of the address doesn't count, and a path made here stays what it is.
std::string GetCachePath(std::string_view url);
std::string GetTemporaryPath(std::string_view url);  // the same in the cache folder

void DeleteCachedFile(std::string_view url);  // the temporary copy if there is one, else the other
// Remembers under the preference `key` what a screen shows or has written last (an address, or the path of a
// file), and deletes the file of the one before when it differs. With `force` also when it doesn't.
void UpdateCachedUrl(const std::string& newUrl, std::string_view key, bool force);

bool IsDirectory(const std::string& path);

}  // namespace velmora::Utils
