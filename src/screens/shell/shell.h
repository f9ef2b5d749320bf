#pragma once

struct GameState;
class Net;
class WindowLayer;
class Toasts;
class Popup;
class Sound;

/// What the parts of the client share. Each of them gets it, and keeps it.
struct Shell {
    GameState& game;
    Net& net;
    WindowLayer& windows;
    Toasts& toasts;
    Popup& popup;
    Sound& sound;
};
