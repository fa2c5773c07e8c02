#pragma once

#include <functional>

#include "java/plugin.h"

class ProtocolGenericListener {
public:
    virtual void onActionResult(bool success, std::string latitude, std::string longitude) = 0;

protected:
    ~ProtocolGenericListener() = default;
};

// The plug-in that finds the location of the device. Its result consists of a latitude and a longitude.
class ProtocolGeneric : public engine::PluginWithListener<ProtocolGenericListener> {
public:
    static constexpr char kTag[] = "ProtocolGeneric";
    using Callback = std::function<void(bool, std::string, std::string)>;
    using PluginWithListener::PluginWithListener;

    void deliverLocation(bool success, const std::string& latitude, const std::string& longitude) const;

private:
    Callback default_location_handler_;

public:  // The rest of this class is unused so far, but kept for later features.
    // This handler receives the results as long as there is no listener.
    void setDefaultLocationHandler(Callback callback) { default_location_handler_ = std::move(callback); }
};
