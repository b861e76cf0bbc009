#pragma once

#include "share/base/OAuthSharer.h"

/// What Corvane's and Tencent's micro-blogs compose alike: the topic, the title and the shortened link.
class MicroBlogSharer : public OAuthSharer {
protected:
    using OAuthSharer::OAuthSharer;

    static constexpr auto kBoundary = "0xTkQqEhGzIaNzD";

    bool prepareItem() override
    {
        if (!isLink() && (!isPicture() || item.url.isEmpty())) {
            status = isPicture() ? postOf({item.title}) : item.text;
            return true;
        }
        shortenURL([this] {
            status = postOf({item.title, item.url});
            proceed();
        });
        return false;
    }
};
