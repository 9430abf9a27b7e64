#pragma once
// Sends small diagnostic events to the server's logs, without checking that they arrive. Most are sent only while the
// game data has a telemetry table. Lives for the whole run; main thread only.

#include "model/Telemetry.h"

#include <string>

namespace Tzor::Client {

class TelemetryManager
{
public:
    static constexpr char TELEMETRY_DEBUG_GPG[] = "DEBUG_GPG"; // the type of events about login and sign-in

    static TelemetryManager& Instance();

    // False if the game data doesn't ask for telemetry; the event is lost then.
    bool Send(const Model::AnalyticsEvent& event);
    void SendOpen(const Model::AnalyticsEvent& event); // is always sent, also before the login

    void ButtonPressed(const std::string& label);
    void ReportLowFramerate(float fps, const std::string& graphicsProfile); // once a run; the profile may be empty
    void ReportLowCPU(double delay);                                        // once a run; `delay` in seconds
    void ReportRestoreSnapshot(int tick);
    void ReportShortMana(const std::string& matchId);
    void ReportMissedCommand();
    void ReportLateCommand(int ticks);
    void ReportStartTimeDesync(const std::string& matchId, double clientTime, double serverTime); // in ms since 1970

    // For traces: which class, which method, what happened.
    void ReportDebugEvent(const std::string& eventType, const std::string& className, const std::string& method,
                          const std::string& data);

private:
    bool fpsTriggered = false;
    bool cpuTriggered = false;
};

} // namespace Tzor::Client
