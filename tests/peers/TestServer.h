#pragma once
// A small server on this machine, inside the test: HTTP, and WebSocket on the same port, with a certificate of its own
// when it is secure.

#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class TestServer
{
public:
    using Request = boost::beast::http::request<boost::beast::http::string_body>;
    using Response = boost::beast::http::response<boost::beast::http::string_body>;

    // Called on the server's own threads.
    struct Behaviour
    {
        std::function<std::optional<Response>(const Request&)> answer; // if it returns nothing, the client waits
        std::vector<std::string> greeting;                             // sent first over each WebSocket
        std::function<std::string(const std::string&)> reply;          // to a WebSocket message; "" sends nothing
    };

    explicit TestServer(Behaviour behaviour, bool secure = false);
    ~TestServer();

    std::string Address() const;
    int Unanswered() const; // how many clients wait for an answer that won't come

    // The file with the certificate, for clients that are to trust the server.
    static std::string CertificateFile();

    static Response Text(std::string body, unsigned status = 200);

private:
    struct Running;
    std::unique_ptr<Running> running;
};
