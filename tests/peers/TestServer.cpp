/*
 * Runs a real server on a loopback port: one thread accepts connections, and each connection gets
 * a thread of its own. That thread makes the TLS handshake if there is a certificate, then answers
 * HTTP requests through the test's callbacks until the client upgrades to WebSocket, where it
 * sends the greeting and replies to messages. The threads block in synchronous calls, so the
 * server ends by shutting the sockets down from outside and then joining the threads.
 */
#include "TestServer.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <openssl/x509v3.h>

#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <list>
#include <mutex>
#include <thread>

struct TestServer::Running
{
    using tcp = boost::asio::ip::tcp;

    // Only the connection's own thread uses the socket, and may close it at any time. So other threads end the
    // connection through `handle`, a duplicate of the socket's.
    struct Connection
    {
        // Both descriptors refer to one socket, so a shutdown through `handle` also wakes a read
        // that blocks on `socket`. The duplicate stays open until this object is destroyed, so its
        // number can't come to mean another file after the owner closes `socket`.
        explicit Connection(tcp::socket accepted) : socket(std::move(accepted)), handle(::dup(socket.native_handle()))
        {
        }
        ~Connection() { ::close(handle); }
        void End() const { ::shutdown(handle, SHUT_RDWR); }

        tcp::socket socket;
        const int handle;
    };

    // Port 0 lets the system choose a free port. The thread starts in the body, when all members
    // exist, and after the certificate is made, because the connection threads read `tls` without
    // a lock.
    Running(Behaviour behaviour, bool secure)
        : behaviour(std::move(behaviour)), acceptor(context, tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0))
    {
        if (secure)
            MakeCertificate();
        accepting = std::thread([this] { Accept(); });
    }

    // The order matters. Shutting the listening socket down makes the blocked accept fail, and
    // once that thread is joined nothing can add a connection or a thread. Only then does ending
    // every connection reach them all, so that the last joins return.
    ~Running()
    {
        ::shutdown(acceptor.native_handle(), SHUT_RDWR);
        accepting.join();
        {
            std::lock_guard lock(mutex);
            for (const Connection& connection : connections)
                connection.End();
        }
        for (std::thread& thread : threads)
            thread.join();
    }

    void Accept()
    {
        boost::system::error_code error;
        while (!error) {
            tcp::socket socket = acceptor.accept(error);
            if (error)
                return;
            socket.set_option(tcp::no_delay(true));
            std::lock_guard lock(mutex);
            // A list keeps its elements in place as it grows, so the reference that the new thread
            // holds stays valid. Entries stay until the server is destroyed.
            Connection& connection = connections.emplace_back(std::move(socket));
            threads.emplace_back([this, &connection] { Serve(connection); });
        }
    }

    void Serve(Connection& connection)
    {
        tcp::socket& socket = connection.socket;
        try {
            if (!tls)
                return Talk(socket);
            boost::asio::ssl::stream<tcp::socket&> secure(socket, *tls);
            secure.handshake(secure.server);
            Talk(secure);
        } catch (const boost::system::system_error&) {
            // The client has gone.
        }
        // The socket object lives on in the list, so it is this shutdown, not a destructor, that
        // tells the client the connection is over.
        connection.End();
    }

    // Works on a plain socket and on a TLS stream alike. The loop has no exit for a client that
    // leaves: the read throws then, and `Serve` catches it.
    template <class Stream> void Talk(Stream& stream)
    {
        // Shared by all requests of the connection, since a read may take in bytes of the next
        // request, which must not be lost.
        boost::beast::flat_buffer buffer;
        while (true) {
            Request request;
            boost::beast::http::read(stream, buffer, request);
            if (boost::beast::websocket::is_upgrade(request))
                return Chat(stream, request);
            auto response = behaviour.answer(request);
            if (!response) {
                char byte;
                boost::system::error_code end;
                ++unanswered;
                // With an error code the read doesn't throw when the client leaves, so the count
                // is always taken down again.
                stream.read_some(boost::asio::buffer(&byte, 1), end); // until the client gives up
                --unanswered;
                return;
            }
            // Sets the content length from the body; without it the client couldn't tell where the
            // response ends on a connection that stays open.
            response->prepare_payload();
            boost::beast::http::write(stream, *response);
        }
    }

    template <class Stream> void Chat(Stream& stream, const Request& request)
    {
        boost::beast::websocket::stream<Stream&> socket(stream);
        // The upgrade request has already been read from the stream, so it is handed over here
        // instead of being read again.
        socket.accept(request);
        for (const std::string& message : behaviour.greeting)
            socket.write(boost::asio::buffer(message));
        while (true) {
            // A new buffer for each message, because a read appends to what the buffer holds.
            boost::beast::flat_buffer buffer;
            socket.read(buffer);
            if (const auto reply = behaviour.reply(boost::beast::buffers_to_string(buffer.data())); !reply.empty())
                socket.write(boost::asio::buffer(reply));
        }
    }

    // Makes a self-signed certificate: subject and issuer are the same name, and it is signed with
    // its own key. It is valid from an hour ago until an hour from now, and is written to the file
    // that clients are to trust.
    void MakeCertificate()
    {
        EVP_PKEY* key = EVP_EC_gen("P-256");
        X509* certificate = X509_new();
        // Versions count from zero, so 2 means version 3, the one that allows extensions.
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, key);
        X509_NAME* name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        // Clients compare the host name with this entry, so it must match the host in `Address`.
        X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
        X509_add_ext(certificate, names, -1);
        X509_sign(certificate, key, EVP_sha256());

        tls.emplace(boost::asio::ssl::context::tls_server);
        SSL_CTX_use_certificate(tls->native_handle(), certificate);
        SSL_CTX_use_PrivateKey(tls->native_handle(), key);
        std::FILE* file = std::fopen(CertificateFile().c_str(), "w");
        PEM_write_X509(file, certificate);
        std::fclose(file);

        // The TLS context holds its own references to the certificate and the key, and the
        // certificate has its own copy of the extension, so all three can be released.
        X509_EXTENSION_free(names);
        X509_free(certificate);
        EVP_PKEY_free(key);
    }

    const Behaviour behaviour;
    // Has a value exactly when the server is secure, which `Serve` and `Address` go by.
    std::optional<boost::asio::ssl::context> tls;
    boost::asio::io_context context;
    tcp::acceptor acceptor;
    std::thread accepting;
    std::mutex mutex;
    std::list<Connection> connections; // guarded by mutex
    std::atomic<int> unanswered = 0;
    std::list<std::thread> threads; // only the accepting thread uses them, until it ends
};

TestServer::TestServer(Behaviour behaviour, bool secure)
    : running(std::make_unique<Running>(std::move(behaviour), secure))
{
}

// Defined here because destroying the pointer needs the complete type `Running`.
TestServer::~TestServer() = default;

std::string TestServer::Address() const
{
    return (running->tls ? "https://localhost:" : "http://localhost:") +
           std::to_string(running->acceptor.local_endpoint().port());
}

// The process id keeps test programs that run at once apart. Secure servers within one process
// share the file, and the latest one overwrites it.
std::string TestServer::CertificateFile()
{
    return "/tmp/test-certificate-" + std::to_string(::getpid()) + ".pem";
}

int TestServer::Unanswered() const
{
    return running->unanswered;
}

TestServer::Response TestServer::Text(std::string body, unsigned status)
{
    // 11 stands for HTTP/1.1.
    Response response(static_cast<boost::beast::http::status>(status), 11);
    response.body() = std::move(body);
    return response;
}
