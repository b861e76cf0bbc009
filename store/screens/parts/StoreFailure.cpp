/*
 * Turns a failed reply into words, for a whole screen or for a toast. Both switches end in a
 * default, so a kind of failure not named gets the general text.
 */
#include "store/parts/StoreFailure.h"

#include "kit/widgets/StateView.h"

using Failure = StoreReply::Failure;

void showStoreFailure(StateView& state, const StoreReply& reply, std::function<void()> retry)
{
    switch (reply.failure) {
    case Failure::NoServer:
        // The empty callback stands for no retry, because loading again can't help until an
        // address is set.
        return state.showFailure("书城需要连接服务器", "可以在“设置”里填写服务器地址\n已下载的书照常可以阅读", {});
    case Failure::Network: return state.showFailure("连接失败", "请您检查网络是否连接或重新加载", std::move(retry));
    default: return state.showFailure("内容没有加载出来", "书城暂时出了点问题，请稍后再试", std::move(retry));
    }
}

QString describeStoreFailure(const StoreReply& reply)
{
    switch (reply.failure) {
    case Failure::NoServer: return "未设置服务器，书城暂时无法访问";
    case Failure::Refused: return "这个资源暂时无法查看";
    default: return "网络异常，请稍后再试";
    }
}
