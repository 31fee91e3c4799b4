namespace Trelm.Battle;

/// <summary>The troop moves from one garrison to another within a given time.</summary>
public sealed class CombatTroopStateGarrisonMove : CombatTroopStatePlacing
{
    Vector3 _startPos;

    /// <summary>Seconds since the move began.</summary>
    float _time;

    /// <summary>Moves the army at an even speed, so that it arrives in the given time. The figures walk there on their own.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        var duration = mParams.floatVal1;
        var targetPos = mParams.vec3Val1;
        var position = _time <= duration ? Maths.Lerp(_startPos, targetPos, _time / duration) : targetPos;
        mAgent.BindedArmy?.SetObjPos(position);
        _time += dt;
        mAgent.selectedHalo?.UpdateRot(dt, mAgent.forward);
    }

    protected override void Begin(FSMChangeStateParam param)
    {
        _startPos = mAgent.GetPosition();
        _time = 0f;
    }

    /// <summary>Sends each figure to its own place around the target.</summary>
    protected override void RefreshUnitToPerform()
    {
        var targetPos = mParams.vec3Val1;
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToPerform(targetPos + unit.GetOffsetPosInTroop(), inTargetRot: null);
    }
}
