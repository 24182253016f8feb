// What a build with sanitizers finds at the end, though no program of ours has lost it: libraries that a
// window or sound brings along keep some memory for good, and the broker's loses the message that is on its
// way when the connection breaks.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libdbus\nleak:libgallium\nleak:libGLX_mesa\nleak:libasound\nleak:libmosquitto";
}
