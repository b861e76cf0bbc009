#pragma once

/// The language that the search bars pair with Chinese. The numbers are stored.
enum class QueryLanguage { English, French, Japanese, Korean };
