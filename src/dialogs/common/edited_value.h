#pragma once
// The controls of a dialog and the plug-in's values that they edit. A dialog lists them in its constructor
// (PDialog::EditNumber and its companions); nothing else is to be done for an ordinary control.

#include "foundation/ident/object_id.h"
#include "foundation/math/geometry.h"
#include "foundation/text/string.h"

#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

namespace Velmar {
class CValueMessage;
class CView;
}  // namespace Velmar

namespace Project {

// A number of any type, wherever the plug-in keeps it.
class ValueReference {
public:
    template <class Value>
    explicit ValueReference(Value& value)
        : m_address(&value)
        , m_read([](const void* address) { return static_cast<double>(*static_cast<const Value*>(address)); })
        , m_write([](void* address, double number) {
            *static_cast<Value*>(address) = static_cast<Value>(
                std::is_floating_point_v<Value> ? number : Velmar::RoundHalfAwayFromZero(number));
        })
    {
    }

    double Get() const { return m_read(m_address); }
    // Answers whether that is a change. The value may hold fewer digits than the number.
    bool Set(double number) const
    {
        const double before = Get();
        m_write(m_address, number);
        return Get() != before;
    }

private:
    void* m_address;
    double (*m_read)(const void*);
    void (*m_write)(void*, double);
};

// How a kind of controls shows a value and tells of another one. What isn't in the layout is left out.
class PValueControl {
public:
    explicit PValueControl(Velmar::CObjID id)
        : m_id(id)
    {
    }
    virtual ~PValueControl() = default;

    Velmar::CObjID GetId() const { return m_id; }
    virtual void Initialize(const Velmar::CView& /*dialog*/) {}
    virtual void Show(const Velmar::CView& dialog, double value) const = 0;
    // Nothing when the message doesn't say that the user has chosen.
    virtual std::optional<double> Read(const Velmar::CView& dialog, const Velmar::CValueMessage& message) = 0;

private:
    Velmar::CObjID m_id;
};

// Some filters take too long to follow a slider while it is dragged.
enum class SliderFollow { Always, AfterDrag };

struct RadioValue {
    Velmar::CObjID button;
    double value;
};

std::unique_ptr<PValueControl> MakeNumberControl(Velmar::CObjID field, SliderFollow follow);
std::unique_ptr<PValueControl> MakeChoiceControl(Velmar::CObjID popup, std::vector<Velmar::CString> items,
                                                 double firstValue);
std::unique_ptr<PValueControl> MakeRadioControl(Velmar::CObjID group, std::vector<RadioValue> buttons);
std::unique_ptr<PValueControl> MakeCheckControl(Velmar::CObjID button);

}  // namespace Project
