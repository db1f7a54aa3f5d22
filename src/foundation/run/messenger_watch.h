#pragma once
// Tells whether a messenger is still there. Whoever hears of a message may delete its sender, close the
// window around that, or show an alert, which closes popups. So a sender reports last, or asks before it goes
// on:
//
//     const CMessengerWatch self(*this);
//     PassValueUp(message);
//     if (self.IsThere())
//         InvalidateVisible();

#include "foundation/run/messenger.h"

#include <optional>
#include <utility>

namespace Velmar {

class CMessengerWatch {
public:
    explicit CMessengerWatch(const CMessenger& messenger)
        : m_messenger(&messenger)
        , m_older(std::exchange(*s_newest, this))
    {
    }
    ~CMessengerWatch();
    CMessengerWatch(const CMessengerWatch&) = delete;
    CMessengerWatch& operator=(const CMessengerWatch&) = delete;

    bool IsThere() const { return m_messenger; }

    static void Forget(const CMessenger& messenger);  // it is being destroyed

private:
    static inline CThreadVariable<CMessengerWatch*> s_newest;

    const CMessenger* m_messenger;
    CMessengerWatch* m_older;
};

// Remembers a messenger for as long as that is there.
class CMessengerMemory {
public:
    CMessenger* Get() const { return m_watch && m_watch->IsThere() ? m_messenger : nullptr; }
    void Set(CMessenger& messenger)
    {
        m_messenger = &messenger;
        m_watch.emplace(messenger);
    }
    void Forget() { m_watch.reset(); }

private:
    CMessenger* m_messenger = nullptr;
    std::optional<CMessengerWatch> m_watch;
};

}  // namespace Velmar
