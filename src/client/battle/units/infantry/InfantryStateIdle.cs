namespace Trelm.Battle;

/// <summary>The soldier stands in its place.</summary>
public sealed class InfantryStateIdle : FSMStateBase<InstancedInfantry>;
