#pragma once
// A player who thinks a little. Later features belong here, too: what he would do with them moves the curve.
class SensiblePlayer {
public:
    // Buys the levels that bring most for their price, and takes what waits for him now and then.
    static void Spend();

    // A boss has beaten him: he gathers gold until he is a good bit stronger, or loses patience.
    class Grudge {
    public:
        explicit Grudge(double now) : _power(Power()), _since(now) {}
        bool IsReady(double now) const { return Power() >= _power * 1.08 || now > _since + 900; }

    private:
        static double Power();
        double _power, _since;
    };
};
