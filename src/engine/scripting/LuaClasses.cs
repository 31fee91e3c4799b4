using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>The classes that the scripts of one state may use. The generated bindings fill it.</summary>
public sealed unsafe class LuaClasses
{
    /// <summary>As many as surely find room on the stack.</summary>
    const int MostAtOnce = 16;

    readonly LuaState state;
    readonly Dictionary<Type, int> ids = [];
    readonly List<Type> types = [typeof(void), typeof(object)];

    internal LuaClasses(LuaState state)
    {
        this.state = state;
        // objects of other classes pass through the scripts as values without members
        ids[typeof(object)] = 1;
        AddClass(1, "HostObject", 0);
    }

    /// <summary>Makes a class known under its script name, or adds to one that is. Its base class must be there first.</summary>
    /// <param name="type">The class.</param>
    /// <param name="name">Its script name; dots lead through module tables.</param>
    /// <param name="members">Kind, number of results and name of each: "methods1 Hit,getters Health,setters Health".</param>
    /// <param name="functions">Their wrappers, in the same order.</param>
    public void Add(Type type, string name, string members, ReadOnlySpan<nint> functions)
    {
        if (!ids.TryGetValue(type, out var id) || types[id] != type)
        {
            id = types.Count;
            AddClass(id, name, type.BaseType is { } parent ? IdOf(parent) : 0);
            types.Add(type);
            ids[type] = id;
        }
        using (var list = new LuaCall(state, LuaSlot.ListMembers))
        {
            list.Push(id, members);
            list.Run(2, 0);
        }
        for (; !functions.IsEmpty; functions = functions[Math.Min(MostAtOnce, functions.Length)..])
        {
            using var add = new LuaCall(state, LuaSlot.AddMembers);
            var count = Math.Min(MostAtOnce, functions.Length);
            foreach (var function in functions[..count]) lua_pushcclosure(add.Stack.L, (delegate* unmanaged[Cdecl]<nint, int>)function, 0);
            add.Run(count, 0);
        }
    }

    /// <param name="name">Its script name.</param>
    /// <param name="constants">As in "Off=0,On=1".</param>
    public void AddEnum(string name, string constants)
    {
        using var call = new LuaCall(state, LuaSlot.AddEnum);
        call.Push(name, constants);
        call.Run(2, 0);
    }

    /// <summary>Makes the name callable: a script function given to it comes back as it is, and fits wherever the delegate is asked for.</summary>
    public void AddDelegate(string name)
    {
        using var call = new LuaCall(state, LuaSlot.AddDelegate);
        call.Push(name);
        call.Run(1, 0);
    }

    /// <summary>The nearest known class of an object.</summary>
    internal int IdOf(Type type)
    {
        if (ids.TryGetValue(type, out var id)) return id;
        id = type.BaseType is { } parent ? IdOf(parent) : 1;
        ids[type] = id;
        return id;
    }

    internal Type TypeOf(int id) => types[id];

    void AddClass(int id, string name, int parent)
    {
        using var call = new LuaCall(state, LuaSlot.AddClass);
        call.Push(id, name, parent);
        call.Run(3, 0);
    }
}
