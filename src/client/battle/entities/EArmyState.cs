namespace Trelm.Battle;

/// <summary>The state of an army, as reported by the server.</summary>
[Exposed]
public enum EArmyState
{
    Idle, Move, Attack, Garrison, Garrison_Attack, Garrison_Wait, Garrison_Move, Garrison_In, Garrison_Out,
    Bunker_Transfer_In, Bunker_Transfer_Out, Bunker_Idle, Bunker_Attack,
}
