#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "talk/xml_element.h"

enum class Damage { Missing, Empty, Duplicated, WrongNamespace, Nested, InvalidText };

// Copies the children of an element, and damages one of their elements. `countdown` is the number of elements before
// the damaged one, in document order.
inline void copyDamaged(const buzz::XmlElement& from, buzz::XmlElement& to, Damage damage, int& countdown) {
    for (const buzz::XmlChild* child = from.FirstChild(); child; child = child->NextSibling()) {
        if (const std::string* const text = child->AsText()) {
            to.AddText(*text);
            continue;
        }
        const buzz::XmlElement& element = *child->AsElement();
        const bool is_damaged = countdown-- == 0;
        if (is_damaged && damage == Damage::Missing) continue;
        const bool foreign = is_damaged && damage == Damage::WrongNamespace;
        auto copy = std::make_unique<buzz::XmlElement>(
            foreign ? buzz::QName("urn:foreign", element.Name().LocalPart()) : element.Name(), element.Attrs());
        if (is_damaged && damage == Damage::Nested) copy->AddElement(element.Name(), "inside itself");
        if (is_damaged && damage == Damage::InvalidText) copy->AddText("-99999999999999999999%s@/");
        if (!is_damaged || damage != Damage::Empty) copyDamaged(element, *copy, damage, countdown);
        if (is_damaged && damage == Damage::Duplicated) to.AddElement(std::make_unique<buzz::XmlElement>(*copy));
        to.AddElement(std::move(copy));
    }
}

// Lets the task read many copies of a server message. In each copy, one element is damaged in one of the ways above.
template <class Task, class... Ok>
void readDamagedCopies(Task& task, std::string_view payload, Ok... ok) {
    struct Open : Task {
        using Task::ExtractFromPacket;
    };
    const auto message = buzz::XmlElement::FromStr("<iq>" + std::string(payload) + "</iq>", "jabber:client");
    ASSERT_TRUE(message) << payload;
    for (const Damage damage : {Damage::Missing, Damage::Empty, Damage::Duplicated, Damage::WrongNamespace,
                                Damage::Nested, Damage::InvalidText}) {
        for (int element = 0, countdown = -1; countdown < 0; ++element) {
            countdown = element;
            buzz::XmlElement iq(message->Name(), {{buzz::QName("", "type"), "set"}});
            copyDamaged(*message, iq, damage, countdown);
            EXPECT_NO_THROW((task.*&Open::ExtractFromPacket)(ok..., iq)) << iq.Str();
        }
    }
}
