using System.Runtime.CompilerServices;
using static Trelm.Engine.NativeLua;

namespace Trelm.Engine;

/// <summary>
/// The values that pass between host and scripts in one running call. A generated wrapper reads its arguments here, by place from 1,
/// and pushes its results.
/// </summary>
/// <remarks>One pointer and no more: it is handed on at every step of a call, and in a register that costs nothing.</remarks>
public readonly unsafe struct LuaStack
{
    internal readonly nint L;

    internal LuaStack(nint L) => this.L = L;

    internal LuaState State => LuaState.Current!;

    public int Count => lua_gettop(L);

    /// <summary>Begins a call from a script.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static LuaStack Enter(nint L)
    {
        LuaState.Current!.running = L;
        return new(L);
    }

    /// <summary>Ends a call from a script that failed: the wrapper around it in Lua raises the error.</summary>
    /// <param name="exception">What went wrong.</param>
    /// <param name="member">Name and parameters, as in "Unit.Hit(self, damage)".</param>
    public int Fail(Exception exception, string member)
    {
        State.Errors.Remember(exception, member);
        lua_settop(L, 0);
        lua_pushlightuserdata(L, LuaCallbacks.Failed);
        return 1;
    }

    /// <summary>Nil, or not given at all.</summary>
    public bool IsNil(int index) => lua_type(L, index) <= LuaKind.Nil;

    /// <summary>Whether the value can be read as a T, which decides between overloads.</summary>
    public bool Fits<T>(int index) => LuaConverter<T>.Instance.Fits(this, index);

    /// <summary>Reads a value that must be there.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Get<T>(int index)
    {
        var value = LuaConverter<T>.Instance.Read(this, index);
        return typeof(T).IsValueType || value is not null ? value! : throw Expected(index, LuaConverter<T>.Instance.Name);
    }

    /// <summary>Reads a value for which the script may give nil, or an object that has been destroyed.</summary>
    public T? GetOrNil<T>(int index) where T : class => IsNil(index) ? null : LuaConverter<T>.Instance.Read(this, index);

    /// <summary>Reads a value; nil gives null, or the type's default.</summary>
    internal T GetOrDefault<T>(int index) => IsNil(index) && LuaConverter<T>.Instance.TakesNil ? default! : Get<T>(index);

    /// <summary>The object whose member is called.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T Self<T>() where T : class => State.Objects.Get(L, 1) as T ?? throw Expected(1, typeof(T).Name);

    /// <summary>The struct whose member is called, in its place, so that the member can change it.</summary>
    public ref T SelfStruct<T>() where T : struct
    {
        var boxed = State.Objects.Get(L, 1);
        if (boxed is not T) throw Expected(1, typeof(T).Name);
        return ref Unsafe.Unbox<T>(boxed);
    }

    /// <summary>All arguments from a place on.</summary>
    public T[] Rest<T>(int index)
    {
        var rest = new T[Math.Max(0, Count - index + 1)];
        for (var i = 0; i < rest.Length; i++) rest[i] = GetOrDefault<T>(index + i);
        return rest;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Push<T>(T value) => LuaConverter<T>.Instance.Push(this, value);

    /// <summary>The error for a value that does not fit.</summary>
    public Exception Expected(int index, string what)
    {
        if (!State.readsResult) return new LuaArgumentException(index, what, Describe(index));
        State.readsResult = false;
        return new LuaException($"a script returned the wrong thing: {what} expected, got {Describe(index)}", "");
    }

    /// <summary>The error for arguments that fit none of a member's forms.</summary>
    public Exception NoOverload(string member)
    {
        var kinds = new string[Count];
        for (var i = 0; i < kinds.Length; i++) kinds[i] = Describe(i + 1);
        return new ArgumentException($"no form of '{member}' takes ({string.Join(", ", kinds)})");
    }

    internal LuaKind Kind(int index) => lua_type(L, index);

    /// <summary>Numbers in texts count too, as everywhere in Lua.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal double Number(int index)
    {
        int isNumber;
        var number = lua_tonumberx(L, index, &isNumber);
        return isNumber != 0 ? number : throw Expected(index, "number");
    }

    /// <summary>The bytes of a string value; they stay valid while it is on the stack.</summary>
    internal ReadOnlySpan<byte> Bytes(int index)
    {
        nuint length;
        var bytes = lua_tolstring(L, index, &length);
        return new(bytes, checked((int)length));
    }

    internal void PushNumber(double value) => lua_pushnumber(L, value);

    internal void PushNil() => lua_pushnil(L);

    internal void PushShared(LuaSlot slot) => lua_rawgeti(L, Registry, (int)slot);

    /// <summary>Makes a string of the first bytes in the state's text buffer.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void PushBuffered(int length)
    {
        PushShared(LuaSlot.MakeText);
        PushShared(LuaSlot.TextBuffer);
        PushNumber(length);
        Make(2);
    }

    /// <summary>Replaces a pushed function and its arguments by its results. For the functions of boot.lua, which fail only for want of memory.</summary>
    internal void Make(int arguments, int results = 1)
    {
        if (lua_pcall(L, arguments, results, 0) == 0) return;
        var problem = State.Errors.FromScript(LuaText.Decode(Bytes(-1)));
        lua_settop(L, -2);
        throw problem;
    }

    /// <summary>Puts the value on top, under the key below it, into the table below that.</summary>
    internal void SetField()
    {
        PushShared(LuaSlot.RawSet);
        lua_insert(L, -3);
        lua_pushvalue(L, -4);
        lua_insert(L, -3);
        Make(3, results: 0);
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
