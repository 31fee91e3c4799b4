using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>The host classes that the scripts of one Lua state can use. The generated bindings register them here.</summary>
public sealed unsafe class LuaClasses
{
    /// <summary>Id of the class for objects whose own class is not registered. Scripts can only pass such objects on.</summary>
    const int HostObjectId = 1;

    /// <summary>Greatest number of functions that are passed to Lua in one call. The Lua stack always has room for this many.</summary>
    const int BatchSize = 16;

    readonly LuaState state;

    /// <summary>
    /// The class id of each type that was used so far. A type that is not registered has the id of its nearest registered base class.
    /// </summary>
    readonly Dictionary<Type, int> ids = [];

    /// <summary>The registered classes; the index is their id. The id 0 stands for no class.</summary>
    readonly List<Type> types = [typeof(void), typeof(object)];

    internal LuaClasses(LuaState state)
    {
        this.state = state;
        ids[typeof(object)] = HostObjectId;
        AddClass(HostObjectId, "HostObject", parentId: 0);
    }

    /// <summary>
    /// Registers a class with its members, or adds members to a class that is registered already. Base classes have to be registered first.
    /// </summary>
    /// <param name="type">The class of the host.</param>
    /// <param name="name">
    /// Name of the class in scripts. A dot separates it from the table of its module, as in "Hexagons.Updatable".
    /// </param>
    /// <param name="members">Kind, number of results and name of each member, as in "methods1 Hit,getters Health,setters Health".</param>
    /// <param name="functions">Pointers to the generated functions through which Lua calls the members, in the same order.</param>
    public void Add(Type type, string name, string members, ReadOnlySpan<nint> functions)
    {
        // A type that is not registered can have an id, too: IdOf stores that of its nearest registered base class.
        var isRegistered = ids.TryGetValue(type, out var id) && types[id] == type;
        if (!isRegistered)
        {
            id = types.Count;
            var parentId = type.BaseType is { } parent ? IdOf(parent) : 0;
            AddClass(id, name, parentId);
            types.Add(type);
            ids[type] = id;
        }
        // Pass the names of all members first, and then their functions in the same order.
        using (var list = new LuaCall(state, LuaSlot.ListMembers))
        {
            list.Push(id, members);
            list.Run(argumentCount: 2, resultCount: 0);
        }
        while (!functions.IsEmpty)
        {
            using var add = new LuaCall(state, LuaSlot.AddMembers);
            var count = Math.Min(BatchSize, functions.Length);
            foreach (var function in functions[..count])
                lua_pushcclosure(add.Stack.L, (delegate* unmanaged[Cdecl]<nint, int>)function, upvalues: 0);
            add.Run(count, resultCount: 0);
            functions = functions[count..];
        }
    }

    /// <summary>Registers an enum, for which scripts get a table of its constants.</summary>
    /// <param name="name">Name of the enum in scripts.</param>
    /// <param name="constants">Names and values, as in "Off=0,On=1".</param>
    public void AddEnum(string name, string constants)
    {
        using var call = new LuaCall(state, LuaSlot.AddEnum);
        call.Push(name, constants);
        call.Run(argumentCount: 2, resultCount: 0);
    }

    /// <summary>
    /// Registers a delegate type. Scripts can call its name like a constructor, which returns the given function unchanged. They need not
    /// do this, because plain functions are accepted wherever the host expects a delegate.
    /// </summary>
    public void AddDelegate(string name)
    {
        using var call = new LuaCall(state, LuaSlot.AddDelegate);
        call.Push(name);
        call.Run(argumentCount: 1, resultCount: 0);
    }

    /// <summary>
    /// Returns the id of the class that scripts see for a type: its own if it is registered, or else that of its nearest registered base
    /// class.
    /// </summary>
    internal int IdOf(Type type)
    {
        if (ids.TryGetValue(type, out var id)) return id;
        id = type.BaseType is { } parent ? IdOf(parent) : HostObjectId;
        ids[type] = id;
        return id;
    }

    /// <summary>Returns the registered class with this id.</summary>
    internal Type TypeOf(int id) => types[id];

    /// <summary>Makes a class without members in Lua.</summary>
    void AddClass(int id, string name, int parentId)
    {
        using var call = new LuaCall(state, LuaSlot.AddClass);
        call.Push(id, name, parentId);
        call.Run(argumentCount: 3, resultCount: 0);
    }
}
