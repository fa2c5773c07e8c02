/*
 * Fills a new TLS context with CA certificates from two PEM sources, one in memory and one
 * optional file. Both go through AddCaCertificates(), and the sum of its counts decides whether
 * CreateContext() keeps the context.
 */
#include "xmpp/ssl_context.h"

#include <openssl/err.h>
#include <openssl/pem.h>

#include <string>

#include "platform/deployment_config.h"
#include "platform/log.h"
#include "xmpp/trusted_roots.h"

namespace talk_base {

namespace {

// Counts only intermediate CA certificates: with 4, a chain of server certificate, four
// intermediates and root still passes.
constexpr int kMaxChainDepth = 4;

using BioPointer = std::unique_ptr<BIO, decltype(&BIO_free)>;

// Adds the CA certificates of a PEM file to the store. Returns how many were added.
int AddCaCertificates(X509_STORE* store, const BioPointer& pem) {
    int added = 0;
    // A file that cannot be opened gives a null BIO. The loop then does not run, and the source
    // counts as 0.
    while (X509* const certificate = pem ? PEM_read_bio_X509(pem.get(), nullptr, nullptr, nullptr) : nullptr) {
        if (X509_STORE_add_cert(store, certificate) == 1) {
            ++added;
        } else {
            quobi::Log::getInstance()->writeLog(quobi::Log::Warning, "Unable to add certificate.", "\t");
        }
        // The store holds its own reference to an added certificate, so this one is released in
        // either case.
        X509_free(certificate);
    }
    ERR_clear_error();  // OpenSSL reports the end of the file as an error.
    return added;
}

bool LoadBuiltinSSLRootCertificates(SSL_CTX* context) {
    // The context keeps ownership of the store, so it is not freed here.
    X509_STORE* const store = SSL_CTX_get_cert_store(context);
    // The length -1 makes OpenSSL measure the text itself, so kTrustedRoots must end with a null
    // character.
    int added = AddCaCertificates(store, BioPointer(BIO_new_mem_buf(kTrustedRoots, -1), BIO_free));
    const std::string extra = quobi::deploymentConfig().text("server", "extra_roots");
    if (!extra.empty()) added += AddCaCertificates(store, BioPointer(BIO_new_file(extra.c_str(), "r"), BIO_free));
    return added > 0;
}

}  // namespace

SslContext CreateContext() {
    SslContext context(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    if (!context) {
        ERR_get_error();
        return context;
    }
    if (!LoadBuiltinSSLRootCertificates(context.get())) {
        quobi::Log::getInstance()->writeLog(
            quobi::Log::Error, "SSL_CTX creation failed: Failed to load any trusted ssl root certificates.", "\t");
        context.reset();
        return context;
    }
    SSL_CTX_set_verify_depth(context.get(), kMaxChainDepth);
    SSL_CTX_set_cipher_list(context.get(), "ALL:!SHA256:!SHA384:!aPSK:!ECDSA+SHA1:!ADH:!LOW:!EXP:!MD5:!3DES");
    return context;
}

}  // namespace talk_base
