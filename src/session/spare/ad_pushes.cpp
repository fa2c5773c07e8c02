/*
 * Reads two kinds of advertisement pushes and emits their fields as signals directly from
 * DeliverRecord().
 */
#include "session/spare/ad_pushes.h"

#include "talk/clock.h"

namespace buzz {

void QuobiAdListenerTask::DeliverRecord(const XmlElement& iq) {
    SignalAd(QueryElement(iq).TextNamed("link"), QueryElement(iq).TextNamed("clicklink"));
}

void ShowAdListenerTask::DeliverRecord(const XmlElement& iq) {
    // Dividing by 1000.0 keeps the fraction: 1500 gives 1.5.
    const double seconds = NumberNamed(QueryElement(iq), "timeout") / 1000.0;
    SignalAd(static_cast<double>(talk_base::Time()) + seconds, QueryElement(iq).TextNamed("provider"));
}

}  // namespace buzz
