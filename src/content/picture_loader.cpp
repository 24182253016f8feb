/*
 * Gets pictures by address into images, from a file if there is one and through a download
 * otherwise. A request enters by EnqueueImageDownload, ProcessDownloadQueue moves one at a time
 * into `current_`, and received answers everyone who waits for the same file. A filled `current_`
 * means that a download is running. Failures leave a time in `troubled_`, by which
 * ProcessDownloadQueue decides when a file's turn comes again.
 */
#include "content/picture_loader.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "content/picture_files.h"
#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "engine/tween.h"
#include "engine/wall.h"

namespace velmora {

namespace {

constexpr int kLeastHeight = 9;  // lower ones are only placeholders
// In seconds. The waits for one file run 5, 10, 20 and so on to 320, then stay at 600.
constexpr double kFirstWait = 5, kLongestWait = 600;

bool isWebAddress(const std::string& url) { return url.find("https://") != std::string::npos; }

// A picture 8 pixels high counts as none, whether it comes from a file or from the server.
TextureRef usable(TextureRef picture) {
  return picture && picture->height() >= kLeastHeight ? picture : nullptr;
}

// A file without a picture is deleted, so that it is downloaded again.
TextureRef readPicture(const std::string& file) {
  // Folders are turned away here, since what can't be read as a picture is removed below.
  if (file.empty() || !Files::exists(file) || Utils::IsDirectory(file)) return nullptr;
  TextureRef picture = usable(Textures::load(file));
  if (!picture) Files::remove(file);
  return picture;
}

void tell(const PictureLoader::AssetImageRequest& request, bool shown) {
  Wall::around("the answer to a picture", [&] { request.callback(shown); });
}

// Success is told only to a request that still has its image; one withdrawn by release ends here
// silently.
void show(const PictureLoader::AssetImageRequest& request, const TextureRef& picture) {
  if (!request.image) return;
  request.image->setTexture(picture);
  tell(request, true);
}

}  // namespace

void PictureLoader::LoadAndSetTexture(const std::string& url, Image* image, Action onDone) {
  if (showAtOnce(url, image)) {
    onDone();
  } else if (isWebAddress(url)) {
    // A failed download isn't reported to the caller: `onDone` simply doesn't run.
    EnqueueImageDownload({url, Utils::GetCachePath(url), image, [onDone](bool shown) {
                            if (shown) onDone();
                          }});
  }
}

bool PictureLoader::LoadAndSetRawTexture(const std::string& url, Image& image) {
  if (showAtOnce(url, &image)) return true;
  PrefetchImages({url});
  return false;
}

void PictureLoader::PrefetchImages(const std::vector<std::string>& urls) {
  for (const std::string& url : urls)
    if (isWebAddress(url)) EnqueueImageDownload({url, Utils::GetCachePath(url)});
}

// Withdraws the image's earlier requests before it looks for the new picture, so a late download
// can't replace what is shown now, even when this call finds nothing.
bool PictureLoader::showAtOnce(const std::string& url, Image* image) {
  if (url.empty() || !image) return false;
  release(*image);
  if (!isWebAddress(url)) {
    if (!Textures::find(url)) return false;
    image->setPicture(url);
    return true;
  }
  const TextureRef picture = readPicture(Utils::GetCachePath(url));
  if (picture) image->setTexture(picture);
  return picture != nullptr;
}

// The request itself stays, only without image and callback: its download goes on and the file is
// there for the next time.
void PictureLoader::release(const Image& image) {
  const auto withdraw = [&](AssetImageRequest& request) {
    if (request.image != &image) return;
    request.image = nullptr;
    request.callback = {};
  };
  if (current_) withdraw(*current_);
  std::ranges::for_each(downloadQueue_, withdraw);
}

bool PictureLoader::downloads(const std::string& file) const {
  const auto same = [&](const AssetImageRequest& request) { return request.file == file; };
  return (current_ && same(*current_)) || std::ranges::any_of(downloadQueue_, same);
}

void PictureLoader::EnqueueImageDownload(AssetImageRequest request) {
  if (request.file.empty() || Utils::IsDirectory(request.file)) return tell(request, false);
  // Without an image the file is all that's wanted, so one that exists or is on its way is enough.
  // A request with an image is queued even then, since received must find it to answer it.
  if (!request.image && (Files::exists(request.file) || downloads(request.file))) return;
  downloadQueue_.push_back(std::move(request));
  ProcessDownloadQueue();
}

// Can be called at any time: it does nothing while a download runs, and received calls it again at
// the end.
void PictureLoader::ProcessDownloadQueue() {
  if (current_ || downloadQueue_.empty()) return;
  const double now = Clock::sinceStart();
  const auto due = [&](const AssetImageRequest& request) {
    const auto trouble = troubled_.find(request.file);
    return trouble == troubled_.end() ? 0 : trouble->second.until;
  };
  // Whatever is due already counts as due now, and the first of equals wins, so ready requests
  // keep their order. At 100 seconds, with due times 130, 0 and 0, the second is taken; with 130
  // and 110 the loader waits 10 seconds.
  const auto next = std::ranges::min_element(
      downloadQueue_, {}, [&](const AssetImageRequest& r) { return std::max(now, due(r)); });
  if (const double wait = due(*next) - now; wait > 0) {
    Tweens::killOn(*this);  // the wait for another one, which may take longer
    return later(static_cast<float>(wait), {this, &PictureLoader::ProcessDownloadQueue});
  }
  current_ = std::move(*next);
  downloadQueue_.erase(next);
  // `self` is tested on the main thread, right before it is used, not when the reply comes in.
  HttpClient::get(current_->url, [self = Ref(this), errand = Errand()](HttpReply reply) {
    MainThread::post([self, errand, reply = std::move(reply)] {
      if (self) self->received(reply);
    });
  });
}

void PictureLoader::received(const HttpReply& reply) {
  // A copy, since the request is moved away in the next step and the name is needed to the end.
  const std::string file = current_->file;
  std::vector<AssetImageRequest> requests{std::move(*current_)};  // all who want the same
  // Emptied before any callback runs, so that a callback may ask for another picture and start its
  // download at once.
  current_.reset();
  std::erase_if(downloadQueue_, [&](AssetImageRequest& request) {
    const bool same = request.file == file;
    if (same) requests.push_back(std::move(request));
    return same;
  });

  if (const TextureRef picture = reply.code == 200 ? usable(Textures::decode(reply.body)) : nullptr) {
    troubled_.erase(file);
    try {
      // When writing fails the picture is still shown from memory; only the file is missing.
      Files::write(file, reply.body);
    } catch (const FileError& error) {
      Log::error(requests.front().complaint + std::string(error.what()));
    }
    for (const AssetImageRequest& request : requests) show(request, picture);
  } else {
    failed(reply, std::move(requests));
  }
  ProcessDownloadQueue();
}

// Without a connection nobody waits any longer, and whoever asks next finds it soon. A server that sends
// something else is asked again, after longer and longer waits.
void PictureLoader::failed(const HttpReply& reply, std::vector<AssetImageRequest> requests) {
  // A new entry has a wait of 0, which the clamp raises to 5. A lost connection sets a long wait
  // back to 5 as well.
  Trouble& trouble = troubled_[requests.front().file];
  trouble.wait = reply.code == 0 ? kFirstWait : std::clamp(trouble.wait * 2, kFirstWait, kLongestWait);
  trouble.until = Clock::sinceStart() + trouble.wait;
  if (reply.code == 0) Log::error(requests.front().complaint + reply.error);
  for (AssetImageRequest& request : requests)
    if (reply.code == 0 || !request.patient)
      tell(request, false);
    else
      downloadQueue_.push_back(std::move(request));
}

void Utils::DownloadFile(const std::string& url, bool isTemp) {
  // Not patient: an answer that is no picture ends the request instead of queueing it again.
  AssetUpdateManager::Instance().EnqueueImageDownload(
      {url, isTemp ? GetTemporaryPath(url) : GetCachePath(url), {}, {}, false, "Sprit Download Faild "});
}

// Unlike LoadAndSetTexture this also reports failure. `image` must not be null.
void Utils::LoadImage(const std::string& url, Image* image, bool isLocal, Callback<bool> onComplete) {
  auto& loader = AssetUpdateManager::Instance();
  loader.release(*image);
  const std::string file = GetCachePath(url);
  if (const TextureRef picture = readPicture(file)) {
    image->setTexture(picture);
    onComplete(true);
  } else if (isLocal && !loader.downloads(file)) {
    onComplete(false);
  } else {
    loader.EnqueueImageDownload({url, file, image, onComplete, false});
  }
}

}  // namespace velmora
