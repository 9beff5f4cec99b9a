/*
 * Finds readable names for the code behind a delegate's method and logs what a listener throws.
 * `CodeOf` turns a method pointer into a code address; `ClassNameOf` and `MethodNameOf` look up
 * its symbol and split the name at the last "::".
 */
#include "runtime/core/Delegate.h"

#include <cxxabi.h>
#include <dlfcn.h>

#include <cstdlib>

namespace {

/// "CrossbarTarget::Strike(float)" without arguments and namespaces' braces; empty when unknown.
std::string FunctionName(const void* code) {
    Dl_info info{};
    if (!code || !dladdr(code, &info) || !info.dli_sname) return {};
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> readable(
        abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
    std::string name = readable ? readable.get() : info.dli_sname;
    // The search starts behind this prefix, or its own bracket would pass for the arguments:
    // "(anonymous namespace)::Door::Open()" gives "Door::Open".
    const size_t inner = name.starts_with("(anonymous namespace)::") ? 23 : 0;
    return name.substr(inner, name.find('(', inner) - inner);
}

}   // namespace

const void* rt::detail::CodeOf(const void* target, const uintptr_t (&method)[2]) {
    // A virtual method is stored as 1 + its offset in the table of virtual methods; code lies at even
    // addresses.
    if (!(method[0] & 1)) return reinterpret_cast<const void*>(method[0]);
    if (!target) return nullptr;
    // The second word shifts the object to the base whose table holds the method.
    const char* object = static_cast<const char*>(target) + method[1];
    const char* table = *reinterpret_cast<const char* const*>(object);
    // A stored 17 means byte 16 of the table, its third pointer of 8 bytes.
    return *reinterpret_cast<const void* const*>(table + method[0] - 1);
}

std::string rt::detail::ClassNameOf(const void* code) {
    const std::string name = FunctionName(code);
    const size_t end = name.rfind("::");
    return end == std::string::npos ? "" : name.substr(0, end);
}

std::string rt::detail::MethodNameOf(const void* code) {
    const std::string name = FunctionName(code);
    const size_t end = name.rfind("::");
    return end == std::string::npos ? name : name.substr(end + 2);
}

void rt::detail::LogListenerError() {
    try {
        // Throws the current exception again to learn its type, so call this only inside a catch
        // block: without an exception it ends the program.
        throw;
    } catch (const std::exception& error) {
        Log::Error("{0}", error.what());
    } catch (...) {
        Log::Error("unknown error in a listener");
    }
}
