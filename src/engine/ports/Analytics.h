#pragma once
// Tells a third-party service what players do. A desktop sends nothing.

#include <boost/json/object.hpp>

#include <memory>
#include <string>

namespace Engine {

class Analytics
{
public:
    virtual ~Analytics() = default;

    virtual void SetUserId(const std::string& id) = 0;
    virtual void LogEvent(const std::string& name, const boost::json::object& parameters) = 0;

    static std::unique_ptr<Analytics> Desktop();
};

} // namespace Engine
