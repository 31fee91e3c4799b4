namespace Trelm.Battle;

/// <summary>The soldier stands at its place in the troop.</summary>
public sealed class InfantryStateIdle : UnitStateIdle<InstancedInfantry>
{
    protected override EMoveStyle Style => EMoveStyle.E_ForceDir;
}
