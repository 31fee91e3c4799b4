namespace Trelm.Battle;

/// <summary>Orders, which its state machine carries out.</summary>
public partial class CombatTroopIns
{
    /// <param name="inPathIds">Nodes on the way.</param>
    /// <param name="inIsStart">The way begins anew.</param>
    public void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart) { }
    public void ChangeStateToAttack() { }
    public void ChangeStateToIdle() { }
    public void ChangeStateToDead() { }

    /// <summary>Guns dig in.</summary>
    public void ChangeStateToEntrenchment(float inTimeRemaining, float inTimeTotal, bool inIsCreate) { }
    public void Teleport(Vector3 inPos, bool showEffect) { }

    /// <param name="inPos">Three numbers for each place.</param>
    /// <param name="inRot">Three numbers for each direction.</param>
    public void ChangeStateToGarrison(List<float>? inPos, List<float>? inRot, bool isTeleport) { }
    public void ChangeStateToGarrionIn(Vector3 inTargetPos) { }
    public void ChangeStateToGarrionOut(Vector3 inTargetPos) { }
    public void ChangeStateToGarrionAttack(Vector3 inTargetPos) { }
    public void ChangeStateToGarrionWait(Vector3 inTargetPos) { }
    public void ChangeStateToGarrionMove(Vector3 inTargetPos, float inCostTime) { }
    public void ChangeStateToBunkerIn() { }
    public void ChangeStateToBunkerOut() { }
    public void ChangeStateToBunkerIdle() { }
    public void ChangeStateToBunkerAttack() { }

    /// <summary>Every three numbers are a vector.</summary>
    public static List<Vector3> ConvertLuaTableToListVec3(List<float>? numbers) => [];
}
