using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Shows a ring and an arrow on the ground for a whole troop that is selected or attacked. They are visible only at the second zoom level.
/// From nearby, each figure has its own ring instead: see <see cref="UnitSelectedHalo"/>.
/// </summary>
public sealed class SelectedHalo
{
    /// <summary>Speed at which the arrows turn, in degrees per second.</summary>
    const float TurnSpeed = 180f;

    /// <summary>True when this is a troop of the player and the player has selected it.</summary>
    public bool isOwnedSelected;

    /// <summary>True when units of the player attack this troop.</summary>
    public bool isTargetSelected;

    CombatTroopIns? troop;
    bool isEnable;
    Halo selectedRing = new("FX_Army_Selected_02"), selectedArrow = new("FX_Army_Selected_Arrow");
    Halo attackedRing = new("FX_Army_Selected_02_R"), attackedArrow = new("FX_Army_Selected_Arrow_R");

    public void Init(CombatTroopIns troop)
    {
        this.troop = troop;
        isEnable = true;
        isOwnedSelected = false;
        isTargetSelected = false;
    }

    /// <summary>Releases the rings and arrows together with their troop.</summary>
    public void Destroy()
    {
        selectedRing.Destroy();
        selectedArrow.Destroy();
        attackedRing.Destroy();
        attackedArrow.Destroy();
        troop = null;
    }

    public void SetEnable(bool enable) => isEnable = enable;

    /// <summary>Shows or hides the rings and arrows. Called once per frame.</summary>
    public void Update()
    {
        if (this.troop is not { } troop) return;
        // Without an army, the troop counts neither as selected nor as attacked, so nothing is shown.
        var army = isEnable && !troop.isInGarrison ? troop.BindedArmy : null;
        isOwnedSelected = army is { isArmySelected: true } && MapUnitUtil.IsSelfOwned(army.ownerId);
        isTargetSelected = army is { IsBattle: true } && MapUnitUtil.IsAttackedByOwnedUnits(army.ownerId, army.uniqueId);
        // At the nearest zoom level, each figure has its own ring instead.
        var isRightZoomLevel = CamLayerUtil.CurLayer == CamLayerUtil.Layer2;
        ShowOrHide(ref selectedRing, ref selectedArrow, isRightZoomLevel && isOwnedSelected);
        ShowOrHide(ref attackedRing, ref attackedArrow, isRightZoomLevel && isTargetSelected);

        void ShowOrHide(ref Halo ring, ref Halo arrow, bool isShown)
        {
            ring.Show(isShown, troop.GetPosition(), Quaternion.Identity, Vector3.One);
            arrow.Show(isShown, troop.GetPosition(), Rotation.Look(troop.forward), Vector3.One);
        }
    }

    /// <summary>Moves the rings and arrows to the troop. Called when the troop has moved.</summary>
    public void UpdatePos()
    {
        if (troop is null) return;
        var position = troop.GetPosition();
        selectedRing.Place(position);
        selectedArrow.Place(position);
        attackedRing.Place(position);
        attackedArrow.Place(position);
    }

    /// <summary>Turns the arrows gradually to a direction.</summary>
    public void UpdateRot(float dt, Vector3 direction)
    {
        Turn(selectedArrow.Object);
        Turn(attackedArrow.Object);

        void Turn(GameObject? arrow)
        {
            if (!arrow.IsAlive()) return;
            arrow.Transform.Rotation = Rotation.Towards(arrow.Transform.Rotation, Rotation.Look(direction), TurnSpeed * dt);
        }
    }
}
