using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Shows rings and arrows on the ground for a troop that is selected or attacked. They are visible at the second camera level, where the
/// camera is a little farther away.
/// </summary>
public sealed class SelectedHalo
{
    /// <summary>Speed at which the arrows turn, in degrees per second.</summary>
    const float TurnSpeed = 180f;

    /// <summary>
    /// The first is true when the player has selected this troop of his own, the second when the player's units attack this troop.
    /// </summary>
    public bool isOwnedSelected, isTargetSelected;

    CombatTroopIns? troop;
    bool isEnable;
    Halo owned = new("FX_Army_Selected_02"), ownedArrow = new("FX_Army_Selected_Arrow"), target = new("FX_Army_Selected_02_R"), targetArrow = new("FX_Army_Selected_Arrow_R");

    public void Init(CombatTroopIns troop) => (this.troop, isEnable, isOwnedSelected, isTargetSelected) = (troop, true, false, false);

    public void Destroy()
    {
        owned.Destroy();
        ownedArrow.Destroy();
        target.Destroy();
        targetArrow.Destroy();
        troop = null;
    }

    public void SetEnable(bool enable) => isEnable = enable;

    public void Update()
    {
        if (troop is not { } shown) return;
        var army = isEnable && !shown.isInGarrison ? shown.BindedArmy : null;
        isOwnedSelected = army is { isArmySelected: true } && MapUnitUtil.IsSelfOwned(army.ownerId);
        isTargetSelected = army is { IsBattle: true } && MapUnitUtil.IsAttackedByOwnedUnits(army.ownerId, army.uniqueId);
        var isSeen = CamLayerUtil.CurLayer == CamLayerUtil.Layer2;
        Show(ref owned, ref ownedArrow, isSeen && isOwnedSelected);
        Show(ref target, ref targetArrow, isSeen && isTargetSelected);

        void Show(ref Halo ring, ref Halo arrow, bool isWanted)
        {
            ring.Show(isWanted, shown.GetPosition(), Quaternion.Identity, Vector3.One);
            arrow.Show(isWanted, shown.GetPosition(), Rotation.Look(shown.forward), Vector3.One);
        }
    }

    /// <summary>Moves the rings and arrows along. Called when the troop has moved.</summary>
    public void UpdatePos()
    {
        if (troop is null) return;
        var place = troop.GetPosition();
        owned.Place(place);
        ownedArrow.Place(place);
        target.Place(place);
        targetArrow.Place(place);
    }

    /// <summary>Turns the arrows gradually to a direction.</summary>
    public void UpdateRot(float dt, Vector3 direction)
    {
        Turn(ownedArrow.Object);
        Turn(targetArrow.Object);

        void Turn(GameObject? arrow)
        {
            if (arrow.IsAlive()) arrow.Transform.Rotation = Rotation.Towards(arrow.Transform.Rotation, Rotation.Look(direction), TurnSpeed * dt);
        }
    }
}
