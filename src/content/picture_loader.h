#pragma once
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/image.h"
#include "net/http_client.h"

namespace velmora {

// Puts pictures by their address into images. One with "https://" lies on a web server: it is downloaded
// once, into a file, and shown from there. Any other names a picture that comes with the game. What can't be
// had leaves the image as it was, and `onDone` runs only after the image has got its picture. Downloads go on
// in the background, one after another.
class PictureLoader : public Component {
 public:
  // Now, or as soon as it has been downloaded; without an image it is only downloaded. The latest call for an
  // image counts, whatever arrives first.
  void LoadAndSetTexture(const std::string& url, Image* image, Action onDone = {});
  // Now or not at all: false for what isn't here yet. It is downloaded for the next time.
  bool LoadAndSetRawTexture(const std::string& url, Image& image);
  void PrefetchImages(const std::vector<std::string>& urls);

  struct AssetImageRequest {
    std::string url, file;
    Ref<Image> image;
    Callback<bool> callback;  // whether the image shows the picture
    bool patient = true;      // waits on when the server sends something that is no picture
    const char* complaint = "Sprite Download Failed ";  // begins its line in the log
  };
  void EnqueueImageDownload(AssetImageRequest request);
  void release(const Image& image);  // what was asked for it before doesn't count any more
  bool downloads(const std::string& file) const;

 private:
  struct Trouble {
    double wait = 0;   // seconds
    double until = 0;  // when the server may be asked again
  };

  bool showAtOnce(const std::string& url, Image* image);
  void ProcessDownloadQueue();
  void received(const HttpReply& reply);
  void failed(const HttpReply& reply, std::vector<AssetImageRequest> requests);

  std::deque<AssetImageRequest> downloadQueue_;
  std::optional<AssetImageRequest> current_;
  std::map<std::string, Trouble> troubled_;  // by file
};

namespace Utils {

// Downloads a picture for later, unless it is here already.
void DownloadFile(const std::string& url, bool isTemp);
// Shows a downloaded picture and says whether that was possible. The address may also be the path of its
// file. One that is on its way is waited for; one that nobody has asked for is downloaded unless it has to be
// local.
void LoadImage(const std::string& url, Image* image, bool isLocal, Callback<bool> onComplete = {});

}  // namespace Utils
}  // namespace velmora
