using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>The host objects that scripts hold: each has one script value while it lives. Only addresses known here are ever taken for an object.</summary>
/// <remarks>
/// An object that keeps a script function which in turn holds the object stays until it is destroyed, drops the function, or the state closes:
/// neither collector sees the whole circle.
/// </remarks>
sealed unsafe class LuaObjects
{
    readonly Dictionary<nint, Held> byAddress = [];
    readonly Dictionary<object, int> places = new(ReferenceEqualityComparer.Instance);
    readonly Stack<int> free = new();
    nint[] addresses = new nint[256];
    int count, swept;

    /// <summary>How many objects the scripts hold.</summary>
    public int Count => byAddress.Count;

    /// <summary>The object behind a script value; null for a destroyed one, and for a value that is no host object.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public object? Get(nint L, int index)
    {
        ref var held = ref CollectionsMarshal.GetValueRefOrNullRef(byAddress, lua_touserdata(L, index));
        return Unsafe.IsNullRef(ref held) || held.Mortal is { IsDestroyed: true } ? null : held.Target;
    }

    /// <summary>Whether the value is a host object, destroyed or not.</summary>
    public bool Holds(nint L, int index) => byAddress.ContainsKey(lua_touserdata(L, index));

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
        if (place >= addresses.Length) Array.Resize(ref addresses, addresses.Length * 2);
        lua.PushShared(LuaSlot.NewObject);
        lua_pushnumber(L, place);
        lua_pushnumber(L, lua.State.Classes.IdOf(target.GetType()));
        lua.Make(2);
        places[target] = place;
        addresses[place] = lua_touserdata(L, -1);
        byAddress[addresses[place]] = new(target, target as EngineObject, place);
    }

    public void Release(nint address)
    {
        if (!byAddress.Remove(address, out var held)) return;
        if (held.Target is { } target && places.TryGetValue(target, out var latest) && latest == held.Place) places.Remove(target);
        addresses[held.Place] = 0;
        free.Push(held.Place);
    }

    /// <summary>Looks through a part of the objects, and lets go of those that have been destroyed.</summary>
    public void Sweep(int most)
    {
        for (; most > 0 && count > 0; most--)
        {
            swept = swept % count + 1;
            ref var held = ref CollectionsMarshal.GetValueRefOrNullRef(byAddress, addresses[swept]);
            if (Unsafe.IsNullRef(ref held) || held.Mortal is not { IsDestroyed: true }) continue;
            places.Remove(held.Mortal);
            held = new(null, null, swept);
        }
    }

    public void Clear()
    {
        byAddress.Clear();
        places.Clear();
    }

    /// <param name="Target">Null once it was destroyed and let go.</param>
    /// <param name="Mortal">The same, if it can be destroyed.</param>
    /// <param name="Place">Where Lua keeps its value.</param>
    readonly record struct Held(object? Target, EngineObject? Mortal, int Place);
}
