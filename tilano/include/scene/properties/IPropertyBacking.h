#pragma once

#include "core/callables/function.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

// Keeps the value of an animated property somewhere else than in the property.
template <class T>
class IPropertyBacking : public Referenced {
public:
    virtual const T& Value() const = 0;
    virtual void Set(const T& value) = 0;

    // Writing in place: every Reference is followed by a DoneWithReference.
    virtual T& Reference() = 0;
    virtual void DoneWithReference(bool changed) = 0;

    // For the property that is backed.
    void SetOnChange(function<void(const T&)> onChange) { m_onChange = std::move(onChange); }

protected:
    // To be called after every change, whoever made it.
    void FireChange(const T& value) const { m_onChange(value); }

private:
    function<void(const T&)> m_onChange;
};

// A backing whose Reference is a temporary copy, which DoneWithReference puts back.
template <class T>
class ITempReferencedPropertyBacking : public IPropertyBacking<T> {};

}
