namespace Trelm.Engine;

/// <summary>What a value on the Lua stack is.</summary>
public enum LuaKind { None = -1, Nil, Boolean, Pointer, Number, String, Table, Function, Userdata, Thread, Proto, NativeData }
