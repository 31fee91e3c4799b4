namespace Trelm.Battle;

/// <summary>The soldier stands in its place.</summary>
public sealed class InfantryStateIdle : UnitStateIdle<InstancedInfantry>
{
    protected override EMoveStyle Style => EMoveStyle.E_ForceDir;
}
