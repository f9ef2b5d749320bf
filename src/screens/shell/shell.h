#pragma once

struct GameState;
class Net;
class WindowLayer;
class Toasts;
class Popup;
class Sound;
class Quality;
class HudRoot;
class KingdomMap;
class Guide;
class Outlook;
class ChatPanel;

/// What the parts of the client share. Each of them gets it, and keeps it.
struct Shell {
    GameState& game;
    Net& net;
    WindowLayer& windows;
    Toasts& toasts;
    Popup& popup;
    Sound& sound;
    // What the player can change about his screen.
    Quality& quality;
    HudRoot& hud;
    KingdomMap& map;
    // Leads to what a window is about, and celebrates what it brings.
    Guide& guide;
    // City or map: what lies behind the windows.
    Outlook& outlook;
    ChatPanel& chat;
};
