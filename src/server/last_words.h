#pragma once

/// From now on the log tells which signal has killed this program, and where. It still dies of it.
void tell_last_words();
