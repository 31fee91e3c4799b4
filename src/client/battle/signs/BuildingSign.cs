using Trelm.UI;

namespace Trelm.Battle;

/// <summary>
/// Base class for the bar that shows the hit points of a building. It only stores them. The UI registers a subclass that shows the bar.
/// </summary>
public class BuildingSign
{
    /// <summary>The current and the full hit points.</summary>
    public int curHp, maxHp;

    public virtual void Init(CombatBuildingIns building, GameObject? root, UIImage? fill, int curHp, int maxHp) =>
        SetHp(curHp, maxHp, isActive: false);

    public virtual void Destroy() { }
    public virtual void Update(float dt) { }

    /// <inheritdoc cref="UnitSign.SetHp"/>
    public virtual void SetHp(int curHp, int maxHp, bool isActive)
    {
        this.curHp = curHp;
        this.maxHp = maxHp;
    }

    /// <summary>Shows the bar for some seconds, even if it would be hidden otherwise.</summary>
    public virtual void ShowHeadBar(float duration) { }

    /// <summary>Returns the remaining share of the hit points, from 0 to 1. A building without hit points has a share of 1.</summary>
    public float GetHpPer() => maxHp == 0 ? 1f : (float)curHp / maxHp;

    /// <summary>Updates how damaged the models of the building look.</summary>
    public virtual void RefreshBuildingDestroyFactor() { }
}
