using Trelm.UI;

namespace Trelm.Battle;

/// <summary>The bar over a building, as the building needs it. This one keeps the hit points and shows nothing: the overlays put theirs in its place.</summary>
public class BuildingSign
{
    public int curHp, maxHp;

    public virtual void Init(CombatBuildingIns building, GameObject? root, UIImage? fill, int curHp, int maxHp) => SetHp(curHp, maxHp, isActive: false);
    public virtual void Destroy() { }
    public virtual void Update(float dt) { }

    /// <inheritdoc cref="UnitSign.SetHp"/>
    public virtual void SetHp(int curHp, int maxHp, bool isActive) => (this.curHp, this.maxHp) = (curHp, maxHp);

    /// <summary>Shows the bar for some seconds, whatever else speaks against it.</summary>
    public virtual void ShowHeadBar(float duration) { }

    /// <summary>The part of the hit points that is left; 1 for a building without any.</summary>
    public float GetHpPer() => maxHp == 0 ? 1f : (float)curHp / maxHp;

    /// <summary>Tells the building's models how damaged they look.</summary>
    public virtual void RefreshBuildingDestroyFactor() { }
}
