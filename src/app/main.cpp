#include <cstdio>
#include <cstring>

#include "engine/preview.h"

int main(int count, char** words) {
  if (count >= 3 && std::strcmp(words[1], "--preview") == 0)
    return velmora::preview(words[2], count >= 5 && std::strcmp(words[3], "--png") == 0 ? words[4] : "");
  std::fprintf(stderr, "velmora --preview FILE [--png OUT]\n");
  return 2;
}
