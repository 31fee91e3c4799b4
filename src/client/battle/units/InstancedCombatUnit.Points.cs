namespace Trelm.Battle;

/// <summary>Named places on the figure, and what sits there.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>The figure that it belongs to, and its seat there.</summary>
    public InstancedCombatUnit? _attachedParent;
    public int attachedDummyPointSlot = (int)ECombatUnitDummyPointSlot.ArtillerySoldierLeft;

    /// <summary>Its crew; null without one.</summary>
    public List<InstancedCombatUnit>? attachedInstancedCombatUnit;

    /// <summary>In the world; zero where the mesh lacks the point.</summary>
    /// <param name="slot">An <see cref="ECombatUnitDummyPointSlot"/>.</param>
    public virtual Vector3 GetDummyPointPos(int slot) => default;
    public virtual Vector3 GetDummyPointPosByData(CombatUnitDummyPoint point) => default;

    /// <inheritdoc cref="GetDummyPointPos"/>
    public virtual Quaternion GetDummyPointRot(int slot) => Quaternion.Identity;
    public virtual Quaternion GetDummyPointRotByData(CombatUnitDummyPoint point) => Quaternion.Identity;

    /// <summary>The same from the figure's own place, without its turns.</summary>
    public Vector3 GetDummyPointRelativePos(int slot) => default;

    /// <summary>Where a building is hit.</summary>
    [NotExposed] public virtual TransformData GetBuildingHurtTrans(uint inAttackerAreaId, int inDummyType) => new(default, Quaternion.Identity, Vector3.One);

    /// <summary>Turns a bone of the turret with it.</summary>
    [NotExposed] public Matrix RotateMainWeapon(Matrix bone) => bone;

    /// <summary>Half a turn where attached things face the other way.</summary>
    public Quaternion GetAttachedDir() => Quaternion.Identity;

    /// <summary>Hangs small meshes on its bones.</summary>
    [NotExposed] public void InitAttachments(List<CombatUnitAttachment>? attachments) { }

    public virtual void TryCreateAttachedCombatUnits() { }

    /// <summary>The update of a figure that belongs to another.</summary>
    public bool UpdateAsAttachment(float dt, bool isDraw) => false;
    public void DrawAsAttachment(Vector3 pos, Quaternion rot) { }

    // for the whole crew

    public void TrySetAttachedCombatUnitsMoveSpeed(float speed) { }
    public void TrySetAttachedCombatUnitsIsFire(bool isFire) { }
    public void TrySetAttachedEnableDraw(bool enable) { }
    public void TrySetAttachedCombatUnitsDead() { }
}
