using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>Takes the members of one class as the generated bindings list them.</summary>
public readonly unsafe struct LuaClass
{
    readonly LuaState state;
    readonly int id;

    internal LuaClass(LuaState state, int id)
    {
        this.state = state;
        this.id = id;
    }

    public void Static(string name, int results, delegate* unmanaged[Cdecl]<nint, int> function) => Add("statics", name, function, results);
    public void Method(string name, int results, delegate* unmanaged[Cdecl]<nint, int> function) => Add("methods", name, function, results);
    public void Getter(string name, delegate* unmanaged[Cdecl]<nint, int> function) => Add("getters", name, function);
    public void Setter(string name, delegate* unmanaged[Cdecl]<nint, int> function) => Add("setters", name, function);
    public void StaticGetter(string name, delegate* unmanaged[Cdecl]<nint, int> function) => Add("staticGetters", name, function);
    public void StaticSetter(string name, delegate* unmanaged[Cdecl]<nint, int> function) => Add("staticSetters", name, function);

    public void Event(string name, delegate* unmanaged[Cdecl]<nint, int> add, delegate* unmanaged[Cdecl]<nint, int> remove, bool isStatic)
    {
        using var call = new LuaCall(state, LuaSlot.AddEvent);
        call.Stack.Push(id);
        call.Stack.Push(name);
        lua_pushcclosure(call.Stack.L, add, 0);
        lua_pushcclosure(call.Stack.L, remove, 0);
        call.Stack.Push(isStatic);
        call.Run(5, 0);
    }

    void Add(string kind, string name, delegate* unmanaged[Cdecl]<nint, int> function, int results = -1)
    {
        using var call = new LuaCall(state, LuaSlot.AddMember);
        call.Stack.Push(id);
        call.Stack.Push(kind);
        call.Stack.Push(name);
        lua_pushcclosure(call.Stack.L, function, 0);
        if (results < 0) call.Stack.PushNil();
        else call.Stack.PushNumber(Math.Min(results, 2));
        call.Run(5, 0);
    }
}
