/*
 * Ties a notification of the server to a plain function and the services it needs. OnNews turns
 * the handler into a std::function, from whose signature BindNews deduces the message and service
 * types. The container then builds a NewsHandler with the resolved services, and nothing is
 * subscribed until its Initialize is called.
 */
#pragma once
#include <tuple>

#include "client/net/messages/IServerMessagesService.h"
#include "core/tasks/Disposable.h"
#include "platform/injection/Container.h"

namespace zarn::net {

namespace detail {

template <class News, class... Services>
class NewsHandler final : public IInitializable, public DisposableWithCts {
 public:
    using Handler = std::function<void(News&, Services&...)>;

    NewsHandler(Handler handler, std::shared_ptr<IServerMessagesService> messages,
                std::shared_ptr<Services>... services)
        : m_handler(std::move(handler)),
          m_messages(std::move(messages)),
          m_services(std::move(services)...) {}

    void Initialize() override {
        // The callback captures this object, so the subscription is tied to its token and must not
        // outlive it.
        m_messages->Subscribe<News>(
            [this](News& news) {
                std::apply([&](const auto&... services) { m_handler(news, *services...); }, m_services);
            },
            Cts.Token());
    }

 private:
    const Handler m_handler;
    const std::shared_ptr<IServerMessagesService> m_messages;
    // Shared ownership keeps the services alive for as long as the handler may be called.
    const std::tuple<std::shared_ptr<Services>...> m_services;
};

template <class News, class... Services>
void BindNews(Container& scene, std::function<void(News&, Services&...)> handler) {
    using Bound = NewsHandler<News, Services...>;
    scene.BindInterfacesTo<Bound>().FromMethod([handler = std::move(handler)](Container& container) {
        return std::make_shared<Bound>(handler, container.Resolve<IServerMessagesService>(),
                                       container.Resolve<std::remove_const_t<Services>>()...);
    });
}

}  // namespace detail

/// For a feature's installer: what the scene does with a notification of the server. The handler gets it, and
/// the services that it names behind it:
///
///     OnNews(scene, [](SetAccountFeatures& news, PersistentFeaturePacksRepository& packs) {
///         packs.SetData(news.EnabledFeatures);
///     });
template <class Handler>
void OnNews(Container& scene, Handler handler) {
    // The signature must be unambiguous: a generic lambda or an overloaded call operator cannot be
    // deduced here.
    detail::BindNews(scene, std::function(std::move(handler)));
}

}  // namespace zarn::net
