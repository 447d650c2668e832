#pragma once
#include <memory>
#include <string>

#include "platform/injection/Container.h"
#include "platform/tasks/Task.h"

namespace zarn {

class DataFields;

/// Translates what players write.
class ITextTranslator {
 public:
    virtual ~ITextTranslator() = default;

    /// From whatever language it is in. There is one attempt; a failure throws.
    virtual Task<std::string> TranslateTextAsync(std::string languageCode, std::string textToTranslate,
                                                 CancellationToken token) = 0;
};

struct TextTranslatorConfig {
    static constexpr const char* NAME = "Settings/TextTranslatorConfig";

    /// The scheme and the host.
    std::string Endpoint;

    void DataParts(DataFields& data);
};

class GoogleTextTranslator final : public ITextTranslator {
 public:
    using Interfaces = Types<ITextTranslator>;

    /// Of servers that translate themselves; it goes before the setting.
    static inline std::string EndpointOfServers;

    explicit GoogleTextTranslator(std::shared_ptr<TextTranslatorConfig> config)
        : m_config(std::move(config)) {}

    Task<std::string> TranslateTextAsync(std::string languageCode, std::string textToTranslate,
                                         CancellationToken token) override;

 private:
    const std::shared_ptr<TextTranslatorConfig> m_config;
};

}  // namespace zarn
