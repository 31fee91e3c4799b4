using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Moves the gun to its place in the emplacement. This is the fortified position in which the guns of a troop fight.</summary>
public sealed partial class InstancedTowedArtillery
{
    /// <summary>Moves the gun towards its place in the emplacement. Once there, the gun turns towards its target.</summary>
    internal void UpdateEmbattlePos(float dt, InstancedCombatUnit? target)
    {
        if (!TryGetPlace(out var place)) return;
        isEmbattleComplete = Vector2.Distance(place.XZ(), position2D) <= ConstantDefine.kCombatNearPosDist;
        if (!isEmbattleComplete)
        {
            // The pull grows with the time t. By passing 0 in each frame, the gun is pulled with the same force all the time.
            var pull = InstancedForceManager.GetCohesionForce(place, m_position, t: 0f);
            Move(pull, EMoveStyle.E_ForceDir, dt, isBattle: true);
            return;
        }
        StopMove();
        if (target is not null) UpdateRot(HorizontalDirectionTo(target), MeshDataProxy.FightRotSpeed * dt);
    }

    /// <summary>Puts the gun at its place in the emplacement at once.</summary>
    internal void SetEmbattlePos()
    {
        if (!TryGetPlace(out var place)) return;
        SetPosition(place);
        SetForward(_troop!.CalcInitForwardDir());
    }

    /// <summary>Returns true if all guns of the troop have reached their places.</summary>
    internal bool isTroopEmbattleComplete()
    {
        if (_troop?.m_units is not { } units) return false;
        foreach (var unit in units)
            if (unit is InstancedTowedArtillery { isEmbattleComplete: false }) return false;
        return true;
    }

    /// <summary>
    /// Finds the gun's place in the emplacement. The first call reserves a place for this gun. If all places are taken,
    /// <paramref name="place"/> is the position of the troop, and the next call tries again. Returns false if the troop has no emplacement.
    /// </summary>
    bool TryGetPlace(out Vector3 place)
    {
        place = default;
        if (_troop is not { artilleryEmbattle: { } emplacement } troop) return false;
        if (embattlePos == Vector3.Zero) embattlePos = emplacement.GetEmbattlePos(this);
        place = troop.GetPosition() + embattlePos;
        return true;
    }
}
