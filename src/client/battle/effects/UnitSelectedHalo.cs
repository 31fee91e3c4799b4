using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Shows rings on the ground below a unit whose troop is selected or attacked. They are visible when the camera is near.</summary>
public sealed class UnitSelectedHalo
{
    static readonly Color soldierColor = new(0.329f, 1f, 0f, 0.314f), vehicleColor = new(0.329f, 1f, 0f, 0.235f);

    /// <summary>Shared by all units, because a renderer copies the values that it is given.</summary>
    static readonly PropertyBlock values = new();

    InstancedCombatUnit? unit;
    bool isEnable;
    Halo owned = new("FX_Army_Selected_03"), target = new("FX_Army_Selected_03_R");

    public void Init(InstancedCombatUnit unit) => (this.unit, isEnable) = (unit, true);

    public void Destroy()
    {
        owned.Destroy();
        target.Destroy();
        unit = null;
    }

    public void SetEnable(bool enable) => isEnable = enable;

    public void Update()
    {
        if (unit is not { } shown) return;
        var halo = isEnable && shown.IsAlive && shown.isDraw && CamLayerUtil.CurLayer < CamLayerUtil.Layer2 ? shown.Troop?.selectedHalo : null;
        // PERF: This runs for every unit in every frame, so the position is only computed when a ring is shown.
        if (Show(ref owned, halo is { isOwnedSelected: true }) && owned.Object?.Transform.Children is [var ring, ..] && ring.Object.Get<MeshRenderer>() is { } renderer)
        {
            values.SetColor(MapShader.TintColor, shown.uType == ECombatUnitType.Humanoid ? soldierColor : vehicleColor);
            renderer.SetBlock(values);
        }
        Show(ref target, halo is { isTargetSelected: true });

        bool Show(ref Halo ring, bool isWanted) =>
            ring.Show(isWanted, isWanted ? shown.GetHaloPos() : default, Quaternion.Identity, new(shown.MeshDataProxy.IdleSize));
    }

    /// <summary>Moves the rings along. Called when the unit has moved.</summary>
    public void UpdatePos()
    {
        if (unit is null || owned.Object is null && target.Object is null) return;
        var place = unit.GetHaloPos();
        owned.Place(place);
        target.Place(place);
    }
}
