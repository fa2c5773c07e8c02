/*
 * Keeps only the digest as the user name, not the text itself.
 */
#include "xmpp/xmpp_client_settings.h"

#include "platform/text/md5.h"

void buzz::XmppUserSettings::set_user_MD5(std::string_view text) { user = quobi::md5(text); }
