namespace Trelm.Engine;

/// <summary>
/// Index in the Lua registry of each function or value that boot.lua and vectors.lua store there. The order has to be the same as in these
/// files.
/// </summary>
enum LuaSlot
{
    Explain = 1, MakeText, TextBuffer, Objects, NewObject, ClassIds, ClassTables, AddClass, ListMembers, AddMembers, AddEnum, AddDelegate,
    Keep, Release, KeepHandler, JoinInteger, SplitInteger, Compile, Run, NewTable, RawSet,
    GetField, SetField,
    GetMetatable, CollectAll, CollectStep, X, Y, Z, W, R, G, B, A, RawMemory,

    // The constructor of each type is followed by the metatable of its values.
    NewVector2, Vector2Meta, NewVector3, Vector3Meta, NewVector4, Vector4Meta, NewQuaternion, QuaternionMeta, NewColor, ColorMeta,
}
