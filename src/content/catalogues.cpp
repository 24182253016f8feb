/*
 * Converts the avatar catalogue between JSON and lists of shared parts, merges deliveries into it
 * and looks parts up. The five kinds stay in separate lists under the same names in both
 * directions, so a further kind has to be added to the constructor, json, Merge and both lookups.
 */
#include "content/catalogues.h"

namespace velmora {

namespace {

AvatarDataModel::Entries readParts(const Json& list) {
  AvatarDataModel::Entries parts;
  for (const Json& json : list.items())
    parts.push_back(std::make_shared<AvatarComponentModel>(readRecord<AvatarComponentModel>(json)));
  return parts;
}

Json writeParts(const AvatarDataModel::Entries& parts) {
  Json list = Json::array();
  for (const auto& part : parts) list.add(writeRecord(*part));
  return list;
}

}  // namespace

AvatarDataModel::AvatarDataModel(const Json& json)
    : hairs(readParts(json["hairs"])),
      specials(readParts(json["specials"])),
      eyes(readParts(json["eyes"])),
      mouths(readParts(json["mouths"])),
      faces(readParts(json["faces"])) {}

Json AvatarDataModel::json() const {
  return Json::object({{"hairs", writeParts(hairs)},
                       {"specials", writeParts(specials)},
                       {"eyes", writeParts(eyes)},
                       {"mouths", writeParts(mouths)},
                       {"faces", writeParts(faces)}});
}

// Copies pointers, so afterwards both catalogues share the delivered parts. An id is replaced only
// within its own kind.
void AvatarDataModel::Merge(const AvatarDataModel& delivered) {
  UpdateData(delivered.hairs, hairs);
  UpdateData(delivered.specials, specials);
  UpdateData(delivered.eyes, eyes);
  UpdateData(delivered.mouths, mouths);
  UpdateData(delivered.faces, faces);
}

// The list is new but its parts are the catalogue's own: changing one changes it for everybody.
AvatarDataModel::Entries AvatarDataModel::GetAllComponents() const {
  Entries all;
  for (const Entries* kind : {&hairs, &specials, &eyes, &mouths, &faces})
    all.insert(all.end(), kind->begin(), kind->end());
  return all;
}

// Searches kind by kind and takes the first match, relying on ids being unique over all kinds.
std::shared_ptr<AvatarComponentModel> AvatarDataModel::GetAvatarComponent(int id) const {
  for (const Entries* kind : {&hairs, &specials, &eyes, &mouths, &faces})
    for (const auto& part : *kind)
      if (part->id == id) return part;
  return nullptr;
}

std::vector<std::string> AvatarDataModel::GetAllUrls() const {
  std::vector<std::string> urls;
  for (const auto& part : GetAllComponents()) urls.push_back(part->url);
  return urls;
}

}  // namespace velmora
