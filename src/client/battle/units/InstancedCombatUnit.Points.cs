using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>Named places on the figure, and what sits there.</summary>
public partial class InstancedCombatUnit
{
    const int CrewHp = 100;

    /// <summary>The figure that it belongs to, and its seat there.</summary>
    public InstancedCombatUnit? _attachedParent;
    public int attachedDummyPointSlot = (int)ECombatUnitDummyPointSlot.ArtillerySoldierLeft;

    /// <summary>Its crew; null without one.</summary>
    public List<InstancedCombatUnit>? attachedInstancedCombatUnit;

    /// <summary>In the world; zero where the mesh lacks the point.</summary>
    /// <param name="slot">An <see cref="ECombatUnitDummyPointSlot"/>.</param>
    public virtual Vector3 GetDummyPointPos(int slot) => PointAt(slot) is { } point ? GetDummyPointPosByData(point) : default;

    public virtual Vector3 GetDummyPointPosByData(CombatUnitDummyPoint point)
    {
        if (point.boneIndex < 0)
        {
            DebugUtil.LogE($"ArmyMeshId:{m_armyMeshId},Dummy Point not found:   slot:{point.slot}");
            return m_position;
        }
        var position = PlaceOf(point).Translation;
        if (!point.IsUseRandomOffset) return position;
        var stray = point.randomOffset;
        return position + new Vector3(stray.X * RandTool.RandRangeFloat(-1f, 1f), stray.Y * RandTool.RandRangeFloat(-1f, 1f), stray.Z * RandTool.RandRangeFloat(-1f, 1f));
    }

    /// <inheritdoc cref="GetDummyPointPos"/>
    public virtual Quaternion GetDummyPointRot(int slot) => PointAt(slot) is { } point ? GetDummyPointRotByData(point) : Quaternion.Identity;

    public virtual Quaternion GetDummyPointRotByData(CombatUnitDummyPoint point) => point.boneIndex < 0 ? m_rotation : PlaceOf(point).Rotation;

    /// <summary>The same from the figure's own place, without its turns.</summary>
    public Vector3 GetDummyPointRelativePos(int slot) =>
        PointAt(slot) is { boneIndex: >= 0 } point ? (GetBoneTransform(point.instanceIndex, point.boneIndex) * point.additionalMatrix).Translation * m_scale.X : default;

    /// <summary>Where a building is hit.</summary>
    [NotExposed] public virtual TransformData GetBuildingHurtTrans(uint inAttackerAreaId, int inDummyType) => new(default, Quaternion.Identity, Vector3.One);

    /// <summary>Turns a bone of the turret with it.</summary>
    [NotExposed]
    public Matrix RotateMainWeapon(Matrix bone)
    {
        if (m_character?.animationDataSet is not { } bones) return bone;
        var angle = Rotation.ToEuler(_turretWorldRot).Y - Rotation.ToEuler(m_rotation).Y;
        var (pivot, turn) = (bones.mainWeaponBindPos, Rotation.Euler(Vector3.Transform(new(0f, 0f, angle), bones.mainWeaponBindRot)));
        return Matrix.Place(pivot + Vector3.Transform(bone.Translation - pivot, turn), turn * bone.Rotation, Vector3.One);
    }

    /// <summary>Half a turn where attached things face the other way.</summary>
    public Quaternion GetAttachedDir() => _combatUnitMeshData.AttachedDir == 1 ? Rotation.AngleAxis(180f, Vector3.UnitY) : Quaternion.Identity;

    /// <summary>Hangs small meshes on its bones.</summary>
    [NotExposed]
    public void InitAttachments(List<CombatUnitAttachment>? attachments)
    {
        if (attachments is null || m_character is not { } character) return;
        foreach (var attachment in attachments) character.ResetAttachment(attachment.instanceIndex);
        foreach (var attachment in attachments) character.AddAttachment(attachment.instanceIndex, attachment.additionalMatrix, attachment.attachmentIndex, attachment.boneIndex);
    }

    public virtual void TryCreateAttachedCombatUnits()
    {
        if (_combatUnitMeshData.attachCombatUnitDatas is not { Count: > 0 } seats) return;
        var crew = attachedInstancedCombatUnit = EntityAdminUtil.Cache.Get<List<InstancedCombatUnit>>();
        crew.Clear();
        var typeOf = LuaMgr.Running?.LuaFuncGetConfigDataCombatUnitType;
        foreach (var seat in seats)
        {
            var mesh = DataCacheUtil.TryGetArmyData((uint)seat.armyId)?.combatUnitMeshs is [var first, ..] ? first : 0;
            var member = MapUnitUtil.CreateInstancedCombatUnit(LuaFunctionCallUtil.Invoke<int>(typeOf, mesh));
            // as its last use left them, its ids might name somebody else
            (member.ownerId, member.uniqueId, member.areaId) = (ownerId, uniqueId, areaId);
            member.Init(_troop, 0, (uint)seat.armyId, _guildId, 1, CrewHp, CrewHp, isAttachedUnit: true);
            (member.attachedDummyPointSlot, member._attachedParent) = (seat.dummyPointSlot, this);
            crew.Add(member);
        }
    }

    /// <summary>The update of a figure that belongs to another.</summary>
    public bool UpdateAsAttachment(float dt, bool isDraw)
    {
        if (m_character is not { } character) return false;
        InstancedThread.Running?.UpdateCharacter(character, isDraw && isEnableDraw, MathF.Max(0f, dt - Clock.Delta));
        _isAnimFinished = character.animationFinished;
        _animationSystem.OnUpdate(dt);
        if (_attachedParent is { } parent) UpdateScale(parent.isTroopLeader);
        return _isAnimFinished;
    }

    public void DrawAsAttachment(Vector3 pos, Quaternion rot)
    {
        if (m_character is not { } character) return;
        for (var i = 0; i < character.meshCount; i++)
        {
            if (i < _combatUnitMeshData.MeshTypes?.Length && _combatUnitMeshData.MeshTypes[i] != EMeshType.Body) DrawTurret(character, i);
            else character.SetTransform(i, pos, rot, m_scale);
        }
    }

    // for the whole crew

    public void TrySetAttachedCombatUnitsMoveSpeed(float speed)
    {
        if (attachedInstancedCombatUnit is not null)
            foreach (var member in attachedInstancedCombatUnit) member._animationSystem?.SetMoveSpeed(speed);
    }

    public void TrySetAttachedCombatUnitsIsFire(bool isFire)
    {
        if (attachedInstancedCombatUnit is not null)
            foreach (var member in attachedInstancedCombatUnit) member._animationSystem?.SetAttachedUnitFire(isFire);
    }

    public void TrySetAttachedEnableDraw(bool enable)
    {
        if (attachedInstancedCombatUnit is not null)
            foreach (var member in attachedInstancedCombatUnit) member.SetEnableDraw(enable);
    }

    /// <summary>Each dies in its seat, and its body goes its own way from there.</summary>
    public void TrySetAttachedCombatUnitsDead()
    {
        if (attachedInstancedCombatUnit is not { } crew) return;
        attachedInstancedCombatUnit = null;
        foreach (var member in crew)
        {
            (member.m_position, member.m_rotation, member._attachedParent) = (GetDummyPointPos(member.attachedDummyPointSlot), m_rotation, null);
            member.ChangeStateToDead(EKillType.eNormal);
        }
        crew.Clear();
        EntityAdminUtil.Cache.Push(crew);
    }

    void ReleaseCrew()
    {
        if (attachedInstancedCombatUnit is not { } crew) return;
        attachedInstancedCombatUnit = null;
        foreach (var member in crew)
        {
            member.OnDestroy();
            MapUnitUtil.RecycleInstancedCombatUnit(member);
        }
        crew.Clear();
        EntityAdminUtil.Cache.Push(crew);
    }

    CombatUnitDummyPoint? PointAt(int slot) => _combatUnitMeshData.DummyPointDatas?.GetValueOrDefault(slot);

    /// <summary>A point where its bone was last drawn, turned with the turret if it sits on that.</summary>
    Matrix PlaceOf(CombatUnitDummyPoint point)
    {
        if (m_character is not { } character) return Matrix.Place(m_position, m_rotation, m_scale);
        // out of view it may have come from anywhere since
        if (!isDraw) DrawSelf();
        var place = character.GetBoneTransform(point.instanceIndex, point.boneIndex) * point.additionalMatrix;
        if (character.IsBoneIdxOffspringOfMainWeapon(point.boneIndex)) place = RotateMainWeapon(place);
        return character.GetMatrix(point.instanceIndex) * place;
    }

    /// <summary>It turns about its own bone, whatever the body does.</summary>
    void DrawTurret(InstancedThread.Character character, int mesh)
    {
        var bone = mesh < _combatUnitMeshData.TurretBoneIndices?.Length ? _combatUnitMeshData.TurretBoneIndices[mesh] : -1;
        var pivot = bone < 0 ? Vector3.Zero : character.GetBoneTransform(mesh, bone).Translation;
        var position = m_position + Vector3.Transform(pivot, m_rotation) - Vector3.Transform(pivot, _turretWorldRot);
        character.SetTransform(mesh, position, _turretWorldRot, m_scale);
    }
}
