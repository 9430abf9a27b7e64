#pragma once

enum class LoadingViewType
{
    GENERIC,
    SERVER, // waiting for a reply
    UI,     // a screen loads
    DESYNC, // the battle is catching up
    INVISIBLE,
    DIMMER,
    FTE, // between steps of the tutorial
    IAP, // a purchase with real money
    BLOCKING_THROBBER,
    NO_CONNECTION,
    SLOW_CONNECTION_1,
    SLOW_CONNECTION_2,
};
