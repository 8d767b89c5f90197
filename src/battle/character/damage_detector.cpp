#include "battle/character/damage_detector.h"

void DamageDetector::Touched(const engine::Contact& contact) {
    Object& other = contact.other->Owner();
    auto* target = other.Get<IDamageable>();
    if (!target) return;
    switch (contact.kind) {
        case engine::Contact::Kind::Enter:
            ProcessEnterAction(*target);
            ProcessEnterActionWithTransform(*target, other);
            ProcessEnterActionWithCharacterBridge(*target, other.GetAbove<CharacterBridge>());
            break;
        case engine::Contact::Kind::Stay: ProcessStayAction(*target); break;
        case engine::Contact::Kind::Exit: ProcessExitAction(*target); break;
    }
}
