/*
 * Derives the speaker's label and the sound's address from a recording, and plays it.
 */
#include "pronounce/world/KLPronounceData.h"

#include "core/Percent.h"
#include "lookup/DictServer.h"
#include "pronounce/WebMp3Player.h"
#include "settings/Servers.h"

QString KLPronounceData::sexName() const
{
    return sex == "f" ? "女" : "男";
}

QUrl KLPronounceData::pronounceUrl() const
{
    return Servers::url(Server::Dictionary, "/mvoice?method=getVoice&id=" + Percent::encode(voiceId));
}

void KLPronounceData::pronounceSelf(Owner owner) const
{
    // The common parameters are added here and not in pronounceUrl(), so a shared address goes out
    // without them.
    WebMp3Player::sharedInstance().play(owner, DictServer::withCommonParameters(pronounceUrl()));
}
