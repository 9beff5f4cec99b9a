// Writes Flags.h and Flags.cpp from the list of flags: flagwriter flags.txt FOLDER
// The list explains itself at its top. Runs during the build, so it stands alone.

#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

// A function to generate: type is the list's word for it, not yet the C++ type, and body is the
// C++ expression that it returns.
struct Reader {
    std::string type;
    std::string name;
    std::string body;
};

// standard is the default as text, just as the list has it. The readers keep the order of the
// list, which is also the order of the generated functions.
struct Flag {
    std::string name;
    std::string key;
    std::string standard;
    std::vector<Reader> readers;
};

// From the list's word for a type to the C++ type. ReadFlag also uses the keys to tell a leading
// type from a flag's name.
const std::map<std::string, std::string> types = {
    {"bool", "bool"}, {"int", "int"}, {"float", "float"}, {"text", "std::string"}};

// Strips spaces but no other white space; a text of nothing but spaces becomes empty.
std::string Trim(const std::string& text) {
    const size_t begin = text.find_first_not_of(' ');
    return begin == std::string::npos ? "" : text.substr(begin, text.find_last_not_of(' ') - begin + 1);
}

// Makes a C++ string literal: a"b becomes "a\"b". Without the backslashes a quote in a default
// would end the literal early.
std::string Quoted(const std::string& text) {
    std::string quoted = "\"";
    for (const char letter : text) {
        if (letter == '"' || letter == '\\') quoted += '\\';
        quoted += letter;
    }
    return quoted + '"';
}

/// "part 1 of 4 by , else 20"
std::string PartBody(std::istringstream& rule, const Flag& flag, const std::string& type) {
    // "else" may be left out; a missing number then counts as 0.
    int index = 0, count = 0;
    std::string of, by, separator, orElse, missing = "0";
    // The separator is pasted between single quotes as a char, so it has to be exactly one
    // character.
    if (!(rule >> index >> of >> count >> by >> separator) || of != "of" || by != "by" ||
        separator.size() != 1)
        throw std::runtime_error("expected: part 0 of 4 by , else 20");
    // Nothing after the separator is fine. Any word there must be "else" with a value behind it.
    if (rule >> orElse && (orElse != "else" || !(rule >> missing)))
        throw std::runtime_error("expected: else");
    // One separator more makes one part more: the default "5,10,15,20" has 3 commas and 4 parts,
    // so it fits "part 1 of 4" but not "part 1 of 3". An empty default is not counted. Parts are
    // numbered from 0, so index 4 of 4 is refused.
    const auto parts = 1 + std::count(flag.standard.begin(), flag.standard.end(), separator[0]);
    if (index >= count || (!flag.standard.empty() && parts != count))
        throw std::runtime_error("the default has no such part");
    const std::string list = "Flag::" + flag.name + ", '" + separator + "', " + std::to_string(count) + ", " +
                             std::to_string(index);
    // A bool is a number compared with 1, and its fallback is fixed at 0, which reads as false.
    if (type == "bool") return "ABTest::IntPart(" + list + ", 0) == 1";
    return (type == "int" ? "ABTest::IntPart(" : "ABTest::FloatPart(") + list + ", " + missing + ")";
}

// Turns "type name rule..." into a reader. The word after the name chooses how the body is made,
// and no word means a plain read. Errors are thrown without a position; ReadFlags adds it.
Reader ReadReader(const std::string& line, const Flag& flag) {
    std::istringstream words(line);
    Reader reader;
    std::string rule;
    words >> reader.type >> reader.name >> rule;
    if (!types.contains(reader.type)) throw std::runtime_error("a reader is bool, int, float or text");
    // The plain read is made first because two rules need it: it is the whole body without a rule,
    // and the first argument of std::clamp for a range.
    const std::string read = (reader.type == "bool"    ? "ABTest::ReadBoolFromPrefs("
                              : reader.type == "int"   ? "ABTest::ReadIntFromPrefs("
                              : reader.type == "float" ? "ABTest::ReadFloatFromPrefs("
                                                       : "ABTest::ReadFromPrefs(") +
                             std::string("Flag::") + flag.name + ")";
    if (rule.empty()) {
        reader.body = read;
    } else if (rule == "always") {
        // A single word is taken over as C++ code: "always true" makes the function return true
        // without looking at the flag.
        words >> reader.body;
    } else if (rule == "part") {
        reader.body = PartBody(words, flag, reader.type);
    } else if (rule == "element") {
        std::string index, orElse, missing;
        if (!(words >> index >> orElse >> missing)) throw std::runtime_error("expected: element 0 else 1");
        // "element 0 else 1" passes 0 as the index and 1 as the fallback.
        reader.body = "ABTest::ReadIntFromPrefs(Flag::" + flag.name + ", " + index + ", " + missing + ")";
    } else if (rule == "is") {
        std::string text;
        words >> text;
        // Compares the whole stored text with one word, so the result is a bool.
        reader.body = "ABTest::ReadFromPrefs(Flag::" + flag.name + ") == " + Quoted(text);
    } else if (const size_t dots = rule.find(".."); dots != std::string::npos) {
        // "0..5" becomes std::clamp(read, 0, 5). The bounds are pasted as code, and std::clamp
        // takes a single type for all three arguments, so a float needs bounds such as 0.5f..2.0f.
        reader.body = "std::clamp(" + read + ", " + rule.substr(0, dots) + ", " + rule.substr(dots + 2) + ")";
    } else {
        throw std::runtime_error("unknown rule: " + rule);
    }
    return reader;
}

/// "bool Name key = default"
Flag ReadFlag(const std::string& line) {
    // The first equals sign divides the line, so a default may contain more of them.
    const size_t equals = line.find('=');
    if (equals == std::string::npos) throw std::runtime_error("expected: Name key = default");
    std::istringstream words(line.substr(0, equals));
    Flag flag;
    std::string type;
    words >> flag.name >> flag.key;
    // The first word was a type, so the words move up by one: "bool Shop shop_on = 1" gives the
    // name Shop, the key shop_on and, below, a plain reader Shop().
    if (types.contains(flag.name)) {
        type = flag.name;
        flag.name = flag.key;
        words >> flag.key;
    }
    if (flag.key.empty()) throw std::runtime_error("expected: Name key = default");
    flag.standard = Trim(line.substr(equals + 1));
    if (!type.empty()) flag.readers.push_back(ReadReader(type + " " + flag.name, flag));
    return flag;
}

std::vector<Flag> ReadFlags(std::istream& file, const std::string& path) {
    std::vector<Flag> flags;
    // Names become enumerators and readers become functions of one class, so a repeated one would
    // not compile. The sets span the whole list and report it here with its line.
    std::set<std::string> names, keys, readers;
    int number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        try {
            // The two spaces before the slashes belong to the mark, so a default with "//" inside
            // an address is not cut. Without a comment, find returns npos and the whole line
            // stays.
            const size_t comment = line.find("  // ");
            const std::string content = Trim(line.substr(0, comment));
            if (content.empty() || content[0] == '#' || content[0] == '[') continue;
            // Eight spaces at the start of the untrimmed line make it a reader of the last flag
            // above. A line with fewer is read as a flag.
            const bool isReader = line.starts_with("        ");
            if (isReader && flags.empty()) throw std::runtime_error("a reader needs a flag above it");
            if (isReader) {
                flags.back().readers.push_back(ReadReader(content, flags.back()));
            } else {
                flags.push_back(ReadFlag(content));
                if (!names.insert(flags.back().name).second) throw std::runtime_error("name used twice");
                if (!keys.insert(flags.back().key).second) throw std::runtime_error("key used twice");
            }
            // Checks just the reader that this line has added. A flag line adds one if it begins
            // with a type, and then the flag has exactly one reader.
            if (!flags.back().readers.empty() && (isReader || flags.back().readers.size() == 1) &&
                !readers.insert(flags.back().readers.back().name).second)
                throw std::runtime_error("reader used twice");
        } catch (const std::exception& error) {
            // Puts path and line number in front, in the form that compilers use.
            throw std::runtime_error(path + ":" + std::to_string(number) + ": " + error.what());
        }
    }
    return flags;
}

void WriteHeader(std::ostream& out, const std::vector<Flag>& flags) {
    out << "// Generated from game/remoteconfig/flags.txt.\n#pragma once\n\n#include <string>\n\nnamespace "
           "PZ {\n\n"
           "/// The flags and their plain readers; the list tells what each does. Use them through "
           "`PZ::ABTest`.\nclass Flags {\npublic:\n"
           "    enum class CONFIG_NAME {\n";
    for (const Flag& flag : flags) out << "        " << flag.name << ",\n";
    // Count follows the last flag, so its value is the number of flags.
    out << "        Count\n    };\n\n";
    for (const Flag& flag : flags)
        for (const Reader& reader : flag.readers)
            out << "    static " << types.at(reader.type) << " " << reader.name << "();\n";
    out << "\n    /// Calls every reader above, for checks of the whole list.\n    static void "
           "ReadAll();\n};\n\n"
           "}   // namespace PZ\n";
}

// The table of items follows the same vector as the enum in WriteHeader, so a flag's enumerator is
// also its index in abItems.
void WriteSource(std::ostream& out, const std::vector<Flag>& flags) {
    out << "#include <algorithm>\n\n#include \"game/remoteconfig/ABTest.h\"\n\nnamespace PZ {\n\n"
           "const std::array<ABTest::ABTestItem, ABTest::Count> ABTest::abItems = {{\n";
    for (const Flag& flag : flags)
        out << "    {" << Quoted(flag.key) << ", " << Quoted(flag.standard) << ", " << Quoted(flag.name)
            << "},\n";
    // The reader bodies say "Flag::Name", so this alias has to stand before them.
    out << "}};\n\nusing Flag = Flags::CONFIG_NAME;\n\n";
    for (const Flag& flag : flags)
        for (const Reader& reader : flag.readers)
            out << types.at(reader.type) << " Flags::" << reader.name << "() { return " << reader.body
                << "; }\n";
    out << "\nvoid Flags::ReadAll() {\n";
    for (const Flag& flag : flags)
        for (const Reader& reader : flag.readers) out << "    " << reader.name << "();\n";
    out << "}\n\n}   // namespace PZ\n";
}

/// Most of the game includes the header: a new default or comment must not build all that again.
void WriteIfChanged(const std::string& path, const std::string& text) {
    std::ostringstream old;
    // A file that does not exist yet reads as empty and is therefore written.
    old << std::ifstream(path).rdbuf();
    if (old.str() == text) return;
    std::ofstream file(path);
    file << text;
    // Writes are buffered, so a full disk may show only after the flush.
    if (!file.flush()) throw std::runtime_error("cannot write " + path);
}

}   // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "flagwriter flags.txt FOLDER\n";
        return 2;
    }
    try {
        std::ifstream list(arguments[1]);
        if (!list) throw std::runtime_error(std::string("cannot read ") + arguments[1]);
        const std::vector<Flag> flags = ReadFlags(list, arguments[1]);
        // Both texts are complete before a file is touched, so an error in the list leaves the old
        // files as they were.
        std::ostringstream header, source;
        WriteHeader(header, flags);
        WriteSource(source, flags);
        const std::string folder = arguments[2];
        WriteIfChanged(folder + "/Flags.h", header.str());
        WriteIfChanged(folder + "/Flags.cpp", source.str());
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
