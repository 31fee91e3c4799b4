using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Connects host objects with the Lua values that represent them in scripts. Each object has only one such value at a time. A Lua value
/// counts as a host object only if its address is listed here.
/// </summary>
/// <remarks>
/// A host object may keep a script function that refers back to the object. Neither garbage collector sees this whole circle, so both stay
/// in memory until the object is destroyed or drops the function, or until the state closes.
/// </remarks>
sealed unsafe class LuaObjects
{
    readonly Dictionary<nint, Held> byAddress = [];
    readonly Dictionary<object, int> places = new(ReferenceEqualityComparer.Instance);
    readonly Stack<int> free = new();
    nint[] addresses = new nint[256];
    int count, swept;

    /// <summary>Number of host objects that scripts refer to.</summary>
    public int Count => byAddress.Count;

    /// <summary>Returns the host object behind a Lua value. Null if the object has been destroyed, and for other values.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public object? Get(nint L, int index)
    {
        ref var held = ref CollectionsMarshal.GetValueRefOrNullRef(byAddress, lua_touserdata(L, index));
        return Unsafe.IsNullRef(ref held) || held.Mortal is { IsDestroyed: true } ? null : held.Target;
    }

    /// <summary>True when the value is a host object, destroyed or not.</summary>
    public bool Holds(nint L, int index) => byAddress.ContainsKey(lua_touserdata(L, index));

    /// <summary>Pushes the Lua value of a host object, and makes one if the object has none.</summary>
    public void Push(LuaStack lua, object target)
    {
        var L = lua.L;
        if (places.TryGetValue(target, out var place))
        {
            lua.PushShared(LuaSlot.Objects);
            lua_rawgeti(L, -1, place);
            lua_remove(L, -2);
            if (lua_type(L, -1) == LuaKind.Userdata) return;
            // Lua has collected the old value, but not called Release for it yet. Make a new value at a new place; Release will free the
            // old one.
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

    /// <summary>Forgets the host object at this address, because Lua has collected its value.</summary>
    public void Release(nint address)
    {
        if (!byAddress.Remove(address, out var held)) return;
        if (held.Target is { } target && places.TryGetValue(target, out var latest) && latest == held.Place) places.Remove(target);
        addresses[held.Place] = 0;
        free.Push(held.Place);
    }

    /// <summary>Checks the next objects, up to the given number, and drops its references to those that have been destroyed.</summary>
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

    /// <param name="Target">The host object, or null after it has been destroyed and dropped.</param>
    /// <param name="Mortal">The same object if it is an engine object, which can be destroyed, else null.</param>
    /// <param name="Place">Index of the object's value in the Lua table of all host objects.</param>
    readonly record struct Held(object? Target, EngineObject? Mortal, int Place);
}
