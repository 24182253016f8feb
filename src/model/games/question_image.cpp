/*
 * Takes a picture's address and checksum from JSON; without an address no download starts.
 */
#include "model/games/question_image.h"

#include "content/picture_loader.h"

namespace velmora {

QuestionImage::QuestionImage(const Json& json)
    : imageUrl(json["url"].toText("")), checkSum(json["checksum"].toText("")) {
  if (!imageUrl.empty()) Utils::DownloadFile(imageUrl, false);
}

}  // namespace velmora
