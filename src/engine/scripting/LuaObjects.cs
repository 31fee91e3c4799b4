using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>The host objects that scripts hold: each has one script value while it lives. Only addresses known here are ever taken for an object.</summary>
sealed unsafe class LuaObjects
{
    readonly Dictionary<object, int> places = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<nint, int> addresses = [];
    readonly Stack<int> free = new();
    object?[] objects = new object?[256];
    int count, swept;

    /// <summary>How many objects the scripts hold.</summary>
    public int Count => addresses.Count;

    /// <summary>The object behind a script value; null for a destroyed one, and for a value that is no host object.</summary>
    public object? Get(nint L, int index)
    {
        if (!addresses.TryGetValue(lua_touserdata(L, index), out var place)) return null;
        var target = objects[place];
        return target is EngineObject { IsDestroyed: true } ? null : target;
    }

    /// <summary>Whether the value is a host object, destroyed or not.</summary>
    public bool Holds(nint L, int index) => addresses.ContainsKey(lua_touserdata(L, index));

    public void Push(LuaStack lua, object target)
    {
        var L = lua.L;
        if (places.TryGetValue(target, out var place))
        {
            lua.PushShared(LuaSlot.Objects);
            lua_rawgeti(L, -1, place);
            lua_remove(L, -2);
            if (lua_type(L, -1) == LuaKind.Userdata) return;
            // collected, though its release is still to come: that will free the old place
            lua_settop(L, -2);
        }
        place = free.Count > 0 ? free.Pop() : ++count;
        if (place >= objects.Length) Array.Resize(ref objects, objects.Length * 2);
        lua.PushShared(LuaSlot.NewObject);
        lua_pushnumber(L, place);
        lua_pushnumber(L, lua.State.Classes.IdOf(target.GetType()));
        lua.Make(2);
        objects[place] = target;
        places[target] = place;
        addresses[lua_touserdata(L, -1)] = place;
    }

    public void Release(nint address)
    {
        if (!addresses.Remove(address, out var place)) return;
        if (objects[place] is { } target && places.TryGetValue(target, out var latest) && latest == place) places.Remove(target);
        objects[place] = null;
        free.Push(place);
    }

    /// <summary>Looks through a part of the objects, and lets go of those that have been destroyed.</summary>
    public void Sweep(int most)
    {
        for (; most > 0 && count > 0; most--)
        {
            swept = swept % count + 1;
            if (objects[swept] is not EngineObject { IsDestroyed: true } target) continue;
            places.Remove(target);
            objects[swept] = null;
        }
    }

    public void Clear()
    {
        addresses.Clear();
        places.Clear();
        Array.Clear(objects);
    }
}
