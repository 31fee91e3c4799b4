namespace Trelm.Engine;

/// <summary>What boot.lua and vectors.lua leave in the registry, in their order.</summary>
enum LuaSlot
{
    Explain = 1, MakeText, TextBuffer, Objects, NewObject, ClassIds, ClassTables, AddClass, ListMembers, AddMembers, AddEnum, AddDelegate,
    Keep, LetGo, KeepHandler, JoinInteger, SplitInteger, Compile, Run, NewTable, RawSet,
    GetField, SetField,
    GetMetatable, CollectAll, CollectStep, X, Y, Z, W, R, G, B, A, RawMemory,

    // each maker with its metatable behind it
    NewVector2, Vector2Meta, NewVector3, Vector3Meta, NewVector4, Vector4Meta, NewQuaternion, QuaternionMeta, NewColor, ColorMeta,
}
