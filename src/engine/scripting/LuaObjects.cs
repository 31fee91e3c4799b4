using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// Connects host objects with the Lua values that represent them in scripts. An object has only one such value at a time. A Lua value is
/// only accepted as a host object if its address is stored here, so scripts cannot forge one.
/// </summary>
/// <remarks>
/// A host object may keep a script function that refers back to the object. Neither garbage collector sees this whole circle, so both stay
/// in memory until the object is destroyed or drops the function, or until the state closes.
/// </remarks>
sealed unsafe class LuaObjects
{
    /// <summary>The entry of each host object, by the address of its Lua value.</summary>
    readonly Dictionary<nint, Entry> byAddress = [];

    /// <summary>The index of each host object. Lua stores the object's value at this index of its own table.</summary>
    readonly Dictionary<object, int> indices = new(ReferenceEqualityComparer.Instance);

    /// <summary>Indices that have been used and are free again.</summary>
    readonly Stack<int> freeIndices = new();

    /// <summary>The address of the Lua value at each index, or 0 for a free index. Indices start at 1.</summary>
    nint[] addresses = new nint[256];

    /// <summary>The greatest index that was ever used.</summary>
    int lastIndex;

    /// <summary>The index that <see cref="ReleaseDestroyed"/> has checked last.</summary>
    int lastCheckedIndex;

    /// <summary>Number of host objects that scripts refer to.</summary>
    public int Count => byAddress.Count;

    /// <summary>Returns the host object behind a Lua value. Null if the object has been destroyed, and for other values.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public object? Get(nint L, int index)
    {
        ref var entry = ref CollectionsMarshal.GetValueRefOrNullRef(byAddress, lua_touserdata(L, index));
        var isHostObject = !Unsafe.IsNullRef(ref entry);
        return isHostObject && entry.EngineTarget is not { IsDestroyed: true } ? entry.Target : null;
    }

    /// <summary>Returns true when the value represents a host object, even if this object has been destroyed.</summary>
    public bool IsHostObject(nint L, int index) => byAddress.ContainsKey(lua_touserdata(L, index));

    /// <summary>Pushes the Lua value of a host object, and makes one if the object has none.</summary>
    public void Push(LuaStack lua, object target)
    {
        var L = lua.L;
        if (indices.TryGetValue(target, out var index))
        {
            // Read the existing value from the Lua table of all host objects.
            lua.PushSlot(LuaSlot.Objects);
            lua_rawgeti(L, -1, index);
            lua_remove(L, -2);
            if (lua_type(L, -1) == LuaKind.Userdata) return;
            // Lua has collected the old value, but has not called Release for it yet, which will free the old index. Make a new value with
            // a new index.
            lua_pop(L, 1);
        }

        // Make a new value with a free index. Lua adds it to the table of all host objects.
        index = freeIndices.Count > 0 ? freeIndices.Pop() : ++lastIndex;
        if (index >= addresses.Length) Array.Resize(ref addresses, addresses.Length * 2);
        lua.PushSlot(LuaSlot.NewObject);
        lua_pushnumber(L, index);
        lua_pushnumber(L, lua.State.Classes.IdOf(target.GetType()));
        lua.CallPushed(argumentCount: 2);
        var address = lua_touserdata(L, -1);
        indices[target] = index;
        addresses[index] = address;
        byAddress[address] = new(target, target as EngineObject, index);
    }

    /// <summary>
    /// Called when Lua has collected the value that represented a host object. Forgets the value, and frees its index.
    /// </summary>
    /// <param name="address">Address of the collected Lua value.</param>
    public void Release(nint address)
    {
        if (!byAddress.Remove(address, out var entry)) return;
        if (entry.Target is { } hostObject)
        {
            // The host object may have got a new Lua value since then. Its index is now that of the new value, and has to stay.
            var hasNoNewerValue = indices.TryGetValue(hostObject, out var currentIndex) && currentIndex == entry.Index;
            if (hasNoNewerValue) indices.Remove(hostObject);
        }
        addresses[entry.Index] = 0;
        freeIndices.Push(entry.Index);
    }

    /// <summary>
    /// Checks a number of objects, and drops the references to those that have been destroyed, so that .NET can free their memory. The next
    /// call continues with the objects after them.
    /// </summary>
    public void ReleaseDestroyed(int maxCount)
    {
        if (lastIndex == 0) return;
        for (var i = 0; i < maxCount; i++)
        {
            // Continue with the next index, or with index 1 after the last one.
            lastCheckedIndex = lastCheckedIndex % lastIndex + 1;
            ref var entry = ref CollectionsMarshal.GetValueRefOrNullRef(byAddress, addresses[lastCheckedIndex]);
            if (Unsafe.IsNullRef(ref entry) || entry.EngineTarget is not { IsDestroyed: true }) continue;
            indices.Remove(entry.EngineTarget);
            // Keep the entry without its object until Lua collects the value and calls Release.
            entry = new(null, null, lastCheckedIndex);
        }
    }

    /// <summary>Forgets all objects, because the Lua state closes.</summary>
    public void Clear()
    {
        byAddress.Clear();
        indices.Clear();
    }

    /// <summary>A Lua value that represents a host object.</summary>
    /// <param name="Target">The host object, or null after it has been destroyed and dropped.</param>
    /// <param name="EngineTarget">The same object if it is an engine object, which can be destroyed, else null.</param>
    /// <param name="Index">Index of the object's value in the Lua table of all host objects.</param>
    readonly record struct Entry(object? Target, EngineObject? EngineTarget, int Index);
}
