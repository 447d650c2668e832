// Ready, but the game does not use it yet.
#pragma once
#include <algorithm>
#include <functional>
#include <numeric>
#include <vector>

#include <fmt/format.h>

#include "platform/reactive/ReactiveProperty.h"
#include "platform/values/Exception.h"

namespace zarn {

/// A value with changes that are shown at once and are confirmed or cancelled later, each under its id:
///
///     gold.AddTransaction(-30, purchaseId);
///     ... gold.ConfirmTransaction(purchaseId);
///
/// Observers are told of every step, also when the value stays the same.
template <class T>
class TransactionalReactiveProperty : public ReactiveProperty<T> {
 public:
    /// Makes one value of the confirmed one and the changes, which follow in the order of their adding.
    using Summator = std::function<T(const std::vector<T>&)>;

    explicit TransactionalReactiveProperty(Summator summator) : m_summator(std::move(summator)) {}

    const T& OriginalValue() const { return m_originalValue; }
    void SetOriginalValue(T value) {
        m_originalValue = std::move(value);
        Update();
    }

    void AddTransaction(T deltaValue, int transactionId) {
        if (Find(transactionId) != m_transactions.end()) {
            throw ArgumentException(
                fmt::format("An item with the same transaction id has already been added. TransactionId: {}",
                            transactionId));
        }
        m_transactions.push_back({std::move(deltaValue), transactionId});
        Update();
    }
    /// The change becomes a part of the original value.
    void ConfirmTransaction(int transactionId) {
        const auto found = Find(transactionId);
        if (found == m_transactions.end()) {
            throw ArgumentException(fmt::format(
                "The given transaction was not present in the property. TransactionId: {}", transactionId));
        }
        const T delta = std::move(found->DeltaValue);
        m_transactions.erase(found);
        SetOriginalValue(m_summator({m_originalValue, delta}));
    }
    /// Does nothing for a change that is not pending.
    void CancelTransaction(int transactionId) {
        const auto found = Find(transactionId);
        if (found == m_transactions.end()) return;
        m_transactions.erase(found);
        Update();
    }

 private:
    struct Transaction {
        T DeltaValue;
        int TransactionId;
    };

    auto Find(int id) { return std::ranges::find(m_transactions, id, &Transaction::TransactionId); }
    void Update() {
        std::vector<T> values{m_originalValue};
        for (const Transaction& transaction : m_transactions) values.push_back(transaction.DeltaValue);
        this->SetValueAndForceNotify(m_summator(values));
    }

    T m_originalValue{};
    Summator m_summator;
    std::vector<Transaction> m_transactions;
};

class TransactionalReactivePropertyInt : public TransactionalReactiveProperty<int> {
 public:
    TransactionalReactivePropertyInt()
        : TransactionalReactiveProperty([](const std::vector<int>& values) {
              return std::accumulate(values.begin(), values.end(), 0);
          }) {}
};

}  // namespace zarn
