#pragma once
// Gives a variable another value for as long as this object lives, and the old one back afterwards.
template <class T>
class ScopedValue {
public:
    ScopedValue(T& where, T meanwhile) : _variable(where), _oldValue(where) { where = meanwhile; }
    ScopedValue(const ScopedValue&) = delete;
    ~ScopedValue() { _variable = _oldValue; }

private:
    T& _variable;
    const T _oldValue;
};
