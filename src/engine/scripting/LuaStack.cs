using System.Runtime.CompilerServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// The Lua stack, on which host and scripts exchange values during a call. When a script calls a member of the host, the generated wrapper
/// reads the arguments from the stack by their index, starting at 1, and pushes the results.
/// </summary>
/// <remarks>
/// PERF: This struct has only one field, so that it stays in a register while it is passed from method to method.
/// </remarks>
public readonly unsafe struct LuaStack
{
    /// <summary>Pointer to the coroutine (lua_State) to which the stack belongs.</summary>
    internal readonly nint L;

    internal LuaStack(nint L) => this.L = L;

    internal LuaState State => LuaState.Current!;

    /// <summary>Number of values on the stack.</summary>
    public int Count => lua_gettop(L);

    /// <summary>
    /// Called when a script calls the host, with the calling coroutine. Calls from the host to scripts use its stack from now on.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static LuaStack Enter(nint L)
    {
        LuaState.Current!.running = L;
        return new(L);
    }

    /// <summary>
    /// Called when a member that a script has called throws an exception. Stores the exception, and returns the value FAILED to the Lua
    /// wrapper of the member, which raises a Lua error.
    /// </summary>
    /// <param name="exception">The exception that ended the call.</param>
    /// <param name="member">Name and parameters of the called member, as in "Unit.Hit(self, damage)".</param>
    /// <returns>The number of results on the stack.</returns>
    public int Fail(Exception exception, string member)
    {
        State.Errors.Remember(exception, member);
        lua_settop(L, 0);
        lua_pushlightuserdata(L, LuaCallbacks.Failed);
        return 1;
    }

    /// <summary>Returns true when the value is nil, or when there is no such argument.</summary>
    public bool IsNil(int index) => lua_type(L, index) <= LuaKind.Nil;

    /// <summary>
    /// Returns true when the value can be read as a T. Generated wrappers choose between the overloads of a method with this.
    /// </summary>
    public bool Fits<T>(int index) => LuaConverter<T>.Instance.Fits(this, index);

    /// <summary>Reads a value. Throws when it has the wrong type, is nil or is a destroyed object.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Get<T>(int index)
    {
        var value = LuaConverter<T>.Instance.Read(this, index);
        var isMissing = !typeof(T).IsValueType && value is null;
        return isMissing ? throw Expected(index, LuaConverter<T>.Instance.Name) : value!;
    }

    /// <summary>Reads an object that may be missing. Returns null for nil and for a destroyed object.</summary>
    public T? GetOrNil<T>(int index) where T : class => IsNil(index) ? null : LuaConverter<T>.Instance.Read(this, index);

    /// <summary>Reads a value. If T can be null, nil becomes null. Otherwise nil is an error.</summary>
    internal T GetOrDefault<T>(int index)
    {
        var isNull = IsNil(index) && LuaConverter<T>.Instance.TakesNil;
        return isNull ? default! : Get<T>(index);
    }

    /// <summary>Returns the object whose member the script calls. It is the first argument.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Self<T>() where T : class => State.Objects.Get(L, 1) as T ?? throw Expected(1, typeof(T).Name);

    /// <summary>Returns a reference to the struct whose member the script calls, so that the member can change the struct.</summary>
    public ref T SelfStruct<T>() where T : struct
    {
        var boxed = State.Objects.Get(L, 1);
        if (boxed is not T) throw Expected(1, typeof(T).Name);
        return ref Unsafe.Unbox<T>(boxed);
    }

    /// <summary>Returns the arguments from an index to the last one, for a method with a variable number of parameters.</summary>
    public T[] Rest<T>(int index)
    {
        var count = Math.Max(0, Count - index + 1);
        var values = new T[count];
        for (var i = 0; i < count; i++) values[i] = GetOrDefault<T>(index + i);
        return values;
    }

    /// <summary>Pushes a value, which is converted to its Lua type.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T>(T value) => LuaConverter<T>.Instance.Push(this, value);

    /// <summary>Returns the exception to throw for a value of the wrong type.</summary>
    public Exception Expected(int index, string what)
    {
        if (!State.isReadingResult) return new LuaArgumentException(index, what, Describe(index));
        State.isReadingResult = false;
        return new LuaException($"a script function returned a wrong value: {what} expected, got {Describe(index)}", "");
    }

    /// <summary>Returns the exception to throw for arguments that match no overload of a member.</summary>
    public Exception NoOverload(string member)
    {
        var arguments = new string[Count];
        for (var i = 0; i < arguments.Length; i++) arguments[i] = Describe(i + 1);
        return new ArgumentException($"no overload of '{member}' takes ({string.Join(", ", arguments)})");
    }

    /// <summary>Returns the type of a value.</summary>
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

    /// <summary>Pushes a Lua string that is made of the first bytes in the <see cref="LuaTextBuffer"/>.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void PushBuffered(int length)
    {
        PushSlot(LuaSlot.MakeText);
        PushSlot(LuaSlot.TextBuffer);
        PushNumber(length);
        CallPushed(argumentCount: 2);
    }

    /// <summary>
    /// Calls a function that has been pushed with its arguments, and replaces them all with the results. Only for the functions in <see
    /// cref="LuaSlot"/>, whose only possible error is a lack of memory.
    /// </summary>
    internal void CallPushed(int argumentCount, int resultCount = 1)
    {
        var hasSucceeded = lua_pcall(L, argumentCount, resultCount, handler: 0) == 0;
        if (hasSucceeded) return;
        var error = State.Errors.FromScript(LuaText.Decode(Bytes(-1)));
        lua_pop(L, 1);
        throw error;
    }

    /// <summary>Pushes a new table with room for this number of list items and of named fields.</summary>
    internal void PushTable(int itemCount, int fieldCount)
    {
        PushSlot(LuaSlot.NewTable);
        PushNumber(itemCount);
        PushNumber(fieldCount);
        CallPushed(argumentCount: 2);
    }

    /// <summary>
    /// Sets a field of a table. The table, the key and the value have to be pushed in this order. The table stays on the stack.
    /// </summary>
    internal void SetField()
    {
        // The table may have to grow, and if there is no memory for it, Lua raises an error. CallPushed can catch this error, so call Lua's
        // function rawset through it. The comments show the stack after each step.
        PushSlot(LuaSlot.RawSet);       // table, key, value, rawset
        lua_insert(L, -3);              // table, rawset, key, value
        lua_pushvalue(L, -4);           // table, rawset, key, value, table
        lua_insert(L, -3);              // table, rawset, table, key, value
        CallPushed(argumentCount: 3, resultCount: 0);
    }

    /// <summary>Returns the type of a value for error messages.</summary>
    string Describe(int index) => Kind(index) switch
    {
        LuaKind.None => "no value",
        LuaKind.Number => $"number {Number(index)}",
        LuaKind.Userdata when State.Objects.Get(L, index) is { } target => target.GetType().Name,
        LuaKind.Userdata when State.Objects.IsHostObject(L, index) => "destroyed object",
        LuaKind.NativeData => "64-bit integer",
        var kind => kind.ToString().ToLowerInvariant(),
    };
}
