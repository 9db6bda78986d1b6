/*
 * Reads mark-up in one pass, without building a tree. Reader cuts what it has read off the front
 * of its view and calls the handler at once, so the handler may have had many calls before an
 * error further on makes the result false. The names of the open elements lie on a stack, which
 * closing tags must match from the top and which must be empty at the end.
 */
#include <string>
#include <vector>

#include "base/value.h"

namespace base {
namespace {

constexpr std::string_view blanks = " \t\r\n";
constexpr size_t deepest = 500;  // elements within each other

void appendUtf8(std::string& text, uint32_t code) {
    if (code < 0x80) {
        text += static_cast<char>(code);
        return;
    }
    const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr unsigned char lead[] = {0, 0xC0, 0xE0, 0xF0};
    // The first byte tells the length and holds the top bits, the others hold six bits each:
    // 0x20AC becomes E2 82 AC. The code must be below 0x110000, which decoded sees to.
    text += static_cast<char>(lead[more] | (code >> (6 * more)));
    for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | ((code >> (6 * i)) & 0x3F));
}

// "&lt;" and its like; an unknown one stays as it stands.
std::string decoded(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size();) {
        const size_t end = text[i] == '&' ? text.find(';', i) : std::string_view::npos;
        if (end == std::string_view::npos) {
            result += text[i++];
            continue;
        }
        const std::string_view name = text.substr(i + 1, end - i - 1);
        if (name == "lt")
            result += '<';
        else if (name == "gt")
            result += '>';
        else if (name == "amp")
            result += '&';
        else if (name == "quot")
            result += '"';
        else if (name == "apos")
            result += '\'';
        else if (name.size() > 1 && name.size() < 9 && name[0] == '#') {
            const bool hex = name[1] == 'x';
            const unsigned long code =
                std::strtoul(std::string(name.substr(hex ? 2 : 1)).c_str(), nullptr, hex ? 16 : 10);
            // At most seven characters follow the #, too few to overflow. "#x41" gives A; zero, no
            // digits or a code beyond Unicode gives the replacement character.
            appendUtf8(result, code > 0 && code < 0x110000 ? static_cast<uint32_t>(code) : 0xFFFD);
        } else {
            result.append(text, i, end - i + 1);
        }
        i = end + 1;
    }
    return result;
}

class Reader {
 public:
    Reader(std::string_view markup, XmlHandler& handler) : rest(markup), handler(handler) {}

    bool run() {
        while (!rest.empty()) {
            // The order of the tests counts: comments and CDATA also begin with "<!", so that test
            // must come after theirs.
            if (rest[0] != '<') {
                takeText(rest.find('<'));
            } else if (rest.starts_with("<!--")) {
                if (!skipPast("-->")) return false;
            } else if (rest.starts_with("<![CDATA[")) {
                const size_t end = rest.find("]]>");
                if (end == std::string_view::npos) return false;
                // CDATA is handed on undecoded, straight from the mark-up, so no null ends it and
                // the handler must keep to the length. In "<![CDATA[a<b]]>" the end is at 12, and
                // 12 - 9 leaves 3 characters.
                handler.textHandler(rest.data() + 9, static_cast<int>(end - 9));
                rest.remove_prefix(end + 3);
            } else if (rest.starts_with("<?")) {
                if (!skipPast("?>")) return false;
            } else if (rest.starts_with("<!")) {
                if (!skipPast(">")) return false;
            } else if (!takeTag()) {
                return false;
            }
        }
        return open.empty();
    }

 private:
    void takeText(size_t end) {
        // Without a further "<" the end is npos; substr and min both cut that to what is left.
        const std::string text = decoded(rest.substr(0, end));
        handler.textHandler(text.data(), static_cast<int>(text.size()));
        rest.remove_prefix(std::min(end, rest.size()));
    }

    bool skipPast(std::string_view mark) {
        const size_t end = rest.find(mark);
        if (end == std::string_view::npos) return false;
        rest.remove_prefix(end + mark.size());
        return true;
    }

    void skipBlanks() { rest.remove_prefix(std::min(rest.find_first_not_of(blanks), rest.size())); }

    std::string takeName() {
        const size_t end = std::min(rest.find_first_of(" \t\r\n=/><\"'"), rest.size());
        std::string name(rest.substr(0, end));
        rest.remove_prefix(end);
        return name;
    }

    bool takeTag() {
        rest.remove_prefix(1);
        const bool closing = rest.starts_with("/");
        if (closing) rest.remove_prefix(1);
        const std::string name = takeName();
        if (name.empty()) return false;
        if (closing) {
            skipBlanks();
            // "<a><b></a>" fails here, since b is the last one opened.
            if (!rest.starts_with(">") || open.empty() || open.back() != name) return false;
            rest.remove_prefix(1);
            open.pop_back();
            handler.endElement(name.c_str());
            return true;
        }
        std::vector<std::string> attributes;
        for (skipBlanks(); !rest.empty() && rest[0] != '>' && rest[0] != '/'; skipBlanks()) {
            if (!takeAttribute(attributes)) return false;
        }
        const bool empty = rest.starts_with("/>");
        if (!empty && !rest.starts_with(">")) return false;
        rest.remove_prefix(empty ? 2 : 1);
        // Taken after the last attribute is read, as a growing vector moves its strings. They are
        // good during the call of startElement; a handler that needs them later must copy the
        // text.
        std::vector<const char*> pointers;
        for (const std::string& part : attributes) pointers.push_back(part.c_str());
        pointers.push_back(nullptr);
        handler.startElement(name.c_str(), pointers.data());
        if (empty) {
            handler.endElement(name.c_str());
        } else {
            // An element closed by "/>" never enters the stack and does not count. With 500 open,
            // one more that stays open ends the reading, after its startElement.
            if (open.size() == deepest) return false;
            open.push_back(name);
        }
        return true;
    }

    bool takeAttribute(std::vector<std::string>& attributes) {
        const std::string name = takeName();
        skipBlanks();
        if (name.empty() || !rest.starts_with("=")) return false;
        rest.remove_prefix(1);
        skipBlanks();
        if (rest.empty() || (rest[0] != '"' && rest[0] != '\'')) return false;
        // The value ends at the kind of quote it began with, so 'a"b' may hold the other.
        const size_t end = rest.find(rest[0], 1);
        if (end == std::string_view::npos) return false;
        attributes.push_back(name);
        attributes.push_back(decoded(rest.substr(1, end - 1)));
        rest.remove_prefix(end + 1);
        return true;
    }

    std::string_view rest;
    XmlHandler& handler;
    std::vector<std::string> open;
};

}  // namespace

bool parseXml(std::string_view markup, XmlHandler& handler) { return Reader(markup, handler).run(); }

}  // namespace base
