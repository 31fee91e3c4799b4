using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures opening a Lua state with as many exposed classes as the whole game has. The baseline is a state without these classes.
/// </summary>
public unsafe class StateStart
{
    const int Classes = 500, MembersEach = 10;

    // Any classes will do, so these are the first of the .NET library.
    readonly Type[] types =
    [
        .. typeof(object).Assembly.GetTypes().Where(type => type.IsClass && type.BaseType == typeof(object)).Take(Classes),
    ];

    /// <summary>The members of each class, in the format of the generated bindings.</summary>
    readonly string members = string.Join(',', Enumerable.Range(0, MembersEach).Select(i => $"methods1 Member{i}"));
    readonly nint[] functions = [.. Enumerable.Repeat((nint)(delegate* unmanaged[Cdecl]<nint, int>)&Nothing, MembersEach)];
    readonly string[] names = [.. Enumerable.Range(0, Classes).Select(i => $"Class{i}")];

    [Benchmark(Baseline = true)]
    public void Bare() => new LuaState().Dispose();

    [Benchmark]
    public void With5000Members()
    {
        using var lua = new LuaState();
        for (var i = 0; i < Classes; i++) lua.Classes.Add(types[i], names[i], members, functions);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Nothing(nint L) => 0;
}
