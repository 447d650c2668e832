#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "client/app/config/remote/ClientRemoteParamItem.h"
#include "platform/injection/Lifecycle.h"
#include "platform/reactive/SharedEvent.h"

namespace zarn {

/// The parameters that the client reads; the server names them as they stand here.
ENUM(ClientRemoteParameters, BattleLogic_NumberMarkersOfSameType, BattleLogic_DisplayNicknamesOnMarker,
     BattleLogic_MarkerLifeTime, Mission_ShowCampaignSlideShow, Matching_UseBackgroundMatching,
     OffersSystem_SkipOfferWindows, BattlePass_CollectAllNewLogic, Profile_UseProfileScreen,
     Profile_UseNewProfileWindow, AssetCatalog_Configuration)

/// Named values with which the server tunes the client. They come with the login; until then those of the
/// last run hold. Any thread may read and subscribe.
class ClientRemoteParams : public IInitializable {
 public:
    static constexpr const char* ClientRemoteParamsSavedData = "ClientRemoteParamsSavedData";

    using Item = std::shared_ptr<const ClientRemoteParamItem>;
    /// The item is null when there is no such parameter any more.
    using OnParameterChangedDelegate =
        std::function<void(const std::string& paramName, const Item& paramItem)>;

    /// A text, or a member of an enum.
    struct Name : std::string {
        using std::string::string;
        Name(std::string name) : std::string(std::move(name)) {}
        Name(NamedEnum auto member) : std::string(EnumText(member)) {}
    };

    void Initialize() override;
    /// Replaces all parameters by those of {"parameter_list": [...]}, and keeps them. An empty text changes
    /// nothing. Main thread only.
    void SetParams(std::string_view jsonStrData);

    /// The listener is called whenever parameters are set, changed or not. The subscription must end first.
    Subscription Subscribe(const Name& name, OnParameterChangedDelegate listener,
                           bool isInvokeAfterSubscribe);

    Item GetParameter(const Name& name) const;

    // A parameter of another kind throws HVException.

    bool GetValueBool(const Name& name, bool defaultValue) const { return Get(name, defaultValue); }
    std::uint8_t GetValueByte(const Name& name, std::uint8_t defaultValue) const {
        return Get(name, defaultValue);
    }
    int GetValueInt(const Name& name, int defaultValue) const { return Get(name, defaultValue); }
    std::int64_t GetValueLong(const Name& name, std::int64_t defaultValue) const {
        return Get(name, defaultValue);
    }
    float GetValueFloat(const Name& name, float defaultValue) const { return Get(name, defaultValue); }
    double GetValueDouble(const Name& name, double defaultValue) const { return Get(name, defaultValue); }
    Text GetValueString(const Name& name, Text defaultValue) const {
        return Get(name, std::move(defaultValue));
    }

    template <class T>
    std::shared_ptr<const T> GetValueObject(const Name& name) const {
        const Item item = GetParameter(name);
        return item ? item->GetValueObject<T>() : nullptr;
    }
    template <class T>
    std::optional<std::vector<T>> GetValueList(const Name& name) const {
        const Item item = GetParameter(name);
        return item ? item->GetValueList<T>() : std::nullopt;
    }
    template <class T>
    std::optional<std::map<std::string, T>> GetValueDictionaryWithType(const Name& name) const {
        const Item item = GetParameter(name);
        return item ? item->GetValueDictionaryWithType<T>() : std::nullopt;
    }
    std::shared_ptr<const JSON> GetValueDictionary(const Name& name) const;

 private:
    using Listeners = SharedEvent<const std::string&, const Item&>;

    template <class T>
    T Get(const Name& name, T defaultValue) const {
        const Item item = GetParameter(name);
        return item ? item->GetValue<T>() : defaultValue;
    }
    void ParseParams(std::string_view jsonStrData, bool isFromSavedData);
    void InvokeSubscribed(const std::string& name, const Item& item);
    Listeners& ListenersOf(const std::string& name);

    mutable std::mutex m_lock;
    std::vector<Item> m_params;  // few, in the order of the list
    std::map<std::string, Listeners> m_listenersByParamName;
};

}  // namespace zarn
