namespace Trelm.Engine.Tests;

public sealed class LuaStateTests : IDisposable
{
    readonly LuaState lua = new();

    public LuaStateTests() => ScriptBindings.Register(lua.Classes);

    public void Dispose() => lua.Dispose();

    [Theory]
    [InlineData("return Soldier.Add(1, 2)", 3)]
    [InlineData("return Soldier.New('x'):Distance(5)", 105)]
    [InlineData("local s = Soldier.New('x') s.Health = 4 return s.Health", 4)]
    [InlineData("return Soldier.Rank.Sergeant", 5)]
    [InlineData("return Soldier.New('x'):Move(Vector3.New(1, 2, 3)).z", 4)]
    public void Scripts_use_marked_members(string script, double expected) => Assert.Equal(expected, lua.RunText<double>(script));
}
