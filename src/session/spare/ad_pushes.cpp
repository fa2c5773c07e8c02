#include "session/spare/ad_pushes.h"

#include "talk/clock.h"

namespace buzz {

void QuobiAdListenerTask::Deliver(const XmlElement& iq) {
    SignalAd(Query(iq).TextNamed("link"), Query(iq).TextNamed("clicklink"));
}

void ShowAdListenerTask::Deliver(const XmlElement& iq) {
    const double seconds = NumberNamed(Query(iq), "timeout") / 1000.0;
    SignalAd(static_cast<double>(talk_base::Time()) + seconds, Query(iq).TextNamed("provider"));
}

}  // namespace buzz
