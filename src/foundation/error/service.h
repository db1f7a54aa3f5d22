#pragma once
// Process-wide objects that are made when they are first asked for and destroyed together, newest first, when
// a run of the module ends. The next run makes them anew. Interface thread only.

#include <memory>

namespace Velmar {

class CService {
public:
    CService(const CService&) = delete;
    CService& operator=(const CService&) = delete;

    // Ends a run: deletes every instance, also those that are asked for again meanwhile.
    static void DestroyAll();
    static void ShutDown() { DestroyAll(); }

    virtual void DestroyInstance() = 0;

protected:
    CService() = default;
    virtual ~CService();

    void Register();

private:
    static CService* s_newest;

    CService* m_next = nullptr;
    bool m_isRegistered = false;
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
        auto& service = Holder();
        if (!service.m_instance && create) {
            service.m_instance = service.CreateInstance();
            if (service.m_instance)
                service.Register();
        }
        return service.m_instance.get();
    }

    static CServiceT& Holder()
    {
        static CServiceT service;
        return service;
    }

    // The instance is out of reach before its destructor runs: that may ask for services again.
    void DestroyInstance() override { auto leaving = std::move(m_instance); }

    virtual std::unique_ptr<T> CreateInstance() { return std::make_unique<T>(); }

    // Replaces the instance, or makes the first.
    virtual void Recreate()
    {
        DestroyInstance();
        Instance();
    }

private:
    CServiceT() = default;

    std::unique_ptr<T> m_instance;
};

}  // namespace Velmar
