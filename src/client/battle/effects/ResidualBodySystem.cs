namespace Trelm.Battle;

/// <summary>Keeps what is left of a fight: dead figures, which sink and go back to their pools, and effects that fade.</summary>
[Exposed]
public sealed class ResidualBodySystem
{
    /// <summary>The dead figure is the keeper's from now on. One that it has already stays for the new time.</summary>
    /// <param name="delayRemoveTime">In seconds.</param>
    public void AddBody(InstancedCombatUnit unit, float delayRemoveTime) { }

    /// <inheritdoc cref="AddBody"/>
    public void AddFx(string resId, GameObject? go, float delayRemoveTime) { }

    public void Update() { }

    /// <summary>Gives everything back at once.</summary>
    public void Clear() { }

    public void OnRestartGame() => Clear();
    public void OnChangeMap() => Clear();

    public static void LuaCallClear() => EntityAdminUtil.Running?.residualBodySys.Clear();
}
