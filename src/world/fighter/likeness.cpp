#include "world/fighter/likeness.h"

#include "world/fighter/GeneralGameObject.h"

namespace qd {

namespace {

constexpr const char* variable = "likeness";  // by attribute: lowest value, highest value, share

}  // namespace

void takeAfter(GeneralGameObject& copy, const GeneralGameObject& original, const char* attribute, float share) {
    auto* range = attributeAs<RandomRangeAttrValue>(original.get(attribute));
    AnyArray values;
    values.pushBack(range ? range->current().low : original.getNumber(attribute));
    values.pushBack(range ? range->current().high : original.getNumber(attribute));
    values.pushBack(share);
    if (copy.getVariable(variable).isNull()) copy.setVariable(variable, AnyDict());
    AnyDict likeness(copy.getVariable(variable));
    likeness[attribute] = values;
    copy.calcEffectAttributes();
}

void restoreLikeness(GeneralGameObject& fighter) {
    const AnyValue& likeness = fighter.getVariable(variable);
    if (likeness.isNull()) return;
    likeness.forEach([&](const std::string& attribute, const AnyValue& values) {
        BaseValue* cell = fighter.get(attribute.c_str());
        resetAttribute(cell);
        if (auto* range = attributeAs<RandomRangeAttrValue>(cell))
            range->setBaseValue({values[0].getFloatValue(), values[1].getFloatValue()});
        else
            setAttributePart(cell, AttributePart::Base, values[0].getFloatValue());
        setAttributePart(cell, AttributePart::FinalPercent, values[2].getFloatValue());
        return false;  // on to the next
    });
}

}  // namespace qd
