using static Trelm.Battle.CombatTroopFSM;

namespace Trelm.Battle;

/// <summary>The orders that a troop accepts. Its state machine carries them out.</summary>
public partial class CombatTroopIns
{
    /// <summary>Makes the troop march along a path.</summary>
    /// <param name="inPathIds">Ids of the map nodes on the path.</param>
    /// <param name="inIsStart">
    /// True starts a new path. False continues the current path: the new nodes replace its end from the first common node on.
    /// </param>
    public void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart) =>
        _combatTroopFSM?.ChangeState(E_State.Move, new() { intlistVal1 = inPathIds, boolVal1 = inIsStart });

    /// <summary>Makes the troop fight. The path of a march is dropped.</summary>
    public void ChangeStateToAttack()
    {
        if (_combatTroopFSM is null or { State: E_State.Attack }) return;
        _bindedArmy?._movePathIds?.Clear();
        _combatTroopFSM.ChangeState(E_State.Attack);
    }

    public void ChangeStateToIdle() => _combatTroopFSM?.ChangeState(E_State.Idle);

    /// <summary>Marks the troop as dead, and shows the chest on the map that was hidden while the troop lived.</summary>
    public void ChangeStateToDead()
    {
        _combatTroopFSM?.ChangeState(E_State.Dead);
        ShowMapChest();
    }

    /// <summary>Makes the guns of the troop dig in, which takes some time.</summary>
    /// <param name="inTimeRemaining">Seconds until the emplacement is finished.</param>
    /// <param name="inTimeTotal">Not used.</param>
    /// <param name="inIsCreate">True for a troop that was just created: its guns are put in their places at once.</param>
    public void ChangeStateToEntrenchment(float inTimeRemaining, float inTimeTotal, bool inIsCreate) =>
        _combatTroopFSM?.ChangeState(
            E_State.Entrenchment, new() { floatVal1 = inTimeRemaining, floatVal2 = inTimeTotal, boolVal1 = inIsCreate });

    /// <summary>Moves the troop to another position at once.</summary>
    public void Teleport(Vector3 inPos, bool showEffect) =>
        _combatTroopFSM?.ChangeState(E_State.Teleport, new() { vec3Val1 = inPos, boolVal1 = showEffect });

    /// <summary>Gives the figures of the troop their places in a garrison.</summary>
    /// <param name="inPos">The places, as three numbers each.</param>
    /// <param name="inRot">The direction in which the figure at each place looks, as three numbers each.</param>
    /// <param name="isTeleport">True puts the figures in their places at once, false lets them walk there.</param>
    public void ChangeStateToGarrison(List<float>? inPos, List<float>? inRot, bool isTeleport)
    {
        var positions = ConvertLuaTableToListVec3(inPos);
        var directions = ConvertLuaTableToListVec3(inRot);
        // Ignore a garrison without places: no figure could stand there.
        if (positions.Count == 0 || directions.Count == 0) return;
        if (_combatTroopFSM is null or { State: E_State.Garrison }) return;
        _combatTroopFSM.ChangeState(E_State.Garrison, new() { listVec3_1 = positions, listVec3_2 = directions, boolVal1 = isTeleport });
    }

    public void ChangeStateToGarrionIn(Vector3 inTargetPos) => Enter(E_State.GarrisonIn, inTargetPos);
    public void ChangeStateToGarrionOut(Vector3 inTargetPos) => Enter(E_State.GarrisonOut, inTargetPos);
    public void ChangeStateToGarrionAttack(Vector3 inTargetPos) => Enter(E_State.GarrisonAttack, inTargetPos);
    public void ChangeStateToGarrionWait(Vector3 inTargetPos) => Enter(E_State.GarrisonWait, inTargetPos);

    /// <summary>Moves the troop from one garrison to another.</summary>
    /// <param name="inCostTime">Duration of the move in seconds. With 0, the order is ignored.</param>
    public void ChangeStateToGarrionMove(Vector3 inTargetPos, float inCostTime)
    {
        if (inCostTime > 0f) _combatTroopFSM?.ChangeState(E_State.GarrisonMove, new() { floatVal1 = inCostTime, vec3Val1 = inTargetPos });
    }

    public void ChangeStateToBunkerIn() => Enter(E_State.BunkerIn);
    public void ChangeStateToBunkerOut() => Enter(E_State.BunkerOut);
    public void ChangeStateToBunkerIdle() => Enter(E_State.BunkerIdle);
    public void ChangeStateToBunkerAttack() => Enter(E_State.BunkerAttack);

    /// <summary>
    /// Converts a list of numbers, in which every three are the coordinates of a vector, to these vectors. One or two numbers that are left
    /// over at the end are ignored.
    /// </summary>
    public static List<Vector3> ConvertLuaTableToListVec3(List<float>? numbers)
    {
        List<Vector3> vectors = [];
        if (numbers is null) return vectors;
        for (var i = 0; i + 2 < numbers.Count; i += 3) vectors.Add(new(numbers[i], numbers[i + 1], numbers[i + 2]));
        return vectors;
    }

    /// <summary>Turns the troop towards the unit that its army fights.</summary>
    internal void FaceBattleTarget()
    {
        if (_bindedArmy is not { } army) return;
        var target = MapUnitUtil.GetUnit(army.BattleTargetOwnerId, army.BattleTargetUniqueId);
        if (target is not null) forward = (target.GetPos() - _pos).Normalised();
    }

    /// <summary>Changes to another state. Nothing happens when the troop is already in this state.</summary>
    void Enter(E_State state, Vector3 target = default)
    {
        if (_combatTroopFSM is null || _combatTroopFSM.State == state) return;
        _combatTroopFSM.ChangeState(state, new() { vec3Val1 = target });
    }
}
