// Graphics drivers are unloaded at the end of a program, and then what they still hold looks like a leak of
// ours. Test programs therefore keep every library loaded.
extern "C" int dlclose(void*) { return 0; }
