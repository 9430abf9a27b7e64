#pragma once
// The switches of the whole process. Start-up (app/startup/BootSequence.h) and the developers' start menu set them, and
// any code may read them. Main thread only.

#include <string>

struct Setup
{
    // True while the game runs after its normal start-up, false in tools and many tests. Effects, camera, audio and the
    // level table do their full work only if it is true.
    static inline bool fromMenu = false;

    static inline bool FTEEnabled = false;    // the tutorial, and the locks on features and tabs
    static inline bool menuFlow = false;      // leaving a battle leads to the menu, through the loading screen
    static inline bool ReconnectMatch = true; // after a restart, return to a match that still runs

    // The ways in which developers start the game.
    static inline bool OfflineMode = false;         // without a login; never reaches the menu
    static inline bool LoadPrototypeOnStart = true; // the title screen logs in by itself, as in a normal start
    static inline bool LoadKrel = false;
    static inline bool LoadQuickStart = false;
    static inline bool LoadAutomation = false;
    static inline bool LoadBattleSim = false;

    static inline bool ForceHTTP = false;     // no socket
    static inline bool ForceSocketIO = false; // no login before the socket is open
    static inline std::string DebugLocale;    // replaces the device's language
    static inline bool ShowAllQuests = false; // shows quests whatever their prerequisites are
    static inline bool ServerDebugSlowAndErrorsEnabled = false;

    // These three belong to the start menu's choice of a server.
    static inline bool inactiveEnvironment = false;
    static inline bool isPointingToGreenEnv = false;
    static inline bool fromSelector = false;

    static bool ShouldCallServer() { return !OfflineMode && !LoadQuickStart && !LoadAutomation && !LoadKrel; }
};
