#pragma once

#include "testapp/AppTest.h"

class TextView;
class WebView;

/// The whole app, on its translation tab.
class TranslationTab : public OnlineAppTest {
protected:
    static inline const QString kPath = "/translate";
    static inline const QString kNoResult = "网络不给力，无法为您翻译。";
    static inline const QString kGuide = "下载离线翻译包，不用联网也能轻松翻译";

    void openTab();
    void choosePair(const QString& label);
    /// Replaces the text of the box by pasting, and asks for its translation.
    void translate(const QString& text);
    /// From now on the server answers every text with this content of one "tgt" element.
    void answerWith(const QString& xml);

    static TextView& box();
    /// Evaluates a script beside the frontmost page, once that has loaded.
    static QJsonValue askPage(const QString& script);
    /// Waits until the frontmost page says something with `part` in it, and answers all that it says.
    static QString pageSaying(const QString& part);
    static void waitForPicture();
    static void tapLink(const QString& text);

    /// "pair|text=translation", newest first.
    static QStringList history();
    /// How often the usage statistics were told a name, with a value if one is given.
    int logged(const QString& name, const QString& value = {});
};
