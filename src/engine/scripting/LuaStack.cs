using System.Runtime.CompilerServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// The Lua stack, with the values that host and scripts exchange in the running call. A generated wrapper reads its arguments here by their
/// index, starting at 1, and pushes its results.
/// </summary>
/// <remarks>
/// PERF: This struct has a single field. It is passed on at every step of a call, and a single pointer stays in a register.
/// </remarks>
public readonly unsafe struct LuaStack
{
    internal readonly nint L;

    internal LuaStack(nint L) => this.L = L;

    internal LuaState State => LuaState.Current!;

    public int Count => lua_gettop(L);

    /// <summary>Begins a call from a script: the host uses the stack of the calling coroutine from now on.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static LuaStack Enter(nint L)
    {
        LuaState.Current!.running = L;
        return new(L);
    }

    /// <summary>
    /// Ends a call from a script with an error. The exception is stored, and the wrapper in boot.lua that made the call raises it as a Lua
    /// error.
    /// </summary>
    /// <param name="exception">The exception that ended the call.</param>
    /// <param name="member">Name and parameters of the called member, as in "Unit.Hit(self, damage)".</param>
    public int Fail(Exception exception, string member)
    {
        State.Errors.Remember(exception, member);
        lua_settop(L, 0);
        lua_pushlightuserdata(L, LuaCallbacks.Failed);
        return 1;
    }

    /// <summary>True when the value is nil, or when the argument is missing.</summary>
    public bool IsNil(int index) => lua_type(L, index) <= LuaKind.Nil;

    /// <summary>True when the value can be read as a T. Generated wrappers use this to choose between overloads.</summary>
    public bool Fits<T>(int index) => LuaConverter<T>.Instance.Fits(this, index);

    /// <summary>Reads a value. Throws when it has the wrong type, is nil or is a destroyed object.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Get<T>(int index)
    {
        var value = LuaConverter<T>.Instance.Read(this, index);
        var isMissing = !typeof(T).IsValueType && value is null;
        return isMissing ? throw Expected(index, LuaConverter<T>.Instance.Name) : value!;
    }

    /// <summary>Reads a value, and returns null for nil and for a destroyed object.</summary>
    public T? GetOrNil<T>(int index) where T : class => IsNil(index) ? null : LuaConverter<T>.Instance.Read(this, index);

    /// <summary>Reads a value, and returns null for nil if T can be null.</summary>
    internal T GetOrDefault<T>(int index)
    {
        var isNull = IsNil(index) && LuaConverter<T>.Instance.TakesNil;
        return isNull ? default! : Get<T>(index);
    }

    /// <summary>Returns the object whose member the script calls.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Self<T>() where T : class => State.Objects.Get(L, 1) as T ?? throw Expected(1, typeof(T).Name);

    /// <summary>
    /// Returns a reference to the struct whose member the script calls. So the member can change the struct itself instead of a copy.
    /// </summary>
    public ref T SelfStruct<T>() where T : struct
    {
        var boxed = State.Objects.Get(L, 1);
        if (boxed is not T) throw Expected(1, typeof(T).Name);
        return ref Unsafe.Unbox<T>(boxed);
    }

    /// <summary>Returns all arguments from an index on.</summary>
    public T[] Rest<T>(int index)
    {
        var count = Math.Max(0, Count - index + 1);
        var values = new T[count];
        for (var i = 0; i < count; i++) values[i] = GetOrDefault<T>(index + i);
        return values;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T>(T value) => LuaConverter<T>.Instance.Push(this, value);

    /// <summary>Returns the exception for a value of the wrong type.</summary>
    public Exception Expected(int index, string what)
    {
        if (!State.isReadingResult) return new LuaArgumentException(index, what, Describe(index));
        State.isReadingResult = false;
        return new LuaException($"a script returned the wrong thing: {what} expected, got {Describe(index)}", "");
    }

    /// <summary>Returns the exception for arguments that match no overload of a member.</summary>
    public Exception NoOverload(string member)
    {
        var arguments = new string[Count];
        for (var i = 0; i < arguments.Length; i++) arguments[i] = Describe(i + 1);
        return new ArgumentException($"no form of '{member}' takes ({string.Join(", ", arguments)})");
    }

    internal LuaKind Kind(int index) => lua_type(L, index);

    /// <summary>Reads a number. A string that contains a number is accepted too, as everywhere in Lua.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal double Number(int index)
    {
        int isNumber;
        var number = lua_tonumberx(L, index, &isNumber);
        return isNumber != 0 ? number : throw Expected(index, "number");
    }

    /// <summary>Returns the bytes of a string. They are valid only while the string is on the stack.</summary>
    internal ReadOnlySpan<byte> Bytes(int index)
    {
        nuint length;
        var bytes = lua_tolstring(L, index, &length);
        return new(bytes, checked((int)length));
    }

    internal void PushNumber(double value) => lua_pushnumber(L, value);

    internal void PushNil() => lua_pushnil(L);

    /// <summary>Pushes a function or value that boot.lua or vectors.lua has stored in the registry.</summary>
    internal void PushSlot(LuaSlot slot) => lua_rawgeti(L, Registry, (int)slot);

    /// <summary>Pushes a string that is made of the first bytes in the state's text buffer.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void PushBuffered(int length)
    {
        PushSlot(LuaSlot.MakeText);
        PushSlot(LuaSlot.TextBuffer);
        PushNumber(length);
        CallPushed(2);
    }

    /// <summary>
    /// Calls a function that has been pushed with its arguments, and replaces them by the results. Only for functions from boot.lua and
    /// vectors.lua, which fail only when memory runs out.
    /// </summary>
    internal void CallPushed(int argumentCount, int resultCount = 1)
    {
        var hasSucceeded = lua_pcall(L, argumentCount, resultCount, 0) == 0;
        if (hasSucceeded) return;
        var error = State.Errors.FromScript(LuaText.Decode(Bytes(-1)));
        lua_settop(L, -2);
        throw error;
    }

    /// <summary>
    /// Sets a field of a table. The table, the key and the value have to be pushed in this order. The table stays on the stack.
    /// </summary>
    internal void SetField()
    {
        // Insert the function rawset and a copy of the table below the key and the value.
        PushSlot(LuaSlot.RawSet);
        lua_insert(L, -3);
        lua_pushvalue(L, -4);
        lua_insert(L, -3);
        CallPushed(3, resultCount: 0);
    }

    string Describe(int index) => Kind(index) switch
    {
        LuaKind.None => "no value",
        LuaKind.Number => $"number {Number(index)}",
        LuaKind.Userdata when State.Objects.Get(L, index) is { } target => target.GetType().Name,
        LuaKind.Userdata when State.Objects.Holds(L, index) => "destroyed object",
        LuaKind.NativeData => "64-bit integer",
        var kind => kind.ToString().ToLowerInvariant(),
    };
}
