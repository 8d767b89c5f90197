#pragma once
// Gives a variable another value for as long as this object lives, and the old one back afterwards.
template <class T>
class ScopedValue {
public:
    ScopedValue(T& where, T meanwhile) : _where(where), _before(where) { where = meanwhile; }
    ScopedValue(const ScopedValue&) = delete;
    ~ScopedValue() { _where = _before; }

private:
    T& _where;
    const T _before;
};
