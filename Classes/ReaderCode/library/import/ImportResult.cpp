#include "books/import/ImportResult.h"

QString ImportResult::reason() const
{
    if (!error_)
        return {};
    switch (*error_) {
    case ImportError::UnsupportedType: return "不支持这种文件格式";
    case ImportError::BadName: return "这个文件名不能使用，请改名后再导入";
    case ImportError::Unreadable: return "无法读取这个文件";
    case ImportError::Damaged: return "文件已损坏，请重新下载";
    case ImportError::Unsafe: return "文件含有不安全的内容，未导入";
    case ImportError::Encrypted: return "这本书已加密，无法导入";
    case ImportError::TooLarge: return "这本书太大，无法导入";
    case ImportError::NoPages: return "这本书没有可以阅读的内容";
    case ImportError::CannotWrite: return "无法保存这本书，请检查存储空间";
    }
    return {};
}
