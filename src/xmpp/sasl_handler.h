#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "talk/xml_element.h"

namespace buzz {

// One method of authentication. By default it sends no credentials.
class SaslMechanism {
public:
    virtual ~SaslMechanism() = default;
    virtual std::string GetMechanismName() const = 0;
    virtual std::unique_ptr<XmlElement> StartSaslAuth();

public:  // The rest of this class is unused so far, but kept for later features.
    virtual std::unique_ptr<XmlElement> HandleSaslChallenge(const XmlElement& challenge);
    virtual void HandleSaslSuccess(const XmlElement&) {}
    virtual void HandleSaslFailure(const XmlElement&) {}
};

// Holds the credentials of a login, and creates the mechanism that sends them.
class SaslHandler {
public:
    virtual ~SaslHandler() = default;
    // Returns "" if none of the offered mechanisms can be used.
    virtual std::string ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted) = 0;
    // Returns null if the mechanism is unknown.
    virtual std::unique_ptr<SaslMechanism> CreateSaslMechanism(std::string_view name) = 0;
};

}  // namespace buzz
