using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Shows a ring on the ground below each figure of a troop that is selected or attacked, while the camera is near.</summary>
public sealed class UnitSelectedHalo
{
    static readonly Color soldierColor = new(0.329f, 1f, 0f, 0.314f), vehicleColor = new(0.329f, 1f, 0f, 0.235f);

    /// <summary>The shader parameters. All figures share this object, because each renderer copies the values.</summary>
    static readonly PropertyBlock shaderValues = new();

    InstancedCombatUnit? unit;
    bool isEnable;
    Halo selectedRing = new("FX_Army_Selected_03"), attackedRing = new("FX_Army_Selected_03_R");

    public void Init(InstancedCombatUnit unit)
    {
        this.unit = unit;
        isEnable = true;
    }

    public void Destroy()
    {
        selectedRing.Destroy();
        attackedRing.Destroy();
        unit = null;
    }

    public void SetEnable(bool enable) => isEnable = enable;

    /// <summary>Shows or hides the rings. Called once per frame.</summary>
    public void Update()
    {
        if (this.unit is not { } unit) return;
        // The rings of single figures are visible only at the nearest zoom level. At the next one, SelectedHalo marks the whole troop.
        var isVisible = isEnable && unit.IsAlive && unit.isDraw && CamLayerUtil.CurLayer < CamLayerUtil.Layer2;
        // The troop's selectedHalo knows whether the troop is selected or attacked. If this is null, both rings are hidden.
        var troopHalo = isVisible ? unit.Troop?.selectedHalo : null;
        var isNewRing = ShowOrHide(ref selectedRing, troopHalo is { isOwnedSelected: true });
        if (isNewRing) SetRingColor(unit.uType);
        ShowOrHide(ref attackedRing, troopHalo is { isTargetSelected: true });

        bool ShowOrHide(ref Halo ring, bool isShown)
        {
            // PERF: This runs for every figure in every frame, so compute the position only when the ring is shown.
            var position = isShown ? unit.GetHaloPos() : default;
            return ring.Show(isShown, position, Quaternion.Identity, scale: new(unit.MeshDataProxy.IdleSize));
        }
    }

    /// <summary>Moves the rings to the figure. Called when the figure has moved.</summary>
    public void UpdatePos()
    {
        var hasRing = selectedRing.Object is not null || attackedRing.Object is not null;
        if (unit is null || !hasRing) return;
        var position = unit.GetHaloPos();
        selectedRing.Place(position);
        attackedRing.Place(position);
    }

    /// <summary>Sets the colour of the ring for a selected figure. The first child of the ring's object has the mesh.</summary>
    void SetRingColor(ECombatUnitType unitType)
    {
        if (selectedRing.Object?.Transform.Children is not [var ring, ..]) return;
        if (ring.Object.Get<MeshRenderer>() is not { } renderer) return;
        shaderValues.SetColor(MapShader.TintColor, unitType == ECombatUnitType.Humanoid ? soldierColor : vehicleColor);
        renderer.SetBlock(shaderValues);
    }
}
