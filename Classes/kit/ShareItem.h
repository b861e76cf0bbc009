#pragma once

#include <QImage>
#include <QString>

class KLShareMenuDelegate {
public:
    virtual ~KLShareMenuDelegate() = default;

    /// Told the class name of the chosen sharer before that starts.
    virtual void menuDidSelectedWithSharer(const QString& sharerName) {}
};

/// What a screen hands to the share menu.
struct ShareItem {
    /// The numbers are stored. `UserInfo` only logs in to a service; no target takes a `File`.
    enum class Kind { Link = 1, Text, Image, File, UserInfo };
    enum class Menu {
        /// Every target, and the system's browser.
        WebPage,
        Plain,
        /// The chat apps and Sina Weibo.
        BootAd,
    };

    Kind kind = Kind::Text;
    /// What is said about a link or a picture.
    QString title;
    QString text;
    QString url;
    QImage image;
    /// The preview of a link, or where the picture of a picture item comes from when `image` is null.
    QString imageUrl;
    /// The topic under which micro-blogs and notes file it.
    QString typeName;
    /// Title and description of a picture in a chat.
    QString cnTitle;
    QString enTitle;
    /// For a chat app: to the friends' timeline instead of a chat. The menu sets it.
    bool isTimeline = false;
    /// For Corvane's micro-blog: the picture replaces the one of the profile.
    bool profileUpdate = false;

    Menu menu = Menu::Plain;
    /// The event under which the chosen target is counted.
    QString statisName;
    /// False for what no person has asked for, which must not reach the clipboard.
    bool copiesWithoutTarget = true;
    /// Not owned. The menu closes with the screen that shares, so that screen may name itself.
    KLShareMenuDelegate* delegate = nullptr;
};
