using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The named points of a figure, its crew, and the small meshes attached to it.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>Hit points of a crew member. The server does not send any for the crew.</summary>
    const int CrewHp = 100;

    /// <summary>The gun or vehicle to which this crew member or truck belongs. Null for all other figures.</summary>
    public InstancedCombatUnit? _attachedParent;

    /// <summary>The seat of a crew member, an <see cref="ECombatUnitDummyPointSlot"/>.</summary>
    public int attachedDummyPointSlot = (int)ECombatUnitDummyPointSlot.ArtillerySoldierLeft;

    /// <summary>The crew, or null if the figure has none.</summary>
    public List<InstancedCombatUnit>? attachedInstancedCombatUnit;

    /// <summary>Returns the world position of a named point, or zero if the mesh does not have this point.</summary>
    /// <param name="slot">An <see cref="ECombatUnitDummyPointSlot"/>.</param>
    public virtual Vector3 GetDummyPointPos(int slot) => PointAt(slot) is { } point ? GetDummyPointPosByData(point) : default;

    /// <summary>Returns the world position of a point. If it is configured so, a random offset is added in each call.</summary>
    public virtual Vector3 GetDummyPointPosByData(CombatUnitDummyPoint point)
    {
        if (point.boneIndex < 0)
        {
            DebugUtil.LogE($"ArmyMeshId:{m_armyMeshId},Dummy Point not found:   slot:{point.slot}");
            return m_position;
        }
        var position = PlaceOf(point).Translation;
        if (!point.IsUseRandomOffset) return position;
        var offsetX = point.randomOffset.X * RandTool.RandRangeFloat(-1f, 1f);
        var offsetY = point.randomOffset.Y * RandTool.RandRangeFloat(-1f, 1f);
        var offsetZ = point.randomOffset.Z * RandTool.RandRangeFloat(-1f, 1f);
        return position + new Vector3(offsetX, offsetY, offsetZ);
    }

    /// <summary>Returns the world rotation of a named point, or no rotation if the mesh does not have this point.</summary>
    /// <param name="slot">An <see cref="ECombatUnitDummyPointSlot"/>.</param>
    public virtual Quaternion GetDummyPointRot(int slot) =>
        PointAt(slot) is { } point ? GetDummyPointRotByData(point) : Quaternion.Identity;

    /// <summary>Returns the world rotation of a point.</summary>
    public virtual Quaternion GetDummyPointRotByData(CombatUnitDummyPoint point) =>
        point.boneIndex < 0 ? m_rotation : PlaceOf(point).Rotation;

    /// <summary>Returns the offset of a named point from the position of the figure, as if the figure were not rotated.</summary>
    public Vector3 GetDummyPointRelativePos(int slot)
    {
        if (PointAt(slot) is not { boneIndex: >= 0 } point) return default;
        var transform = GetBoneTransform(point.instanceIndex, point.boneIndex) * point.additionalMatrix;
        // The configured scale is a single number, so X, Y and Z of m_scale are the same.
        return transform.Translation * m_scale.X;
    }

    /// <summary>Returns the place where a shot hits a building. Figures that are not buildings return the origin.</summary>
    [NotExposed]
    public virtual TransformData GetBuildingHurtTrans(uint inAttackerAreaId, int inDummyType) =>
        new(default, Quaternion.Identity, Vector3.One);

    /// <summary>
    /// Returns the transform of a bone on the turret as it is when the turret is turned. The animation clips do not contain this turn.
    /// </summary>
    /// <param name="bone">The transform of the bone in model space, without the turn of the turret.</param>
    [NotExposed]
    public Matrix RotateMainWeapon(Matrix bone)
    {
        if (m_character?.animationDataSet is not { } bones) return bone;
        var turretAngle = Rotation.ToEuler(_turretWorldRot).Y - Rotation.ToEuler(m_rotation).Y;
        // The turret turns around the z axis of its bone. mainWeaponBindRot converts this to the axes of the model. For example, if the z
        // axis of the bone points up in the model, the angles (0, 0, a) become (0, a, 0).
        var anglesInBone = new Vector3(0f, 0f, turretAngle);
        var turretRotation = Rotation.Euler(Vector3.Transform(anglesInBone, bones.mainWeaponBindRot));
        // Rotate the bone around the point at which the turret is attached to the body.
        var pivot = bones.mainWeaponBindPos;
        var position = pivot + Vector3.Transform(bone.Translation - pivot, turretRotation);
        return Matrix.Place(position, turretRotation * bone.Rotation, Vector3.One);
    }

    /// <summary>The rotation between a towed gun and its truck: half a turn if the mesh of the gun faces backwards.</summary>
    public Quaternion GetAttachedDir()
    {
        var facesBackwards = _combatUnitMeshData.AttachedDir == 1;
        return facesBackwards ? Rotation.AngleAxis(180f, Vector3.UnitY) : Quaternion.Identity;
    }

    /// <summary>Attaches small meshes to the bones of the character.</summary>
    [NotExposed]
    public void InitAttachments(List<CombatUnitAttachment>? attachments)
    {
        if (attachments is null || m_character is not { } character) return;
        // ResetAttachment removes everything that is attached to a mesh. Several new attachments can belong to the same mesh, so reset all
        // meshes before adding the first one.
        foreach (var attachment in attachments) character.ResetAttachment(attachment.instanceIndex);
        foreach (var attachment in attachments)
        {
            character.AddAttachment(
                attachment.instanceIndex, attachment.additionalMatrix, attachment.attachmentIndex, attachment.boneIndex);
        }
    }

    /// <summary>Creates the crew, if the mesh of this figure has seats for one.</summary>
    public virtual void TryCreateAttachedCombatUnits()
    {
        if (_combatUnitMeshData.attachCombatUnitDatas is not { Count: > 0 } seats) return;
        var crew = EntityAdminUtil.Cache.Get<List<InstancedCombatUnit>>();
        crew.Clear();
        attachedInstancedCombatUnit = crew;
        var getUnitType = LuaMgr.Running?.LuaFuncGetConfigDataCombatUnitType;
        foreach (var seat in seats)
        {
            var armyId = (uint)seat.armyId;
            var meshId = DataCacheUtil.TryGetArmyData(armyId)?.combatUnitMeshs is [var first, ..] ? first : 0;
            var unitType = LuaFunctionCallUtil.Invoke<int>(getUnitType, meshId);
            var member = MapUnitUtil.CreateInstancedCombatUnit(unitType);
            // Set these ids before Init. A figure from the pool still has the ids of its last use, which may belong to another figure now.
            member.ownerId = ownerId;
            member.uniqueId = uniqueId;
            member.areaId = areaId;
            // All crew members have the figure id 0. The server does not know them, so nobody has to find them by their ids.
            member.Init(
                _troop, unitId: 0, armyId, _guildId, soldierLevel: 1, serverHp: CrewHp, maxHp: CrewHp, isAttachedUnit: true);
            member.attachedDummyPointSlot = seat.dummyPointSlot;
            member._attachedParent = this;
            crew.Add(member);
        }
    }

    /// <summary>
    /// Updates a crew member. This replaces <see cref="Update"/> as long as the member sits on its gun or vehicle. Returns true once an
    /// animation clip that does not loop has ended.
    /// </summary>
    public bool UpdateAsAttachment(float dt, bool isDraw)
    {
        if (m_character is not { } character) return false;
        // InstancedThread adds the time of this frame itself, so pass only the time of the frames that were skipped before.
        var missedTime = MathF.Max(0f, dt - Clock.Delta);
        InstancedThread.Running?.UpdateCharacter(character, isDraw && isEnableDraw, missedTime);
        _isAnimFinished = character.animationFinished;
        _animationSystem.OnUpdate(dt);
        if (_attachedParent is { } parent) UpdateScale(parent.isTroopLeader);
        return _isAnimFinished;
    }

    /// <summary>Sets the transforms of the meshes for a crew member at its seat.</summary>
    public void DrawAsAttachment(Vector3 pos, Quaternion rot)
    {
        if (m_character is not { } character) return;
        var meshTypes = _combatUnitMeshData.MeshTypes;
        for (var i = 0; i < character.meshCount; i++)
        {
            // If the crew member is a figure with a turret of its own, this turret does not turn with the seat: it keeps its own direction,
            // _turretWorldRot.
            var isTurret = i < meshTypes?.Length && meshTypes[i] != EMeshType.Body;
            if (isTurret) DrawTurret(character, i);
            else character.SetTransform(i, pos, rot, m_scale);
        }
    }

    // The following methods act on the whole crew.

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

    /// <summary>Kills the whole crew. Each member dies in its seat and then becomes a dead body of its own.</summary>
    public void TrySetAttachedCombatUnitsDead()
    {
        if (attachedInstancedCombatUnit is not { } crew) return;
        // Clear the field first. Scripts that react to a death can release this figure, which then must not release the crew:
        // ResidualBodySystem releases the dead members later.
        attachedInstancedCombatUnit = null;
        foreach (var member in crew)
        {
            member.m_position = GetDummyPointPos(member.attachedDummyPointSlot);
            member.m_rotation = m_rotation;
            member._attachedParent = null;
            member.ChangeStateToDead(EKillType.eNormal);
        }
        crew.Clear();
        EntityAdminUtil.Cache.Push(crew);
    }

    /// <summary>Returns all crew members to their pools.</summary>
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

    /// <summary>Returns the world transform of a named point. A point on the turret turns with the turret.</summary>
    Matrix PlaceOf(CombatUnitDummyPoint point)
    {
        if (m_character is not { } character) return Matrix.Place(m_position, m_rotation, m_scale);
        // The meshes of a figure that is not drawn are still where the figure was last drawn, so update them first.
        if (!isDraw) DrawSelf();
        var pointInModel = character.GetBoneTransform(point.instanceIndex, point.boneIndex) * point.additionalMatrix;
        if (character.IsBoneIdxOffspringOfMainWeapon(point.boneIndex)) pointInModel = RotateMainWeapon(pointInModel);
        return character.GetMatrix(point.instanceIndex) * pointInModel;
    }

    /// <summary>Sets the transform of a turret mesh. The turret rotates around its own bone and does not turn with the body.</summary>
    void DrawTurret(InstancedThread.Character character, int meshIndex)
    {
        var boneIndices = _combatUnitMeshData.TurretBoneIndices;
        var boneIndex = meshIndex < boneIndices?.Length ? boneIndices[meshIndex] : -1;
        var pivot = boneIndex < 0 ? Vector3.Zero : character.GetBoneTransform(meshIndex, boneIndex).Translation;
        // SetTransform rotates the mesh around its origin. Choose the position so that the pivot stays at its place on the body.
        var pivotInWorld = m_position + Vector3.Transform(pivot, m_rotation);
        var position = pivotInWorld - Vector3.Transform(pivot, _turretWorldRot);
        character.SetTransform(meshIndex, position, _turretWorldRot, m_scale);
    }
}
