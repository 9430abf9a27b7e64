#pragma once
// The services of one login, by class.

#include <map>
#include <memory>
#include <typeindex>

namespace Tzor::Client {

class Client;
class Service;

using Services = std::map<std::type_index, std::shared_ptr<Service>>;

Services MakeServices(const std::weak_ptr<Client>& client);

} // namespace Tzor::Client
