#pragma once
// The ports to customer support and to the game's page in the phone's store. A desktop has neither.

#include <boost/json/object.hpp>

#include <memory>
#include <string>

namespace Krel {

class SupportDesk
{
public:
    virtual ~SupportDesk() = default;

    virtual void SetUserIdentifier(const std::string& /*id*/) {}
    virtual bool ShowFAQs(const boost::json::object& /*configuration*/) { return false; } // false: no support desk

    static std::unique_ptr<SupportDesk> Desktop() { return std::make_unique<SupportDesk>(); }
};

class AppStore
{
public:
    virtual ~AppStore() = default;

    virtual bool OpenRatingPage() { return false; } // false if there is no store

    static std::unique_ptr<AppStore> Desktop() { return std::make_unique<AppStore>(); }
};

// Shows the questions and answers of customer support, and tells the support who the player is. If there is no support
// desk, a message tells the player so.
void OpenSupport();

} // namespace Krel
