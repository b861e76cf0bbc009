#include "standin/StandIn.h"
#include "standin/protocols/AdService.h"
#include "standin/protocols/CoinService.h"
#include "standin/protocols/CommentService.h"
#include "standin/protocols/DictionaryService.h"
#include "standin/protocols/EventLog.h"
#include "standin/protocols/FeedService.h"
#include "standin/protocols/LoginService.h"
#include "standin/protocols/MessageService.h"
#include "standin/protocols/MobileSiteService.h"
#include "standin/protocols/PackService.h"
#include "standin/protocols/PeerService.h"
#include "standin/protocols/PodcastService.h"
#include "standin/protocols/ReaderPageService.h"
#include "standin/protocols/RecordingService.h"
#include "standin/protocols/SharingService.h"
#include "standin/protocols/ShopSearchService.h"
#include "standin/protocols/SpeechService.h"
#include "standin/protocols/StoreService.h"
#include "standin/protocols/TranslationService.h"
#include "standin/protocols/WordBookService.h"

void standin::addProtocols(StandIn& server)
{
    server.add<DictionaryService>();
    server.add<SpeechService>();
    server.add<RecordingService>();
    server.add<PackService>();
    server.add<TranslationService>();
    server.add<FeedService>();
    server.add<EventLog>();
    server.add<AdService>();
    server.add<MobileSiteService>();
    server.add<MessageService>();
    server.add<LoginService>();
    server.add<SharingService>();
    server.add<PeerService>();
    server.add<WordBookService>();
    server.add<ReaderPageService>();
    server.add<StoreService>();
    server.add<ShopSearchService>();
    server.add<CommentService>();
    server.add<PodcastService>();
    server.add<CoinService>();
}
