#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "talk/xml_element.h"

namespace buzz {

// One way to prove who logs in. The defaults are those of a mechanism without anything to say.
class SaslMechanism {
public:
    virtual ~SaslMechanism() = default;
    virtual std::string GetMechanismName() const = 0;
    virtual std::unique_ptr<XmlElement> StartSaslAuth();

public:  // Spare: nothing calls these.
    virtual std::unique_ptr<XmlElement> HandleSaslChallenge(const XmlElement& challenge);
    virtual void HandleSaslSuccess(const XmlElement&) {}
    virtual void HandleSaslFailure(const XmlElement&) {}
};

// Knows the credentials of a login, and which mechanisms can carry them.
class SaslHandler {
public:
    virtual ~SaslHandler() = default;
    // "" when none of the offered ones will do.
    virtual std::string ChooseBestSaslMechanism(const std::vector<std::string>& offered, bool encrypted) = 0;
    // Null for a mechanism that it does not know.
    virtual std::unique_ptr<SaslMechanism> CreateSaslMechanism(std::string_view name) = 0;
};

}  // namespace buzz
