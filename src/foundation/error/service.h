#pragma once
// Objects that are made when they are first asked for and destroyed together, newest first, when a run of the
// module ends. The next run makes them anew. Every thread has its own, as the host may save a document on one
// while a dialog is open on another.

#include "foundation/run/thread_variable.h"

#include <memory>
#include <utility>

namespace Velmar {

class CService {
public:
    CService(const CService&) = delete;
    CService& operator=(const CService&) = delete;

    // Ends a run: deletes every instance of this thread, also those that are asked for again meanwhile.
    static void DestroyAll();
    static void ShutDown() { DestroyAll(); }

protected:
    CService();
    virtual ~CService();

private:
    static inline CThreadVariable<CService*> s_newest;

    CService* m_next;
};

// A service's class offers the instance under its own name:
//     static CReporter* Instance(bool create = true) { return CServiceT<CReporter>::Instance(create); }
// One that isn't made by its default constructor specialises CreateInstance.
template <class T>
class CServiceT : public CService {
public:
    // Null when there is none and none is to be made, or when its making gives none.
    static T* Instance(bool create = true)
    {
        if (!s_service && create) {
            if (auto instance = CreateInstance())
                s_service = new CServiceT(std::move(instance));
        }
        return s_service ? s_service->m_instance.get() : nullptr;
    }

    static void DestroyInstance() { delete s_service; }

    static std::unique_ptr<T> CreateInstance() { return std::make_unique<T>(); }

    // Replaces the instance, or makes the first.
    static void Recreate()
    {
        DestroyInstance();
        Instance();
    }

private:
    explicit CServiceT(std::unique_ptr<T> instance)
        : m_instance(std::move(instance))
    {
    }
    // The instance is out of reach before its destructor runs: that may ask for services again.
    ~CServiceT() override { s_service = nullptr; }

    static inline CThreadVariable<CServiceT*> s_service;

    std::unique_ptr<T> m_instance;
};

}  // namespace Velmar
