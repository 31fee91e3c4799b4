namespace Trelm.Engine;

/// <summary>
/// The type of a value on the Lua stack, numbered as in LuaJIT. Pointer is a light userdata, NativeData a value of the ffi library.
/// </summary>
public enum LuaKind { None = -1, Nil, Boolean, Pointer, Number, String, Table, Function, Userdata, Thread, Proto, NativeData }
