using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The gun's place in the emplacement of its troop.</summary>
public sealed partial class InstancedTowedArtillery
{
    /// <summary>Rolls to its place, and turns to the target there.</summary>
    internal void UpdateEmbattlePos(float dt, InstancedCombatUnit? target)
    {
        if (!TakePlace(out var place)) return;
        isEmbattleComplete = Vector2.Distance(place.XZ(), position2D) <= ConstantDefine.kCombatNearPosDist;
        if (!isEmbattleComplete) Move(InstancedForceManager.GetCohesionForce(place, m_position, 0f), EMoveStyle.E_ForceDir, dt, isBattle: true);
        else
        {
            StopMove();
            if (target is not null) UpdateRot((target.positionXZPlane - positionXZPlane).Normalised(), MeshDataProxy.FightRotSpeed * dt);
        }
    }

    /// <summary>Stands in its place at once.</summary>
    internal void SetEmbattlePos()
    {
        if (!TakePlace(out var place)) return;
        SetPosition(place);
        SetForward(_troop!.CalcInitForwardDir());
    }

    /// <summary>All guns of the troop stand in their places.</summary>
    internal bool isTroopEmbattleComplete()
    {
        if (_troop?.m_units is not { } units) return false;
        foreach (var unit in units)
            if (unit is InstancedTowedArtillery { isEmbattleComplete: false }) return false;
        return true;
    }

    /// <summary>Where all places are taken it rolls to the troop itself, and asks again.</summary>
    bool TakePlace(out Vector3 place)
    {
        place = default;
        if (_troop is not { artilleryEmbattle: { } places } troop) return false;
        if (embattlePos == Vector3.Zero) embattlePos = places.GetEmbattlePos(this);
        place = troop.GetPosition() + embattlePos;
        return true;
    }
}
